namespace Kestrine.Game.Developer;

/// <summary>The country that a developer pretends to play from. Countries have songs of their own.</summary>
public static class LoginLocationPrefs
{
    public const string DevLoginBaseLocationPrefsKey = "DEV_LOGIN_BASE_LOCATION_KEY";

    /// <summary>Empty for the real one.</summary>
    public static string BaseLocationOverride
    {
        get => Prefs.GetString(DevLoginBaseLocationPrefsKey);
        set => Prefs.SetString(DevLoginBaseLocationPrefsKey, value);
    }

    public static string BaseLocationForLogin => DeveloperRun.IsOn ? BaseLocationOverride : "";
}
