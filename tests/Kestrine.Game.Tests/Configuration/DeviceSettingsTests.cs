/*
 * Checks that device settings start with defaults, are written to the preferences when changed,
 * and are read back by a new instance. The constructor empties the preferences before it creates
 * the settings, so nothing stored earlier can replace a default. The test class is also the
 * listener and counts its calls.
 */
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.Configuration;

public sealed class DeviceSettingsTests : IDisposable, iPlayerPrefChangedListener<bool>
{
    readonly HeadlessPlatform platform = new();
    readonly DeviceSettings settings;
    int changes;

    public DeviceSettingsTests()
    {
        Engine.Start(platform);
        Prefs.DeleteAll();
        settings = new();
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }

    void iPlayerPrefChangedListener<bool>.PlayerPrefChanged(PlayerPrefKeyItem<bool> item) => changes++;

    [Fact]
    public void A_new_device_has_the_default_settings()
    {
        // The value is true though nothing is stored, so it comes from the default. HasSavedValue
        // tells the two cases apart.
        Assert.True(settings.HapticFeedback.Value);
        Assert.False(settings.HapticFeedback.HasSavedValue);
        Assert.False(settings.InteractionTouchAudioFeedback.Value);
        Assert.Equal(TextureQualityOverrideType.NoOverride, settings.Developer.ScalingOverride_TextureQuality.Value);
        Assert.Equal(10, settings.Developer.DebugSettings_EmojiAssetBundleLoadingDelay.Value);
    }

    [Fact]
    public void A_changed_setting_is_stored_and_its_listeners_are_called()
    {
        // Registration with fireImmediately already counts as one call, and the change on the next
        // line as the second.
        settings.HapticFeedback.AddListener(this, fireImmediately: true);
        settings.HapticFeedback.Value = false;
        settings.Developer.Tweakable_Track.Value = TweakState.VISUALS_DISABLED | TweakState.PROCESSING_DISABLED;
        settings.NextLanguageAfterRestart.Value = "fr";
        settings.SpeakerAudioCalibrationSeconds.Value = 0.125f;
        // The fallback of 7 would show up if the key were missing, so 0 proves that false was
        // stored. The two flags are stored together as 3.
        Assert.Equal((2, 0, 3), (changes, Prefs.GetInt("HapticFeedback_", 7), Prefs.GetInt("Tweakable_Track")));

        // A second instance shares only the preferences with the first, so equal values must have
        // been stored.
        DeviceSettings next = new();
        Assert.Equal(
            (false, "fr", 0.125f),
            (next.HapticFeedback.Value, next.NextLanguageAfterRestart.Value, next.SpeakerAudioCalibrationSeconds.Value));
        // A reset calls the listener a third time and deletes the key instead of storing the
        // default.
        settings.Reset();
        Assert.Equal((3, true, false), (changes, settings.HapticFeedback.Value, Prefs.Has("HapticFeedback_")));
    }

    /// <summary>
    /// A player may use a data folder in which a developer has left debug settings. "Performance mode" still applies, since players can
    /// switch it themselves.
    /// </summary>
    [Fact]
    public void Debug_settings_are_ignored_outside_developer_runs()
    {
        // The change is stored even outside a developer run. Only reading ignores it, which is why
        // the same value appears once the run has begun.
        settings.Developer.DebugSettings_RhythmGameAllFlawless.Value = true;
        settings.Developer.Tweakable_VFX.Value = TweakState.VISUALS_DISABLED;
        Assert.Equal((false, TweakState.VISUALS_DISABLED), ReadAnew());
        // The developer run is global state. Without the End in the finally block, later tests
        // would read debug settings too.
        DeveloperRun.Begin(typeof(DeviceSettingsTests).Assembly);
        try { Assert.Equal((true, TweakState.VISUALS_DISABLED), ReadAnew()); }
        finally { DeveloperRun.End(); }

        static (bool, TweakState) ReadAnew()
        {
            DeveloperSettings next = new();
            return (next.DebugSettings_RhythmGameAllFlawless.Value, next.Tweakable_VFX.Value);
        }
    }
}
