/*
 * Holds the device's settings as public fields, each tied to a stored key, and gathers them by
 * reflection, with those of DeveloperSettings, into one array. RefreshCaches, Reset and
 * TweakablePlayerPrefs work on that array, so a new public field of a setting type joins them
 * without further code. The age entry goes directly through Prefs under its own key, so it isn't
 * in the array and Reset leaves it alone.
 */
namespace Kestrine.Game.Configuration;

/// <summary>Settings that belong to this device rather than to the player, such as feedback, calibration and language.</summary>
public sealed class DeviceSettings
{
    const string AgeProvidedKey = "AgeProvided";

    // These keys are stored on players' devices, so they mustn't change, even if a setting is renamed.
    public readonly PlayerPrefKeyItem<bool> AppleMusicUnseenLikedSong = new(false, "AppleMusicUnseenLikedSong");
    public readonly PlayerPrefKeyItem<bool> AppleMusicUnsyncedLikedSong = new(false, "AppleMusicUnsyncedLikedSong");
    public readonly PlayerPrefKeyItem<bool> EventTileAudio = new(true, "EventTileAudio");
    public readonly PlayerPrefKeyItem<bool> HapticFeedback = new(true, "HapticFeedback_");
    public readonly PlayerPrefKeyItem<bool> InteractionTouchAudioFeedback = new(false, "InteractionTouchAudioFeedback");
    public readonly PlayerPrefKeyItem<bool> InteractionCollectionAudioFeedback = new(true, "InteractionCollectionAudioFeedback");
    public readonly PlayerPrefKeyItem<float> SpeakerAudioCalibrationSeconds = new(0f, "SpeakerAudioCalibrationSeconds");
    public readonly PlayerPrefKeyItem<bool> SpeakerAudioCalibrationChangedByUser = new(false, "SpeakerAudioCalibrationChangedByUser");
    public readonly PlayerPrefKeyItem<float> BluetoothAudioCalibrationSeconds = new(0f, "BluetoothAudioCalibrationSeconds");
    public readonly PlayerPrefKeyItem<bool> BluetoothAudioCalibrationChangedByUser = new(false, "BluetoothAudioCalibrationChangedByUser");
    public readonly PlayerPrefKeyItem<bool> HyidAllowed = new(true, "HyidAllowed");
    public readonly PlayerPrefKeyItem<bool> WwiseEnabled = new(true, "WwiseEnabled");
    public readonly PlayerPrefKeyItem<bool> NotificationTimeStagger = new(true, "NotificationTimeStagger");
    public readonly PlayerPrefKeyItem<string> NextLanguageAfterRestart = new("", "NextLanguageAfterRestart");

    readonly iPlayerPrefKeyItem[] playerPrefs;

    /// <summary>
    /// Field and property initialisers run before this body, so the settings and Developer already
    /// exist when reflection reads them.
    /// </summary>
    public DeviceSettings() => playerPrefs = [.. SettingsOf(this), .. SettingsOf(Developer)];

    public DeveloperSettings Developer { get; } = new();
    public IReadOnlyList<PlayerPrefKeyItem<TweakState>> TweakablePlayerPrefs => [.. playerPrefs.OfType<PlayerPrefKeyItem<TweakState>>()];

    /// <summary>
    /// GetFields returns only public fields, so a setting in a private field or a property would be
    /// left out. OfType drops nulls and values of other types.
    /// </summary>
    internal static IEnumerable<iPlayerPrefKeyItem> SettingsOf(object settings) =>
        settings.GetType().GetFields().Select(field => field.GetValue(settings)).OfType<iPlayerPrefKeyItem>();

    public void RefreshCaches() => Array.ForEach(playerPrefs, static item => item.RefreshCache());

    public void Reset()
    {
        Array.ForEach(playerPrefs, static item => item.Reset());
        ForceSave();
    }

    /// <summary>Returns false if the settings couldn't be saved.</summary>
    public bool ForceSave() => Prefs.Save();

    public bool AgeConsentPlayerPrefExists() => Prefs.Has(AgeProvidedKey);

    public AgeProvidedStateType GetAgeConsentPlayerPrefValue()
    {
        if (!AgeConsentPlayerPrefExists())
            Logger.ErrorCh(
                "VideoAds", ErrorCodes.VideoAdsConsentPlayerPrefDoesNotExist,
                "Trying to access AgeProvided player pref but it does not exist.");
        // The error above is only logged, so a number is returned even if the key is missing. Call
        // AgeConsentPlayerPrefExists first to tell the two cases apart.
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
}
