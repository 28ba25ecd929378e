namespace Kestrine.Game.Configuration;

/// <summary>What is set on this device and not for the player: feedback, calibration, quality, and the developers' switches.</summary>
public sealed partial class DeviceSettings : iPlayerPrefChangedListener<bool>
{
    const string AgeProvidedKey = "AgeProvided";

    readonly List<iPlayerPrefKeyItem> playerPrefs = [];
    readonly List<PlayerPrefKeyItem<TweakState>> tweakablePlayerPrefs = [];

    public IReadOnlyList<PlayerPrefKeyItem<TweakState>> TweakablePlayerPrefs => tweakablePlayerPrefs;

    PlayerPrefKeyItem<T> CreatePlayerPrefKeyItem<T>(T defaultValue, string keyName, iPlayerPrefChangedListener<T>? onChangeListener = null,
        iPlayerPrefChangedListener<T>? onInitialiseListener = null, List<PlayerPrefKeyItem<T>>? secondaryKeyStorage = null)
    {
        var item = new PlayerPrefKeyItem<T>(defaultValue, keyName, onChangeListener, onInitialiseListener);
        playerPrefs.Add(item);
        secondaryKeyStorage?.Add(item);
        return item;
    }

    public void RefreshCaches() => playerPrefs.ForEach(static item => item.RefreshCache());

    public void Reset()
    {
        playerPrefs.ForEach(static item => item.Reset());
        ForceSave();
    }

    /// <summary>False when the device wouldn't take it.</summary>
    public bool ForceSave() => Prefs.Save();

    public bool AgeConsentPlayerPrefExists() => Prefs.Has(AgeProvidedKey);

    public AgeProvidedStateType GetAgeConsentPlayerPrefValue()
    {
        if (!AgeConsentPlayerPrefExists())
            Logger.ErrorCh("VideoAds", 3502, "Trying to access AgeProvided player pref but it does not exist.");
        return (AgeProvidedStateType)Prefs.GetInt(AgeProvidedKey);
    }

    public void RemoveAgeConsentPlayerPref()
    {
        Prefs.Delete(AgeProvidedKey);
        ForceSave();
    }

    public void Debug_SaveAgeConsentToPlayerPrefs(AgeProvidedStateType state)
    {
        Prefs.SetInt(AgeProvidedKey, (int)state);
        ForceSave();
    }

    /// <summary>Applies what has to act outside the game.</summary>
    public void PlayerPrefChanged(PlayerPrefKeyItem<bool> keepsScreenAwake) => Engine.Platform.KeepScreenAwake(keepsScreenAwake.Value);
}
