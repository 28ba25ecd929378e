using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Social;
using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.HardGates;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Results;

/// <summary>
/// Shows the results of a play. From here, the player returns to the menus or plays the song again. An event may also sell additional
/// points here.
/// </summary>
public sealed class SongResultsScreen : UIScreen, IBackButtonHandler, IUnsolicitedOffer
{
    enum TransitionOutStyle { Normal, Retry }

    [Inject(Optional = true)] readonly Signal<FtueTriggerEvent>? triggers = null;
    [Inject(Optional = true)] readonly InteractionLocker? interactionLocker = null;
    [Inject(Optional = true)] readonly RhythmGameAsset? play = null;
    [Inject(Optional = true)] readonly RhythmGameHUD? playHud = null;
    [Inject(Optional = true)] readonly Kestrine.Rules.Boxes.HardGates? hardGates = null;
    [Inject(Optional = true)] readonly VideoAdShowHelper? videoAdShowHelper = null;
    [Inject(Optional = true)] readonly Signal<FriendScoreShareSent>? scoreShared = null;

    /// <summary>Objects that are hidden in the template, to make editing it easier. The screen activates them.</summary>
    [Authored] SceneObject[] autoTurnOnAtAwake = [];
    [Authored] SongInfoElement[] songInfoElements = [];
    [Authored] ResultsScoreSequenceElement? scoreSequence = null;
    [Authored] TamberText? reachedStageInSongLabel = null;
    [Authored] CurrencyGainedResultElement[] earned = [];
    [Authored] UIButton[] continueButtons = [];
    [Authored] UIButton[] retryButtons = [];
    [Authored] UIButton? shareButton = null;
    /// <summary>The screen's complete animation, from the first picture to the buttons. A tap shortens all steps that allow this.</summary>
    [Authored] FlowChain? masterChainSeqWithoutQuests = null;
    /// <summary>Animations that have to be reset for each result.</summary>
    [Authored] FlowChain[] chainsToReset = [];
    [Authored] CoroutineChainStep? afterBeatCoinsWaitForFtueChainStep = null;
    [Authored] CoroutineChainStep? addonsStep = null;
    [Authored] CoroutineChainStep? preResultsAdChainStep = null, postResultsAdChainStep = null;
    /// <summary>Steps before and after the results that are played only if an ad is shown there.</summary>
    [Authored] ProxyChainStep? preResultsAdProxyChain = null, postResultsAdProxyChain = null;
    [Authored] BaseChainStep? preResultsAdProxyHookupChain = null, postResultsAdProxyHookupChain = null;
    [Authored] CoroutineChainStep? beforeEndWaitForFtueChainStep = null;
    [Authored] FlowMotion? transitionOut = null;
    [Authored] FlowMotion? retryTransitionOut = null;

    Action? onContinue, onRetry, onShare;
    TransitionOutStyle transitionOutStyle;
    /// <summary>
    /// Whether the player wants to play again although all boxes are full, and is still deciding what to do about the boxes.
    /// </summary>
    bool waitingForRetryLogic;
    ResultsScreenMusicIdleTimeoutMonitor idleTimeoutMonitor = null!;

    public override string AnalayticsTrackingName => "SongResultsScreen";
    public bool ShouldShowPreResultsAd => ShouldShowAd(VideoAdsResultsTiming.PreResultsShow);
    public bool ShouldShowPostResultsAd => ShouldShowAd(VideoAdsResultsTiming.PostResultsShow);
    ResultsBaseAddonElement[] Addons => Object.GetAllInChildren<ResultsBaseAddonElement>(includeInactive: true);

    protected override void OnCreated()
    {
        foreach (var part in autoTurnOnAtAwake) part.Active = true;
        idleTimeoutMonitor = vantorFactory.Instantiate<ResultsScreenMusicIdleTimeoutMonitor>();
        continueButtons.TryAddListener(OnContinuePressed);
        retryButtons.TryAddListener(OnRetryButtonPressed);
        shareButton.TryAddListener(OnSharePressed);
        scoreShared?.Add(_ => HideShareButton(), this);
        if (afterBeatCoinsWaitForFtueChainStep) afterBeatCoinsWaitForFtueChainStep.ActionCall = WaitForFtueAfterBeatCoins;
        if (addonsStep) addonsStep.ActionCall = ShowAddons;
        if (preResultsAdChainStep) preResultsAdChainStep.ActionCall = () => ShowVideoAd(VideoAdsResultsTiming.PreResultsShow);
        if (postResultsAdChainStep) postResultsAdChainStep.ActionCall = () => ShowVideoAd(VideoAdsResultsTiming.PostResultsShow);
        if (beforeEndWaitForFtueChainStep) beforeEndWaitForFtueChainStep.ActionCall = WaitForFtueBeforeEnd;
    }

    /// <summary><paramref name="onContinue"/> and <paramref name="onRetry"/> are called after this screen has closed.</summary>
    public void Setup(GameResultPlayerData result, Action? onContinue, Action? onRetry, Action? onShare = null)
    {
        this.onContinue = onContinue;
        this.onRetry = onRetry;
        this.onShare = onShare;
        waitingForRetryLogic = false;

        if (shareButton) shareButton.Object.Active = onShare != null;
        foreach (var button in retryButtons) button.Object.Active = result.Setup.CanRetry;

        if (masterChainSeqWithoutQuests) masterChainSeqWithoutQuests.Reset();
        foreach (var chain in chainsToReset) chain.Reset();
        if (preResultsAdProxyChain) preResultsAdProxyChain.ProxyStep = ShouldShowPreResultsAd ? preResultsAdProxyHookupChain : null;
        if (postResultsAdProxyChain) postResultsAdProxyChain.ProxyStep = ShouldShowPostResultsAd ? postResultsAdProxyHookupChain : null;

        var beatmap = result.GameResult.Beatmap;
        if (beatmap != null)
            foreach (var info in songInfoElements) info.Setup(beatmap);
        if (scoreSequence) scoreSequence.Setup(result);
        foreach (var element in earned) element.Setup(result);
        foreach (var addon in Addons) addon.Setup(this, result);
        UIUtils.TrySetLoc(reachedStageInSongLabel, RhythmGameHUDUtils.GetCheckpointSongResultNameLoc(
            result.GameResult.CheckpointReached, beatmap, gameConfig!.TopOfFunnelConfig));
    }

    public ResultsScoreSequenceElement? GetScoreProgressSeq() => scoreSequence;

    public void OnSharePressed() => onShare?.Invoke();

    /// <summary>Hides the button, since sharing a result once is enough.</summary>
    public void HideShareButton() => GameObjectUtils.SetActiveIfExists(shareButton, false);

    protected override IEnumerator TransitionIn()
    {
        if (masterChainSeqWithoutQuests) yield return masterChainSeqWithoutQuests.PlayCoroutine();
        idleTimeoutMonitor.StartMonitoring();
        triggers?.Dispatch(new(FtueTriggerEventType.OnRhythmGameResultFinished));
    }

    IEnumerator ShowAddons()
    {
        foreach (var addon in Addons) yield return addon.Show();
    }

    IEnumerator ShowVideoAd(VideoAdsResultsTiming timing)
    {
        if (!ShouldShowAd(timing)) yield break;
        yield return videoAdShowHelper!.ShowVideoAdForResultsCoroutine(null, null);
        // The frame in which an ad ends may take long. Without this pause, the next animation would begin with a jump.
        yield return null;
    }

    bool ShouldShowAd(VideoAdsResultsTiming timing) => videoAdShowHelper?.CanShowResultsAd(timing) == true;

    IEnumerator WaitForFtueAfterBeatCoins() =>
        triggers.DispatchAndWait(interactionLocker, FtueTriggerEventType.OnAfterBeatCoinsOnResultFlow);

    IEnumerator WaitForFtueBeforeEnd() =>
        triggers.DispatchAndWait(interactionLocker, FtueTriggerEventType.OnBeforeContinueButtonOnResultFlow);

    protected override void OnUpdate()
    {
        idleTimeoutMonitor.Update();
        if (State == ScreenState.TransitioningIn && KeyNavigation.Hurries && masterChainSeqWithoutQuests
            && masterChainSeqWithoutQuests.ActiveStep is { } step && step)
            step.SkipEvent();
    }

    protected override IEnumerator TransitionOut()
    {
        idleTimeoutMonitor.StopMonitoring();
        var motion = transitionOutStyle == TransitionOutStyle.Retry ? retryTransitionOut : transitionOut;
        if (motion) yield return motion.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    // Closes the results and continues. Only the first press has an effect, since the screen is no longer active after it.
    public void OnContinuePressed()
    {
        if (!waitingForRetryLogic) Leave(TransitionOutStyle.Normal, onContinue);
    }

    public void OnRetryButtonPressed()
    {
        if (!CanClose() || waitingForRetryLogic) return;
        idleTimeoutMonitor.StopMonitoring();
        if (hardGates?.IsUserHardGated() == true) StartRoutine(RetryPastFullBoxes());
        else OnRetryPressed();
    }

    IEnumerator RetryPastFullBoxes()
    {
        waitingForRetryLogic = true;
        yield return screenManager!.ShowDialog<CampaignBoxesFullHardGateDialogRhythmGame>(dialog => dialog.Setup(() => OnRetryPressed()));
        waitingForRetryLogic = false;
    }

    /// <summary>Plays the song again, even if all boxes are full.</summary>
    /// <param name="onSuccess">Called if the song will be played again.</param>
    public void OnRetryPressed(Action? onSuccess = null)
    {
        waitingForRetryLogic = false;
        if (!CanClose()) return;
        onSuccess?.Invoke();
        Leave(TransitionOutStyle.Retry, onRetry);
    }

    public void CloseNow() => OnContinuePressed();

    /// <summary>Closes the results, and then calls the given action instead of returning to the menus.</summary>
    public void LeaveFor(Action next) => Leave(TransitionOutStyle.Normal, next);

    void Leave(TransitionOutStyle style, Action? next)
    {
        if (!CanClose()) return;
        transitionOutStyle = style;
        HideSong(play, playHud);
        Close(next);
    }

    /// <summary>Hides the finished song, so that it isn't visible for a moment when the results disappear.</summary>
    internal static void HideSong(RhythmGameAsset? play, RhythmGameHUD? playHud)
    {
        if (play) play.IsStageVisible = false;
        if (playHud) playHud.Hide();
    }

    public bool OnBackButton()
    {
        OnContinuePressed();
        return true;
    }
}
