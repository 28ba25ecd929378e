using System.Text;

namespace Quillon.Base.Text;

/// <summary>Classifies UTF-16 units, and checks what players type as names.</summary>
public static partial class CharUtils
{
    public static string RemoveUtf16(string text) => Keep(text, ch => !char.IsSurrogate(ch));

    /// <summary>Removes everything except letters, decimal digits and separators.</summary>
    public static string RemoveSymbols(string text) => Keep(text, ch => char.IsLetterOrDigit(ch) || char.IsSeparator(ch));

    /// <summary>
    /// Returns the character if a name may contain it at this position, otherwise '\0'. Letters, digits and single spaces are allowed, but
    /// no space at the beginning.
    /// </summary>
    public static char ValidateNameInput(string text, int charIndex, char addedChar)
    {
        if (!char.IsWhiteSpace(addedChar)) return char.IsLetterOrDigit(addedChar) ? addedChar : '\0';
        var allowed = charIndex > 0
            && !char.IsWhiteSpace(text[charIndex - 1])
            && !(charIndex < text.Length - 1 && char.IsWhiteSpace(text[charIndex + 1]));
        return allowed ? addedChar : '\0';
    }

    public static bool IsValidNameInput(string text)
    {
        for (var i = 0; i < text.Length; i++)
            if (ValidateNameInput(text, i, text[i]) == '\0') return false;
        return true;
    }

    public static char ValidateBasicInput(string text, int charIndex, char ch) => char.IsSurrogate(ch) ? '\0' : ch;

    public static bool IsCharJapanese(char c) => c is >= '\u3040' and <= '\u30FF' or >= '\u4E00' and <= '\u9FBF';

    /// <summary>Whether the text is long enough. Each Japanese character counts as <paramref name="japaneseVal"/> characters.</summary>
    public static bool StringMeetsLength(string text, int minLength, int japaneseVal)
    {
        var length = 0;
        foreach (var c in text)
            length += IsCharJapanese(c) ? japaneseVal : 1;
        return length >= minLength;
    }

    /// <summary>Replaces each surrogate pair, and each lone surrogate. A text without any is returned unchanged.</summary>
    public static string? RemoveSurrogatePairs(string? str, string replacementCharacter)
    {
        if (string.IsNullOrEmpty(str)) return str;

        StringBuilder? output = null;
        for (var i = 0; i < str.Length; i++)
        {
            if (!char.IsSurrogate(str[i]))
            {
                output?.Append(str[i]);
                continue;
            }
            output ??= new StringBuilder(str, 0, i, str.Length);
            output.Append(replacementCharacter);
            if (i + 1 < str.Length && char.IsSurrogatePair(str[i], str[i + 1]))
                i++;
        }

        return output?.ToString() ?? str;
    }

    /// <summary>Returns the name of the character's Unicode block, or null.</summary>
    public static string? GetCharacterRangeName(char ch)
    {
        foreach (var range in ranges)
            if (ch >= range.min && ch <= range.max) return range.name;
        return null;
    }

    static string Keep(string text, Func<char, bool> wanted) => string.Concat(text.Where(wanted));
}
