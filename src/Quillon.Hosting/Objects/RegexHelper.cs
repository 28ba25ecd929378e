using System.Text.RegularExpressions;

namespace Quillon.Hosting.Objects;

/// <summary>Names by patterns: regular expressions without case.</summary>
public static class RegexHelper
{
    /// <summary>Whether the pattern's first match covers the whole name.</summary>
    public static bool RegexExactMatch(string? pattern, string? name) =>
        RegexMatch(pattern, name, out var match) && match!.Success && match.Length == name!.Length;

    public static bool RegexMatch(string? pattern, string? name) => RegexMatch(pattern, name, out var match) && match!.Success;

    /// <summary>False when either text is empty; otherwise the caller asks the match whether there was one.</summary>
    public static bool RegexMatch(string? pattern, string? name, out Match? match)
    {
        match = string.IsNullOrEmpty(pattern) || string.IsNullOrEmpty(name) ? null : Regex.Match(name, pattern, RegexOptions.IgnoreCase);
        return match != null;
    }
}
