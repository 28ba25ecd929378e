using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Events;
using Kestrine.Screens.Leagues;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Shop;
using State = Kestrine.Screens.Showdown.SongLeaderboardEvent_MainElementState.State;

namespace Kestrine.Screens.Showdown;

public sealed class SongLeaderboardEvent_MainElementState : TypedFlowMultiToggle<SongLeaderboardEvent_MainElementState.State>
{
    public enum State
    {
        // Exactly one of these states is on.
        notJoined, joining, joined, joined_playedAll, joined_cooloff, ending, ended_moreSoon, ended_lastSong,
        // These states don't depend on each other.
        hasRewards, hasAudioFocus, canWatchVideoAdsForTokens, notJoined_1song, notJoined_2song, showRefreshTimer,
        canBuyPlaylistBox,
    }
}

/// <summary>
/// Shows a showdown on the Events tab. Its state depends only on the event and the time, and is determined again whenever it may have
/// changed.
/// </summary>
public sealed partial class SongLeaderboardEvent_MainElement : EventElement
{
    [Inject] readonly LiveOpsLeaderboardEventsClient leaderboardEvents = null!;
    [Inject] readonly LiveOpsLeaderboardEventsFrontEnd leaderboardEventsFrontEnd = null!;
    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly GameCanvas uiCanvas = null!;
    [Inject] readonly QuillAudio quillAudio = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly CurrencyCollector currencyCollector = null!;
    [Inject] readonly TransactionStepRewarderHelper transactionStepRewarderHelper = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly LeaderboardEventBundleBoxSystem boxSystem = null!;
    [Inject] readonly LeaderboardEventBundleSettings eventBundleSettings = null!;
    [Inject] readonly ShopItemDialogs shopItemDialogs = null!;
    [Inject(Optional = true)] readonly Signal<FtueTriggerEvent>? ftueTriggerDispatcher = null;
    [Inject(Optional = true)] readonly VideoAdShowHelper? videoAdShowHelper = null;

    [Authored] FlowMultiToggle state = null!;
    [Authored] UIButton? infoBtn = null;
    [Authored] UIButton[] playBtns = [], leaderboardBtns = [], rewardsBtns = [];
    [Authored] UIButton[] videoAdsForTokensBtns = [];
    [Authored] TamberText? videoAdTokenRewardLabel = null;
    /// <summary>Elements for the songs of the current day.</summary>
    [Authored] SongLeaderboardEvent_SongElement[] songElements = [];
    [Authored] SongInfoElement[] nextSongs = [];
    /// <summary>Replaces <see cref="songElements"/> on days that have only one song.</summary>
    [Authored] SongLeaderboardEvent_SongElement? singleSongElement = null;
    [Authored] TimeElement? currentPhaseTimeLeft = null;
    /// <summary>The place from which tickets fly after an ad.</summary>
    [Authored] UIRect? videoAdPrizeTokenAnimSource = null;
    /// <summary>The song with which the player has joined a room.</summary>
    [Authored] SongInfoElement? songInfoElement = null;
    [Authored] SongLeaderboardEvent_AttemptsLeftElement? energyElement = null;
    [Authored] SongLeaderboardEvent_TimeDisplay? timeDisplay = null;
    [Authored] TamberText? scoreText = null, lastResultText = null;
    [Authored] MiniLeaderboardView? miniLeaderboardView = null;
    [Authored] FlowMotion? justJoinedAni = null;
    [Authored] GroupChainStep? animationChainStep = null;
    /// <summary>The introduction to a showdown. It is played only once for each showdown.</summary>
    [Authored] BaseChainStep? firstIntroStep = null;
    [Authored] CoroutineChainStep? leaderboardChangeStep = null, animateCurrencyRewardStep = null;
    [Authored] GroupChainStep? animateXpChainStep = null;
    [Authored] ProxyChainStep? animateXpInProxy = null, animateXpOutProxy = null;

    /// <summary>Graphics that take on the colour at the lower end of the showdown's banner.</summary>
    [Authored] Graphic[] bannerBottomColorables = [];
    [Authored] TimeElementCircleFill? timeDisplayFill = null;
    /// <summary>Opens the offer of the showdown's box. Visible as long as the box has songs for the player.</summary>
    [Authored] UIButton? unlockViaGachaBtn = null;
    [Authored] CostElement? unlockViaGachaBtnCostElement = null;
    /// <summary>
    /// Triggers for tutorials: <see cref="joinedFtueTrigger"/> when the player has joined a room, and <see cref="endedFtueTrigger"/> when
    /// the room has ended.
    /// </summary>
    [Authored] string joinedFtueTrigger = "", endedFtueTrigger = "";

    LiveOpsLeaderboardEventDataProvider dataProvider = null!;
    DateTime? nextRefreshTime;
    bool shouldAutoUpdate, animatingRanks;

    LiveOpsLeaderboardEvent Event => (LiveOpsLeaderboardEvent)BaseEvent;
    LiveOpsLeaderboardEventSegement? NextSegment => Event.Template.segments.GetArraySafe(Event.GetSegmentIndexNow() + 1);

    protected override void OnCreated()
    {
        base.OnCreated();
        for (var i = 0; i < nextSongs.Length; i++)
        {
            var index = i;
            nextSongs[i].Get<UIButton>().TryAddListener(() =>
            {
                if (NextSegment?.beatmaps.GetArraySafe(index)?.beatmap is { } beatmap) PreviewSong(beatmap);
            });
        }

        infoBtn.TryAddListener(() => leaderboardEventsFrontEnd.ShowEventInfoDialog(Event, UpdateIfThere));
        rewardsBtns.TryAddListener(() => leaderboardEventsFrontEnd.ShowGachaRewardsDialog(Event, UpdateIfThere));
        videoAdsForTokensBtns.TryAddListener(WatchAdForTokens);
        playBtns.TryAddListener(() => leaderboardEventsFrontEnd.PlayEventOrShowEnergyPopup(Event, energyElement));
        leaderboardBtns.TryAddListener(() => leaderboardEventsFrontEnd.OpenLeaderboard(Event, () =>
        {
            if (!this || !miniLeaderboardView) return;
            miniLeaderboardView.Setup(dataProvider.GetLatestLeaderboardUnSynced());
            miniLeaderboardView.ResetHasChangesState();
        }));
        unlockViaGachaBtn.TryAddListener(() => coroutineRunner.StartCoroutine(ShowBox()));

        if (leaderboardChangeStep) leaderboardChangeStep.ActionCall = ShowLeaderboardTransitions;
        if (animateCurrencyRewardStep) animateCurrencyRewardStep.ActionCall = AnimateSeasonPoints;
    }

    [Inject]
    void Listen(Signal<ShowdownStateChanged> stateChanged, Signal<SongLeaderboardOutOfDateEvent> leaderboardChanged)
    {
        stateChanged.Add(change =>
        {
            // The update waits until the next frame: this listener is called while a command is executed, and the new state may require
            // another command.
            if (change.Event == BaseEvent) nextRefreshTime = kestrineTime.Timestamp;
        }, this);
        leaderboardChanged.Add(OnLeaderboardChanged, this);
    }

    public override void Setup(UIScreen eventScreen)
    {
        base.Setup(eventScreen);
        dataProvider = leaderboardEvents.GetDataProvider(Event);
        foreach (var graphic in bannerBottomColorables)
            graphic.Color = Event.Template.bannerGradient is { } gradient ? gradient.ToGradient().Evaluate(1) : Color.White;
        UpdateState();
    }

    public override void SetupForAnimateIn(
        ParallelChainStep parentAnimationChain, MotionChainStep animateXpElementIn, MotionChainStep animateXpElementOut)
    {
        var wasJoining = Shown == State.joining;
        UpdateState();
        // Other tabs have their own sounds, so the sound of the search for rivals has to start again when the player returns to this tab.
        if (wasJoining && Shown == State.joining) PostStateSound(Shown);

        if (animateXpInProxy) animateXpInProxy.ProxyStep = animateXpElementIn;
        if (animateXpOutProxy) animateXpOutProxy.ProxyStep = animateXpElementOut;
        if (firstIntroStep != null && !dataProvider.UserSeenEventIntro && Shown == State.notJoined)
        {
            dataProvider.UserSeenEventIntro = true;
            parentAnimationChain.Steps.Add(firstIntroStep);
        }

        if (animationChainStep) animationChainStep.Steps.Clear();
        if (!animationChainStep || !leaderboardChangeStep)
        {
            StartRoutine(ShowLeaderboardTransitions());
            return;
        }

        animationChainStep.Steps.Add(leaderboardChangeStep);
        if (animateXpChainStep && liveOpsEventsFrontEnd.HasXpGainsInLastPlay(Event)) animationChainStep.Steps.Add(animateXpChainStep);
        parentAnimationChain.Steps.Add(animationChainStep);
    }

    public override void OnScreenTransitionOut() => shouldAutoUpdate = false;

    public override void HandleAudioFocusStart()
    {
        base.HandleAudioFocusStart();
        state[nameof(State.hasAudioFocus)] = true;
    }

    public override void HandleAudioFocusEnd()
    {
        base.HandleAudioFocusEnd();
        state[nameof(State.hasAudioFocus)] = false;
    }

    protected override void OnUpdate()
    {
        if (!shouldAutoUpdate || uiCanvas.ShowingDialogs) return;
        ShowAdForTokens();
        if (Event.InAnActiveLeaderboard) dataProvider.UpdateBotSimulation();
        if (kestrineTime.Timestamp >= nextRefreshTime || HasFoundRivals) UpdateState();
    }

    IEnumerator AnimateSeasonPoints()
    {
        if (liveOpsEventsFrontEnd.IsLastPlayedEvent(Event)) yield return liveOpsEventsFrontEnd.AnimateSeasonPassXp(Event, Rect);
    }

    IEnumerator ShowBox()
    {
        yield return shopItemDialogs.Show(boxSystem.GetBundleShopItem(Event.Template));
        UpdateIfThere();
    }

    void StartTutorial(string triggerable)
    {
        if (triggerable != "") ftueTriggerDispatcher?.Dispatch(new(FtueTriggerEventType.OnTriggerableEntered, triggerable));
    }

    void UpdateIfThere()
    {
        if (!this || !Object.ActiveInHierarchy) return;
        UpdateState();
        // A dialog may have played other songs, so the current song starts again.
        if (songCarouselView) songCarouselView.PlayCurrentBeatmap();
    }
}
