using System.Text.RegularExpressions;

namespace Kestrine.Game.Attribution;

/// <summary>
/// Hides the parameter "p" of links in logs. With its value, anybody could sign in to the player's account, and players may send their logs
/// to others.
/// </summary>
public static partial class LinkSecrets
{
    public const string Name = "p";

    /// <summary>Returns the link without its secret, for a log. The link may be a URL or JSON.</summary>
    public static string? Hide(string? link) => link is null ? null : InAddress().Replace(InJson().Replace(link, "$1\"...\""), "$1...");

    [GeneratedRegex("""("p"\s*:\s*)("(?:\\.|[^"\\])*"?|[^\s,}]+)""")]
    private static partial Regex InJson();

    /// <summary>Finds the secret in a URL, which may itself be part of another URL or of JSON.</summary>
    [GeneratedRegex("""((?:[?&]|\\u0026|%26|%3F)p(?:=|%3D))(?:(?!\\u0026|%26)[^\s&"#])*""", RegexOptions.IgnoreCase)]
    private static partial Regex InAddress();
}
