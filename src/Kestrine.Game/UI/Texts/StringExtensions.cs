using System.Text.RegularExpressions;

namespace Kestrine.Game.UI.Texts;

/// <summary>Helpers for texts from the configuration.</summary>
public static class StringExtensions
{
    /// <summary>Turns escaped line breaks and tabs into real ones, since the configuration holds each text on one line.</summary>
    public static string ApplyTextFormatting(this string? text) => (text ?? "").Replace("\\n", "\n").Replace("\\t", "\t");

    public static bool IsValidURL(this string? text) => Uri.IsWellFormedUriString(text, UriKind.Absolute);

    /// <summary>Returns the index of each occurrence. Occurrences that overlap the previous one are left out.</summary>
    public static IEnumerable<int> AllIndexesOf(this string text, string search)
    {
        ArgumentException.ThrowIfNullOrEmpty(search);
        return Find();

        IEnumerable<int> Find()
        {
            for (var i = text.IndexOf(search, StringComparison.Ordinal); i >= 0; i = text.IndexOf(
                search, i + search.Length, StringComparison.Ordinal))
                yield return i;
        }
    }

    /// <param name="pattern">A regular expression.</param>
    public static string ReplaceInsensitive(this string text, string pattern, string replacement) =>
        Regex.Replace(text, pattern, replacement, RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);

    /// <summary>Obfuscates a text with a key. A second call with the same key restores the text. This isn't a secure encryption.</summary>
    public static string XOR(this string input, string key) =>
        key.Length == 0 ? input : string.Create(input.Length, (input, key), static (result, from) =>
        {
            for (var i = 0; i < result.Length; i++) result[i] = (char)(from.input[i] ^ from.key[i % from.key.Length]);
        });

    /// <summary>
    /// Returns the English ending of an ordinal number, as in 1st, 2nd and 3rd. For labels, use <see cref="Lang.Ordinal"/>, which supports
    /// all languages.
    /// </summary>
    public static string GetOrdinal(int number) => number is 11 or 12 or 13 ? "th" : (number % 10) switch
    {
        1 => "st",
        2 => "nd",
        3 => "rd",
        _ => "th",
    };
}
