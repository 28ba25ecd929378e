/*
 * Leads the player from an invitation to a filled playlist in a chain of coroutines. Enter picks
 * the first view, and TransitionEnd starts the chain with Upsell or GoOn once the dialog is
 * active. GoOn branches on the status held by MusicKitStatus, and later steps refresh that status
 * before they return to GoOn, so the next step follows from new data. The chain ends with a
 * message, or with the completed sync, after which Leave closes the dialog and reveals the reward.
 */
using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Promotions;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Settings;
using static Kestrine.Game.Events.MusicKitStatusType;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;
using static Kestrine.Screens.MusicKit.AppleMusicSyncDialogState.State;
using static Kestrine.Screens.MusicKit.MusicKitController;
using static Kestrine.Screens.MusicKit.MusicKitNativeInterface;

namespace Kestrine.Screens.MusicKit;

/// <summary>The dialog's views, of which one is shown at a time.</summary>
public sealed class AppleMusicSyncDialogState : TypedFlowMultiToggle<AppleMusicSyncDialogState.State>
{
    public enum State { CanSignup, ShowPopup, ShowProgress, SyncComplete }
}

/// <summary>
/// Links the player's music service: invites the player, asks for permission, and fills their playlist. Closing the dialog early stops
/// this, and no reward is claimed.
/// </summary>
public sealed class AppleMusicSyncDialog : PromoInterstitialDialog
{
    /// <summary>
    /// The member's name is sent to analytics as text, so renaming one changes the reported value.
    /// Upsell comes first and is therefore what the dialog assumes until SetupForEntry has run.
    /// </summary>
    public enum EntryLocationType { Upsell, Options, Wishlist, Interstitial }

    /// <summary>
    /// Track sends the member's name as text, so these names are part of the reported data.
    /// </summary>
    enum AnalyticsUIViewType
    {
        AppleMusicSignUp,
        AppleMusicSyncComplete,
        AppleMusicLibraryRestricted,
        AppleMusicLibraryDenied,
        AppleMusicNoCapabilities,
        AppleMusicNoWriteCapabilities,
        AppleMusicErrorRequestingCapabilities,
        AppleMusicDisabledState,
        AppleMusicSignUpError,
        AppleMusicLibraryRequestAccess,
        AppleMusicLibraryRequestAccessApproved,
        AppleMusicLibraryRequestAccessDenied,
    }

    /// <summary>
    /// Seconds to wait after showing the name of a step, so that it can be read. The music service needs longer for a new account.
    /// </summary>
    const double StepTime = 1, TimeForNewAccount = 5;

    [Inject] readonly MusicKitStatus musicKitStatus = null!;
    [Inject] readonly MusicKitNativeInterface musicKitNativeInterface = null!;
    [Inject] readonly MusicKitController musicKitController = null!;
    [Inject] readonly UserMusicKit userMusicKit = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;
    [Inject] readonly GenericRewardProcess genericRewardProcess = null!;
    [Inject] readonly UIContainer uiContainer = null!;
    [Inject] readonly MusicKitLog log = null!;

    [Authored] AppleMusicSyncDialogState dialogState = null!;
    [Authored] UIButton[] closeButtons = [];
    [Authored] UIButton signupButton = null!;
    [Authored] TamberText popupTitleText = null!, popupBodyText = null!;
    [Authored] UIButton popupOkButton = null!, popupCloseButton = null!, popupDeviceSettingsButton = null!;
    [Authored] TamberText progressText = null!;
    [Authored] Image progressBar = null!;
    [Authored] TamberText syncCompleteText = null!;
    [Authored] UIButtonText continueButton = null!;

    EntryLocationType entryLocationType;
    /// <summary>
    /// Set when the player leaves for the device's settings. It tells the return from there apart
    /// from other resumes, which must not start the steps again.
    /// </summary>
    bool isInDeviceSettings;

    /// <summary>
    /// Read anew at each use, so a step that runs after RefreshStatus sees the new value without
    /// being handed it.
    /// </summary>
    MusicKitStatusType Status => musicKitStatus.Status;

    [Inject]
    void Listen(Signal<PauseResumeOrRestartEvent> pauseResumeOrRestart)
    {
        // The settings button isn't among the exits, because the dialog must still be active when
        // the player returns. Otherwise OnPauseResumeOrRestartEvent ignores the return.
        AddExits([.. closeButtons, popupOkButton, popupCloseButton]);
        popupDeviceSettingsButton.AddListener(() =>
        {
            isInDeviceSettings = true;
            OpenDeviceSettings();
        });
        pauseResumeOrRestart.Add(OnPauseResumeOrRestartEvent, this);
    }

    /// <summary>Sets the dialog up as a promotion that is shown on the home screen.</summary>
    public override void Setup(PromoInterstitialTemplate template, Action<IEnumerator?> onCallToAction)
    {
        base.Setup(template, onCallToAction);
        SetupForEntry(EntryLocationType.Interstitial);
    }

    /// <summary>
    /// Call this before Enter. Enter and TransitionEnd both read the location, and have to agree on
    /// whether the invitation is shown regardless of the status.
    /// </summary>
    public void SetupForEntry(EntryLocationType entryLocationType) => this.entryLocationType = entryLocationType;

    public override void Enter(Action? onTransitionComplete = null)
    {
        // A flag left over from an earlier visit would make the next resume start the steps a
        // second time.
        isInDeviceSettings = false;
        // The first view is chosen before the dialog comes in.
        if (entryLocationType == EntryLocationType.Upsell || Status is MusicLibraryPermissionNotDetermined or EligibleForAppleMusic)
            Show(CanSignup);
        else if (Status == FullyEnabled) ShowProgressOf("apple-music-progress-bar-connecting");
        else ShowObstacle();
        base.Enter(onTransitionComplete);
        Post(gameConfig!.Audio.AppleMusicSyncUIStart);
    }

    public override void Close(Action? onComplete = null)
    {
        base.Close(onComplete);
        Post(gameConfig!.Audio.AppleMusicSyncUIEnd);
    }

    protected override void TransitionEnd()
    {
        base.TransitionEnd();
        // The state is checked because the steps may only start if the transition has left the
        // dialog active.
        if (State == ScreenState.Active) StartRoutine(entryLocationType == EntryLocationType.Upsell ? Upsell() : GoOn());
    }

    // The steps that lead to a linked service

    /// <summary>Continues with the step that the player's status calls for.</summary>
    IEnumerator GoOn()
    {
        // The status decides between three ways: sync at once, invite and sign up, or explain the
        // obstacle and end. If the status is still EligibleForAppleMusic after a sign-up, the
        // player lands here again and sees the invitation, so another round begins only when they
        // press the button.
        if (Status == FullyEnabled) yield return SyncWithAppleMusic();
        else if (Status is MusicLibraryPermissionNotDetermined or EligibleForAppleMusic)
        {
            yield return Invite();
            yield return SignUp();
        }
        else ShowObstacle();
    }

    IEnumerator Upsell()
    {
        // Here the invitation comes first even if the service is already linked or blocked, and
        // the status is looked at only after the press.
        yield return Invite();
        // Goes straight to SignUp where it applies, since GoOn would show the invitation that the
        // player has just accepted once more.
        yield return Status is MusicLibraryPermissionNotDetermined or EligibleForAppleMusic ? SignUp() : GoOn();
    }

    IEnumerator Invite()
    {
        Track(AnalyticsUIViewType.AppleMusicSignUp);
        Show(CanSignup);
        yield return WaitForPress(signupButton);
    }

    IEnumerator SignUp()
    {
        // The permission comes before the sign-up. A player who already has the status
        // EligibleForAppleMusic skips this block.
        if (Status == MusicLibraryPermissionNotDetermined)
        {
            yield return RequestMusicLibraryPermission();
            // With EligibleForAppleMusic the sign-up continues below without a second invitation.
            // Other outcomes leave this routine: FullyEnabled, for instance, goes through GoOn to
            // the sync, and a refusal to its message.
            if (Status != EligibleForAppleMusic)
            {
                // If the player still hasn't decided about the permission, they aren't asked again, since that could go on for ever.
                if (Status == MusicLibraryPermissionNotDetermined) ShowDenied();
                else yield return GoOn();
                yield break;
            }
        }

        yield return ShowProgressPopupAndWait("apple-music-progress-bar-connecting", StepTime);
        // Null means that the native sign-up hasn't answered yet. The loop below waits for an
        // answer of either kind, and the code is judged afterwards.
        PresentAppleMusicSignupResultCode? result = null;
        musicKitNativeInterface.PresentAppleMusicSignup(code => result = code);
        while (result == null) yield return null;
        if (result != PresentAppleMusicSignupResultCode.Success)
        {
            TrackSignup(false);
            Track(AnalyticsUIViewType.AppleMusicSignUpError);
            ShowMessage("apple-music-signup-error");
            yield break;
        }

        yield return ShowProgressPopupAndWait("apple-music-progress-bar-refreshing-account", TimeForNewAccount);
        yield return RefreshStatus();
        // The native success alone isn't reported as a sign-up. It counts only if the refreshed
        // status is FullyEnabled, so the refresh has to come first.
        TrackSignup(Status == FullyEnabled);
        yield return GoOn();
    }

    IEnumerator RequestMusicLibraryPermission()
    {
        Track(AnalyticsUIViewType.AppleMusicLibraryRequestAccess);
        yield return ShowProgressPopupAndWait("apple-music-progress-bar-request-library-permission", StepTime);
        var hasAnswered = false;
        // The callback's value is ignored and only ends the wait. The decision is read after the
        // refresh: GetAuthorizationStatus supplies it for analytics, and SignUp goes by Status.
        musicKitNativeInterface.RequestMusicLibraryAuthorization(_ => hasAnswered = true);
        while (!hasAnswered) yield return null;
        yield return RefreshAccount();
        var status = musicKitNativeInterface.GetAuthorizationStatus();
        Track(status == SKCloudServiceAuthorizationStatus.SKCloudServiceAuthorizationStatusAuthorized
            ? AnalyticsUIViewType.AppleMusicLibraryRequestAccessApproved : AnalyticsUIViewType.AppleMusicLibraryRequestAccessDenied);
    }

    IEnumerator RefreshAccount()
    {
        yield return ShowProgressPopupAndWait("apple-music-progress-bar-refreshing-account", StepTime);
        yield return RefreshStatus();
    }

    IEnumerator RefreshStatus()
    {
        // Turns the callback into something a coroutine can wait for. Callers read Status after
        // this routine, not the value passed to the callback.
        var isFresh = false;
        musicKitStatus.RefreshStatus(_ => isFresh = true);
        while (!isFresh) yield return null;
    }

    void OnPauseResumeOrRestartEvent(PauseResumeOrRestartEvent change)
    {
        // Only a resume after a visit to the settings counts, and only while the dialog is active.
        // The settings button belongs to the message of ShowDenied, which is the last step of the
        // routines that show it, so the new routine takes over from a finished one.
        if (change.Action != PauseResumeOrRestart.Resumed || State != ScreenState.Active || !isInDeviceSettings) return;
        isInDeviceSettings = false;
        StartRoutine(Return());

        IEnumerator Return()
        {
            // The player may have changed the permission in the settings, so GoOn must not decide
            // by the old status.
            yield return RefreshAccount();
            yield return GoOn();
        }
    }

    // The playlist

    IEnumerator SyncWithAppleMusic()
    {
        yield return ShowProgressPopupAndWait("apple-music-progress-bar-connecting", StepTime);
        SyncLikedSongsResult result = default;
        // ShowProgress is called back during the sync and moves the bar, while the outcome arrives
        // through the first callback and is examined further down.
        yield return musicKitController.SyncLikedSongsCoroutine(ended => result = ended, ShowProgress);
        // Comes before the outcome is examined, so the status is refreshed after a failed sync,
        // too. The loop below then lets a pending server call finish before the claim is executed.
        yield return RefreshStatus();
        while (morvicClient.WaitingForRpcResult) yield return null;
        // The dialog may be closing by now.
        if (State != ScreenState.Active) yield break;
        if (result.Result != SyncLikedSongsResultType.Success)
        {
            Logger.WarnCh(MusicKitLog.Channel, "Error syncing playlist, error:", result.Result);
            ShowMessage("apple-music-sync-playlist-error");
            yield break;
        }
        // Read before the claim below. The login event is sent only while the reward is still
        // open, whereas the sync event follows every successful sync.
        if (!userMusicKit.HasReceivedSyncReward) TrackPlacement(AppleMusicLoginEvent);
        TrackPlacement(AppleMusicSyncEvent);
        log.Write("Playlist HREF:" + result.LumoraPlaylist?.href);

        // A player who already has the reward gets null here, and the last view then offers a
        // plain OK. Otherwise the claim is executed with the matched songs, or with an empty list
        // if there are none, and the resulting transaction is kept for Leave.
        var reward = userMusicKit.HasReceivedSyncReward ? null : morvicClient.ExecuteAndCaptureEvent<Transaction>(
            new ClaimAppleMusicSignup_MorvicAudit(gameConfig!.Root) { matchedBeatmaps = [.. result.SignupRewards ?? []] }).Value;
        ShowSyncComplete(reward != null);
        yield return WaitForPress(continueButton);
        // Not run by the dialog, since it continues after the dialog has closed.
        coroutineRunner.StartCoroutine(Leave(reward));
    }

    IEnumerator Leave(Transaction? reward)
    {
        // The dialog has to be gone before the reward appears, so this waits for the closing to
        // end.
        yield return CloseCoroutine();
        if (reward != null)
        {
            // The songs are revealed on the home screen, so the dialogs above it close first.
            if (uiContainer.GetScreen<OptionsDialog>() is { } options) options.TryClose();
            if (uiContainer.GetScreen<SongCollectionScreen>() is { } collection) collection.TryClose();
            yield return new WaitSeconds(StepTime);
            yield return genericRewardProcess.ShowRewardsProcess(new() { Transaction = reward, HandleCurrencyRewardAsPopup = true });
            if (uiContainer.GetScreen<CurrencyHUD>() is { } bar) bar.UpdateCurrenciesToLastSeenValue(gameConfig!.Currencies);
        }
        // Runs with or without a reward. Nothing here waits for the result, so there is no
        // callback.
        musicKitStatus.RefreshStatus(null);
    }

    void ShowProgress(SyncLikedSongsProgress progress)
    {
        // The step completes the translation key: GettingUserPlaylists gives
        // "apple-music-progress-bar-retrieving-playlists". Progress types without a case of their
        // own count as syncing the playlist.
        var step = progress.ProgressType switch
        {
            SyncLikedSongsProgressType.SigningIn or SyncLikedSongsProgressType.GettingStorefront => "connecting",
            SyncLikedSongsProgressType.GettingUserPlaylists => "retrieving-playlists",
            SyncLikedSongsProgressType.ScanningLibraryForReward => "scanning-for-reward",
            _ => "syncing-playlist",
        };
        // The search for rewards comes after the last song, and leaves the bar full.
        var isFilled = progress.ProgressType == SyncLikedSongsProgressType.ScanningLibraryForReward;
        ShowProgressOf("apple-music-progress-bar-" + step, isFilled ? 1 : progress.Progress);
    }

    // Views

    void Show(AppleMusicSyncDialogState.State face)
    {
        // The full name is needed, since ShowProgress alone means the method above. The old view
        // must be read before Choose replaces it.
        var was = dialogState[AppleMusicSyncDialogState.State.ShowProgress];
        var isNow = face == AppleMusicSyncDialogState.State.ShowProgress;
        // Posts a trigger only when the progress view comes or goes. During a sync each report of
        // progress leads here with the same view, and without the comparison the start trigger
        // would be posted every time.
        if (was != isNow) Post(isNow ? gameConfig!.Audio.AppleMusicSyncProgressStart : gameConfig!.Audio.AppleMusicSyncProgressEnd);
        dialogState.Choose(face, CanSignup, SyncComplete);
    }

    void ShowProgressOf(string translationId, float progress = 0)
    {
        // The text and the bar are set before the view is switched, so the view doesn't come up
        // with the contents of an earlier step. Without a value the bar is empty.
        progressText.SetLoc(translationId);
        progressBar.FillAmount = progress;
        Show(AppleMusicSyncDialogState.State.ShowProgress);
    }

    IEnumerator ShowProgressPopupAndWait(string translationId, double delay)
    {
        ShowProgressOf(translationId);
        yield return new WaitSeconds(delay);
    }

    /// <summary>Shows why the service can't be linked.</summary>
    void ShowObstacle()
    {
        // Handled apart from the switch, because this is the obstacle that the player can remove
        // in the device's settings, and its message needs the other buttons.
        if (Status == DisabledDueToMusicLibraryDenied)
        {
            ShowDenied();
            return;
        }

        // Three of the statuses share the text about capabilities but are reported as different
        // views. A status without a case of its own is shown as a disabled feature.
        var (view, text) = Status switch
        {
            DisabledDueToMusicLibraryRestricted => (AnalyticsUIViewType.AppleMusicLibraryRestricted, "apple-music-library-restricted"),
            DisabledDueToNoCapabilities => (AnalyticsUIViewType.AppleMusicNoCapabilities, "apple-music-incorrect-capabilities"),
            DisabledDueToErrorRequestingCapabilities =>
                (AnalyticsUIViewType.AppleMusicErrorRequestingCapabilities, "apple-music-incorrect-capabilities"),
            DisabledDueToHavingAppleMusicButCannotWriteToLibrary =>
                (AnalyticsUIViewType.AppleMusicNoWriteCapabilities, "apple-music-incorrect-capabilities"),
            _ => (AnalyticsUIViewType.AppleMusicDisabledState, "apple-music-feature-disabled"),
        };

        Track(view);
        ShowMessage(text);
    }

    void ShowDenied()
    {
        // SignUp also comes here when the player has left the permission undecided, so this view
        // is reported for more than an outright refusal.
        Track(AnalyticsUIViewType.AppleMusicLibraryDenied);
        ShowMessage("apple-music-library-denied", canBeMended: true);
    }

    /// <param name="canBeMended">Whether the player can solve the problem in the device's settings.</param>
    void ShowMessage(string text, bool canBeMended = false)
    {
        // The text is the common start of two translation keys: "apple-music-signup-error" gives
        // "apple-music-signup-error-title" and "apple-music-signup-error-body". Both must exist
        // for each message.
        popupTitleText.SetLoc(text + "-title");
        popupBodyText.SetLoc(text + "-body");
        // The buttons exclude each other: either OK alone, or the settings button together with a
        // close button.
        popupOkButton.Object.Active = !canBeMended;
        popupDeviceSettingsButton.Object.Active = canBeMended;
        popupCloseButton.Object.Active = canBeMended;
        Show(ShowPopup);
    }

    void ShowSyncComplete(bool hasReward)
    {
        Track(AnalyticsUIViewType.AppleMusicSyncComplete);
        // The text depends on whether the account may add songs to the cloud library, according to
        // the capabilities from the last refresh.
        syncCompleteText.SetLoc(musicKitStatus.Capabilities.HasFlag(SKCloudServiceCapability.SKCloudServiceCapabilityAddToCloudMusicLibrary)
            ? "applemusic_body_label_2" : "apple-music-sync-complete-no-add-to-cloud-body");
        continueButton.SetLoc(hasReward ? "button-claim-reward" : "ok");
        Show(SyncComplete);
    }

    static IEnumerator WaitForPress(UIButton button)
    {
        // The flag belongs to this one wait, so a press before it began doesn't count.
        var isPressed = false;
        void OnPress() => isPressed = true;
        // A named function is used so that the same listener can be removed in the finally block.
        // If it stayed, listeners would pile up on a button that is waited for repeatedly, such as
        // the one of the invitation.
        button.AddListener(OnPress);
        try { while (!isPressed) yield return null; }
        finally { button.RemoveListener(OnPress); }
    }

    void Post(AudioTrigger? trigger) => eventBus.Fire(new PostAudioTrigger(trigger));

    // Analytics

    void Track(AnalyticsUIViewType view)
    {
        if (analytics.Enabled) analytics.TrackEvent(analytics.GetEvent(AppViewEvent).Add(app_funnel_page, view.ToString()));
    }

    void TrackPlacement(string what)
    {
        if (analytics.Enabled) analytics.TrackEvent(analytics.GetEvent(what).Add(Apple_Placement, entryLocationType.ToString()));
    }

    void TrackSignup(bool success)
    {
        // Unlike TrackPlacement, this also reports the outcome, so failed sign-ups are sent as
        // well.
        if (analytics.Enabled)
            analytics.TrackEvent(analytics.GetEvent(AppleMusicSignupEvent).Add(Apple_Placement, entryLocationType.ToString())
                .Add(Signup_Success, success));
    }
}

/// <summary>Explains the advantages of linking a music service.</summary>
public sealed class AppleMusicInfoPopup : UIDialog
{
    [Authored] UIButton[] closeButtons = [];

    [Inject]
    void Listen() => AddExits(closeButtons);
}
