using static Kestrine.Screens.MusicKit.MusicKitButtonState.State;

namespace Kestrine.Screens.MusicKit;

public sealed class MusicKitButtonState : TypedFlowMultiToggle<MusicKitButtonState.State>
{
    public enum State { SyncRewardAvailable, UserIsFullyEligableForAppleMusic }
}

/// <summary>Leads to the player's music service, wherever it stands. Without such a service it isn't there.</summary>
public sealed class MusicKitButton : Component
{
    public enum ButtonLocation { Unknown, OptionsMenu, Wishlist }

    const string STATE_APPLE_BUTTON_VISIBLE = "applebuttonvisible";

    [Inject] readonly MusicKitStatus musicKitStatus = null!;
    [Inject] readonly UserMusicKit userMusicKit = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly Signal<MusicKitStatusChangedEvent> musicKitStatusChanged = null!;
    [Inject] readonly Signal<MusicKitLikedSongsStatusChangedEvent> likedSongStatusChanged = null!;

    [Authored] MusicKitButtonState? buttonState = null;
    [Authored] SceneObject? activeRoot = null;
    /// <summary>"applebuttonvisible", for what else comes and goes with it.</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] UIButton mainButton = null!;
    [Authored] TamberText mainButtonText = null!;
    [Authored] UIButton? infoButton = null;
    [Authored] ButtonLocation buttonLocation = ButtonLocation.Unknown;
    /// <summary>Texts for its label.</summary>
    [Authored] string buttonTextOverrideWhenNotSynced = "", buttonTextOverrideWhenSynced = "";

    protected override void OnStarted()
    {
        mainButton.AddListener(() => screenManager.RequestDialog<AppleMusicSyncDialog>(dialog => dialog.SetupForEntry(
            buttonLocation == ButtonLocation.Wishlist
                ? AppleMusicSyncDialog.EntryLocationType.Wishlist : AppleMusicSyncDialog.EntryLocationType.Options)));
        if (infoButton) infoButton.AddListener(screenManager.RequestDialog<AppleMusicInfoPopup>);
        musicKitStatusChanged.Add(_ => UpdateState(), this);
        likedSongStatusChanged.Add(_ => RefreshRooster(), this);
        UpdateState();
    }

    public void UpdateState()
    {
        var isVisible = musicKitStatus.IsMusicKitFeatureEnabled();
        if (state) state[STATE_APPLE_BUTTON_VISIBLE] = isVisible;
        if (activeRoot) activeRoot.Active = isVisible;
        var isLinked = musicKitStatus.Status == MusicKitStatusType.FullyEnabled;
        if (buttonState)
        {
            buttonState[SyncRewardAvailable] = !userMusicKit.HasReceivedSyncReward;
            buttonState[UserIsFullyEligableForAppleMusic] = isLinked;
        }
        RefreshRooster();
        var text = isLinked ? buttonTextOverrideWhenSynced : buttonTextOverrideWhenNotSynced;
        if (text != "" && Lang.HasTran(text)) mainButtonText.SetLoc(text);
    }

    /// <summary>Some songs that the player likes aren't in their playlist yet.</summary>
    public void RefreshRooster()
    {
        var lacksSongs = deviceSettings.AppleMusicUnsyncedLikedSong.Value;
        mainButton.EnableAlertRooster(lacksSongs, lacksSongs ? 1 : 0);
    }
}
