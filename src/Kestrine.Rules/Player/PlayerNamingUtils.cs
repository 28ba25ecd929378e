using System.Globalization;

namespace Kestrine.Rules.Player;

/// <summary>
/// Checks names of players. A name consists of letters, digits and single blanks between them. A number may follow after a "#", which isn't
/// part of the name.
/// </summary>
public sealed class PlayerNamingUtils(GameConfig gameConfig)
{
    public enum ValidState { Valid, Invalid_Null, Invalid_TooShort, Invalid_TooLong, Invalid_Characters }

    public static char SearchDividerChar => UserBasicInfo.NameUidSeparator;

    public int MinLength => GetConfig()?.MinLength ?? 1;
    public int MaxLength => GetConfig()?.MaxLength ?? -1;

    public PlayerNamingTemplate? GetConfig() => gameConfig.TopOfFunnelConfig.PlayerNaming;

    public bool IsValid(string? name) => GetValidState(name) == ValidState.Valid;

    public ValidState GetValidState(string? name)
    {
        name = GetNameWithoutSearchDivider(name);
        if (string.IsNullOrEmpty(name)) return ValidState.Invalid_Null;
        if (GetConfig() is not { } config) return ValidState.Valid;
        if (name.Length < config.MinLength) return ValidState.Invalid_TooShort;
        if (name.Length > config.MaxLength) return ValidState.Invalid_TooLong;
        return IsNameValidCharacters(name, config) ? ValidState.Valid : ValidState.Invalid_Characters;
    }

    public static bool IsSearchDividerChar(char character) => character == SearchDividerChar;

    public static string? GetNameWithoutSearchDivider(string? name) =>
        name?.LastIndexOf(SearchDividerChar) is { } end and >= 0 ? name[..end] : name;

    public static bool IsNameValidCharacters(string name, PlayerNamingTemplate config)
    {
        for (var i = 0; i < name.Length; i++)
            if (!TestIsValidateNameInputCharacter(name[..i], i, name[i])) return false;
        return name.Length == 0 || name.Length <= config.MaxLength && !char.IsWhiteSpace(name[^1]);
    }

    /// <summary>
    /// Whether a character may be typed at this position. A blank can't be the first character, nor be beside another one.
    /// </summary>
    public static bool TestIsValidateNameInputCharacter(string text, int charIndex, char addedChar)
    {
        if (!char.IsWhiteSpace(addedChar)) return IsValidNameCharacter(addedChar);
        // Tabs and line breaks aren't allowed.
        if (char.GetUnicodeCategory(addedChar) != UnicodeCategory.SpaceSeparator) return false;
        return charIndex > 0 && !char.IsWhiteSpace(text[charIndex - 1])
            && (charIndex >= text.Length || !char.IsWhiteSpace(text[charIndex]));
    }

    /// <summary>Removes leading and repeated blanks, which are left when the characters beside them are deleted.</summary>
    public static string RemoveSpareBlanks(string name) =>
        string.Concat(name.Where((character, i) => !char.IsWhiteSpace(character) || i > 0 && !char.IsWhiteSpace(name[i - 1])));

    public static bool IsValidNameCharacter(char character) => char.IsLetterOrDigit(character) || char.IsWhiteSpace(character);

    /// <summary>Returns the character if it may be typed into the text field, and otherwise '\0'.</summary>
    public static char ValidateNameInput(string text, int charIndex, char addedChar) =>
        TestIsValidateNameInputCharacter(text, charIndex, addedChar) ? addedChar : '\0';
}
