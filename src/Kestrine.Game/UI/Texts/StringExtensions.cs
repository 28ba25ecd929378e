using System.Text.RegularExpressions;

namespace Kestrine.Game.UI.Texts;

/// <summary>Small things to do with texts that come from the configuration.</summary>
public static class StringExtensions
{
    /// <summary>They are written in one line, with \n and \t for breaks and tabs.</summary>
    public static string ApplyTextFormatting(this string? text) => (text ?? "").Replace("\\n", "\n").Replace("\\t", "\t");

    public static bool IsValidURL(this string? text) => Uri.IsWellFormedUriString(text, UriKind.Absolute);

    /// <summary>Where it begins each time; places that overlap count once.</summary>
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

    /// <summary>Makes a text unreadable, and readable again with the same key. It keeps curious eyes out, and nobody else.</summary>
    public static string XOR(this string input, string key) =>
        key.Length == 0 ? input : string.Create(input.Length, (input, key), static (result, from) =>
        {
            for (var i = 0; i < result.Length; i++) result[i] = (char)(from.input[i] ^ from.key[i % from.key.Length]);
        });

    /// <summary>What English puts behind a number: 1st, 2nd, 3rd, 4th. For labels, <see cref="Lang.Ordinal"/> knows every language.</summary>
    public static string GetOrdinal(int number) => number is 11 or 12 or 13 ? "th" : (number % 10) switch
    {
        1 => "st",
        2 => "nd",
        3 => "rd",
        _ => "th",
    };
}
