using Kestrine.Game.Social;
using Kestrine.Online.SignIn;
using Kestrine.Screens.Support;

namespace Kestrine.Screens.Settings;

/// <summary>Opens the dialog for settings and help. A badge shows how many things are new there.</summary>
public sealed class SettingsMenuButtonElement : UIElement
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly PlayerSupport playerSupport = null!;
    [Inject(Optional = true)] readonly QuillSocialHYID? hyid = null;

    [Authored] UIButton button = null!;
    /// <summary>The badge is refreshed when this animation ends.</summary>
    [Authored] FlowMotion? FadeInAnimation = null;

    [Inject]
    void PostInjectInitialize(
        Signal<MusicKitLikedSongsStatusChangedEvent> likedSongStatusChanged,
        Signal<PlayerSupportMessageUpdateEvent> playerSupportMessageUpdate, Signal<SocialConnectionListChanged> connectionsChanged)
    {
        button.AddListener(OnButtonClicked);
        if (FadeInAnimation) FadeInAnimation.Settings.OnSequenceComplete.Add(RefreshRooster);
        likedSongStatusChanged.Add(_ => RefreshRooster(), this);
        playerSupportMessageUpdate.Add(_ => RefreshRooster(), this);
        connectionsChanged.Add(_ => RefreshRooster(), this);
        if (hyid is null) return;
        hyid.OnNotificationBadgeChange += RefreshRooster;
        Object.Destroyed += _ => hyid.OnNotificationBadgeChange -= RefreshRooster;
    }

    protected override void OnStarted() => RefreshRooster();

    void OnButtonClicked()
    {
        screenManager.RequestDialog<OptionsDialog>();
        playerSupport.SetMainMenuSeen();
        RefreshRooster();
    }

    void RefreshRooster()
    {
        var count = (hyid?.NotificationBadge ?? 0) + playerSupport.GetMainMenuCount()
            + (deviceSettings.AppleMusicUnseenLikedSong.Value ? 1 : 0);
        button.EnableAlertRooster(count > 0, count);
    }
}
