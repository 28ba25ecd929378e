namespace Kestrine.Game.Developer;

/// <summary>What a tester has asked of the next way into the menus. It outlasts a restart.</summary>
public static class CheatUtilsAppLevel
{
    const string NeedToSetNameKey = "DEV_NEED_TO_SET_NAME";

    public static bool NeedToSetName() => DeveloperRun.IsOn && Prefs.GetInt(NeedToSetNameKey, 0) == 1;
    public static void SetNeedToSetName(bool needs) => Prefs.SetInt(NeedToSetNameKey, needs ? 1 : 0);
}
