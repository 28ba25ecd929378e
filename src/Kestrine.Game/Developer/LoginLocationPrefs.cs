namespace Kestrine.Game.Developer;

/// <summary>Lets developers choose the country from which they seem to play, since countries have different songs.</summary>
public static class LoginLocationPrefs
{
    public const string DevLoginBaseLocationPrefsKey = "DEV_LOGIN_BASE_LOCATION_KEY";

    /// <summary>The chosen country. Empty for the real country.</summary>
    public static string BaseLocationOverride
    {
        get => Prefs.GetString(DevLoginBaseLocationPrefsKey);
        set => Prefs.SetString(DevLoginBaseLocationPrefsKey, value);
    }

    public static string BaseLocationForLogin => DeveloperRun.IsOn ? BaseLocationOverride : "";
}
