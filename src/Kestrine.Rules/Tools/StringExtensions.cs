/*
 * Measures formatted text and picks a text from a translation, both tolerating null.
 */
using System.Net;
using System.Text.RegularExpressions;

namespace Kestrine.Rules.Tools;

public static partial class StringExtensions
{
    /// <summary>Returns the number of visible characters, without tags.</summary>
    public static int GetLengthWithoutFormatting(this string? text) =>
        text == null ? 0 : WebUtility.HtmlDecode(Tag().Replace(text, "")).Length;

    /// <summary>
    /// Without an "en" entry, the first entry is used; without entries, the result is null.
    /// </summary>
    public static string? GetEnglishStringOrAny(this Translation? translation) =>
        (translation?.translations.FirstOrDefault(entry => entry.key == "en") ?? translation?.translations.FirstOrDefault())?.value;

    /// <summary>
    /// A letter must follow the bracket, so "1 &lt; 2" keeps its full length.
    /// </summary>
    [GeneratedRegex("</?[A-Za-z][^>]*>")]
    private static partial Regex Tag();
}
