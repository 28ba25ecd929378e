using System.Text.RegularExpressions;

namespace Kestrine.Game.Attribution;

/// <summary>Hides the parameter "p" of links in logs, which players may send to others: it can sign in to the player's account.</summary>
public static partial class LinkSecrets
{
    public const string Name = "p";

    /// <summary>Returns the link without its secret, for a log. It may be a URL or JSON.</summary>
    public static string? Hide(string? link) => link is null ? null : InAddress().Replace(InJson().Replace(link, "$1\"...\""), "$1...");

    [GeneratedRegex("""("p"\s*:\s*)("(?:\\.|[^"\\])*"?|[^\s,}]+)""")]
    private static partial Regex InJson();

    /// <summary>The URL may itself be part of another URL, or of JSON.</summary>
    [GeneratedRegex("""((?:[?&]|\\u0026|%26|%3F)p(?:=|%3D))(?:(?!\\u0026|%26)[^\s&"#])*""", RegexOptions.IgnoreCase)]
    private static partial Regex InAddress();
}
