/*
 * Draws a button that opens the dialog for linking the music service, and keeps its look in step
 * with the link status. OnStarted attaches the click handlers, subscribes to two signals and then
 * draws once. A status change runs UpdateState, which redraws everything including the badge,
 * while a change in the liked songs' status runs only RefreshRooster. Both methods read the
 * injected objects anew and keep nothing between calls, so a repeated call just redraws.
 */
using static Kestrine.Screens.MusicKit.MusicKitButtonState.State;

namespace Kestrine.Screens.MusicKit;

/// <summary>
/// The two states are set separately, so they can both be on, as for a linked player who hasn't
/// received the reward yet.
/// </summary>
public sealed class MusicKitButtonState : TypedFlowMultiToggle<MusicKitButtonState.State>
{
    public enum State { SyncRewardAvailable, UserIsFullyEligableForAppleMusic }
}

/// <summary>A button for linking the player's music service. Hidden where there is no such service.</summary>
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
    /// <summary>Has the state "applebuttonvisible", for objects that are shown only together with the button.</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] UIButton mainButton = null!;
    [Authored] TamberText mainButtonText = null!;
    [Authored] UIButton? infoButton = null;
    [Authored] ButtonLocation buttonLocation = ButtonLocation.Unknown;
    /// <summary>Translation ids for the button's label. If empty, the label keeps the prefab's text.</summary>
    [Authored] string buttonTextOverrideWhenNotSynced = "", buttonTextOverrideWhenSynced = "";

    protected override void OnStarted()
    {
        // Only Wishlist has its own entry type here. OptionsMenu and Unknown both open the dialog
        // as Options.
        mainButton.AddListener(() => screenManager.RequestDialog<AppleMusicSyncDialog>(dialog => dialog.SetupForEntry(
            buttonLocation == ButtonLocation.Wishlist
                ? AppleMusicSyncDialog.EntryLocationType.Wishlist : AppleMusicSyncDialog.EntryLocationType.Options)));
        if (infoButton) infoButton.AddListener(screenManager.RequestDialog<AppleMusicInfoPopup>);
        musicKitStatusChanged.Add(_ => UpdateState(), this);
        likedSongStatusChanged.Add(_ => RefreshRooster(), this);
        // The signals only report changes, so the first look has to be drawn here.
        UpdateState();
    }

    public void UpdateState()
    {
        var isVisible = musicKitStatus.IsMusicKitFeatureEnabled();
        if (state) state[STATE_APPLE_BUTTON_VISIBLE] = isVisible;
        if (activeRoot) activeRoot.Active = isVisible;
        // Only FullyEnabled counts as linked. Every other status selects the label for the
        // unlinked case, even while the button is hidden.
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

    /// <summary>Shows a badge if songs that the player likes aren't in their playlist yet.</summary>
    public void RefreshRooster()
    {
        var lacksSongs = deviceSettings.AppleMusicUnsyncedLikedSong.Value;
        // The setting only tells whether songs are missing, not how many, so the badge's number is
        // 1 however many there are.
        mainButton.EnableAlertRooster(lacksSongs, lacksSongs ? 1 : 0);
    }
}
