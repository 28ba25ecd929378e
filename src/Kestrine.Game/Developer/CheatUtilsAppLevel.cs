namespace Kestrine.Game.Developer;

/// <summary>Stores that a tester wants to be asked for a name before the next main menu, even after a restart.</summary>
public static class CheatUtilsAppLevel
{
    const string NeedToSetNameKey = "DEV_NEED_TO_SET_NAME";

    public static bool NeedToSetName() => DeveloperRun.IsOn && Prefs.GetInt(NeedToSetNameKey, 0) == 1;
    public static void SetNeedToSetName(bool needs) => Prefs.SetInt(NeedToSetNameKey, needs ? 1 : 0);
}
