namespace Kestrine.Screens.PlayerName;

/// <summary>
/// Rejects typed or pasted characters that aren't allowed in names. In a search box, a name can be followed by the player's number, as in
/// "Bob#123".
/// </summary>
public sealed class PlayerNameInputValidator : Component
{
    const int MAX_NUM_DIGITS_IN_SEARCH_ID = 6;

    [Inject] readonly PlayerNamingUtils namingUtil = null!;

    /// <summary>The field to validate. If null, the field on the same object is used.</summary>
    [Authored] InputField? InputField = null;
    [Authored] public bool IsSearchBox = false;
    /// <summary>Whether characters beyond U+FFFF are allowed. Each of them consists of two <see cref="char"/> values.</summary>
    [Authored] bool AllowSurrogatePairs = false;

    [Inject]
    void Listen()
    {
        if (!InputField) InputField = Get<InputField>();
        if (!InputField) return;
        InputField.Filter = OnValidateInput;
        if (namingUtil.GetConfig() != null) InputField.CharacterLimit = IsSearchBox ? 0 : Math.Max(0, namingUtil.MaxLength);
    }

    protected override void OnDestroyed()
    {
        if (InputField) InputField.Filter = null;
    }

    public char OnValidateInput(string text, int charIndex, char character) =>
        (AllowSurrogatePairs || !char.IsSurrogate(character)) && CanAddCharAtIndex(text, charIndex, character) ? character : '\0';

    public bool CanAddCharAtIndex(string text, int charIndex, char character)
    {
        var max = namingUtil.MaxLength < 0 ? int.MaxValue : namingUtil.MaxLength;
        var isNameCharacter = PlayerNamingUtils.TestIsValidateNameInputCharacter(text, charIndex, character);
        if (IsSearchBox && text.IndexOf(PlayerNamingUtils.SearchDividerChar) is >= 0 and var divider)
            return charIndex <= divider
                ? isNameCharacter && divider < max : char.IsAsciiDigit(character)
                && text.Length - divider - 1 < MAX_NUM_DIGITS_IN_SEARCH_ID;
        if (IsSearchBox && PlayerNamingUtils.IsSearchDividerChar(character))
            return charIndex == text.Length && charIndex >= namingUtil.MinLength && charIndex <= max;
        return text.Length < max && isNameCharacter;
    }
}
