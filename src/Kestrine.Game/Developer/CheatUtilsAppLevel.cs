namespace Kestrine.Game.Developer;

/// <summary>Stores on the device that the game has to ask a tester for a name before it shows the main menu.</summary>
public static class CheatUtilsAppLevel
{
    const string NeedToSetNameKey = "DEV_NEED_TO_SET_NAME";

    public static bool NeedToSetName() => DeveloperRun.IsOn && Prefs.GetInt(NeedToSetNameKey, 0) == 1;
    public static void SetNeedToSetName(bool needs) => Prefs.SetInt(NeedToSetNameKey, needs ? 1 : 0);
}
