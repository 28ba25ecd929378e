/*
 * Opens the options dialog on a tap and shows an alert on the button while the device's flag for
 * an unseen liked song is set. The flag is read on start and again at each status signal.
 */
using Kestrine.Screens.Settings;

namespace Kestrine.Screens.Home;

/// <summary>Leads to the settings and to help.</summary>
public sealed class SettingsMenuButtonElement : UIElement
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;

    [Authored] UIButton button = null!;

    [Inject]
    void PostInjectInitialize(Signal<MusicKitLikedSongsStatusChangedEvent> likedSongStatusChanged)
    {
        button.AddListener(screenManager.RequestDialog<OptionsDialog>);
        likedSongStatusChanged.Add(_ => RefreshRooster(), this);
    }

    protected override void OnStarted() => RefreshRooster();

    /// <summary>What waits behind it.</summary>
    void RefreshRooster()
    {
        // The flag becomes a count of 1 or 0, so the alert never shows more than 1.
        var count = deviceSettings.AppleMusicUnseenLikedSong.Value ? 1 : 0;
        button.EnableAlertRooster(count > 0, count);
    }
}
