namespace Kestrine.Model.App;

/// <summary>The version of this game. The configuration that comes with the game contains the same version.</summary>
public static class AppRelease
{
    public const string Version = "33.2.0.499";
}
