namespace Kestrine.Model.App;

/// <summary>Which game this is. The configuration that comes with it says so, too.</summary>
public static class AppRelease
{
    public const string Version = "33.2.0.499";
}
