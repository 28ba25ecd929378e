using System.Text.RegularExpressions;

namespace Kestrine.Game.Attribution;

/// <summary>A link's "p" can sign somebody in to the account service, and players send their logs.</summary>
public static partial class LinkSecrets
{
    public const string Name = "p";

    /// <summary>The same link, address or JSON, for a log.</summary>
    public static string? Hide(string? link) => link is null ? null : InAddress().Replace(InJson().Replace(link, "$1\"...\""), "$1...");

    [GeneratedRegex("""("p"\s*:\s*)("(?:\\.|[^"\\])*"?|[^\s,}]+)""")]
    private static partial Regex InJson();

    /// <summary>It may itself stand in an address, or in JSON.</summary>
    [GeneratedRegex("""((?:[?&]|\\u0026|%26|%3F)p(?:=|%3D))(?:(?!\\u0026|%26)[^\s&"#])*""", RegexOptions.IgnoreCase)]
    private static partial Regex InAddress();
}
