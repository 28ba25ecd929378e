using System.Buffers;
using System.Collections.Concurrent;
using System.Text.RegularExpressions;

namespace Quillon.Hosting.Objects;

/// <summary>Matches names against patterns: regular expressions that ignore case.</summary>
public static class RegexHelper
{
    const int MostPatterns = 500;

    static readonly SearchValues<char> signs = SearchValues.Create(@"\*+?|{}[]()^$.#");
    /// <summary>A cache of compiled patterns, since code that waits for an object searches for it in every frame.</summary>
    static readonly ConcurrentDictionary<string, Regex> patterns = new();

    /// <summary>Whether the pattern's first match covers the whole name.</summary>
    public static bool RegexExactMatch(string? pattern, string? name)
    {
        if (string.IsNullOrEmpty(pattern) || string.IsNullOrEmpty(name)) return false;
        if (!pattern.AsSpan().ContainsAny(signs)) return pattern.Equals(name, StringComparison.OrdinalIgnoreCase);
        return RegexMatch(pattern, name, out var match) && match!.Success && match.Length == name.Length;
    }

    public static bool RegexMatch(string? pattern, string? name) => RegexMatch(pattern, name, out var match) && match!.Success;

    /// <summary>
    /// Matches a name against a pattern. Returns false only if either text is empty. Otherwise, <paramref name="match"/> says whether the
    /// name matched.
    /// </summary>
    public static bool RegexMatch(string? pattern, string? name, out Match? match)
    {
        match = string.IsNullOrEmpty(pattern) || string.IsNullOrEmpty(name) ? null : Get(pattern).Match(name);
        return match != null;
    }

    static Regex Get(string pattern)
    {
        if (patterns.Count > MostPatterns) patterns.Clear();
        return patterns.GetOrAdd(pattern, static text => new(text, RegexOptions.IgnoreCase | RegexOptions.CultureInvariant));
    }
}
