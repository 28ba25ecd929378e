namespace Kestrine.Model.App;

/// <summary>The version of this game. The configuration that comes with it names the same.</summary>
public static class AppRelease
{
    public const string Version = "33.2.0.499";
}
