using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Season;

namespace Kestrine.Screens.Events;

public sealed class SongShuffleEventElementState : TypedFlowMultiToggle<SongShuffleEventElementState.State>
{
    public enum State
    {
        CanPlay = 0, PlayedAll = 1, SongCompleteRewardSequence = 2, CanToggleSongInfo = 3, PlayedAll_HasSeasonRewards = 4,
        VideoAdAvailable = 5,
    }
}

/// <summary>
/// The panel of an event that offers a few songs, which give more season points. After a play, its points fly to the season's bar, and
/// other songs are chosen at random. Once all plays are used up, the panel shows what they have brought.
/// </summary>
public sealed class SongShuffleEventElement : EventElement
{
    public enum SongInfoStateType { ShowingScore = 0, ShowingXpMultiplier = 1 }

    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly UserRoostersClient userRoostersClient = null!;
    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly SeasonsFrontEnd seasonsFrontEnd = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;
    [Inject] readonly HomePopups homePopups = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject(Optional = true)] readonly VideoAdShowHelper? videoAdShowHelper = null;

    [Authored] SongShuffleEventElementState? states = null;
    [Authored] SongShuffleEventSongElement? songElementPrefab = null;
    /// <summary>The prefab for the songs that are shown when no plays are left. Null to keep the usual look.</summary>
    [Authored] SongShuffleEventSongElement? completedSongElementPrefab = null;
    /// <summary>The row of songs. The more songs there are, the smaller is its spacing.</summary>
    [Authored] HorizontalLayoutGroup? songHorizontalLayoutGroup = null;
    [Authored] LayoutElement? songLayoutElement = null;
    /// <summary>
    /// The spacing for each number of songs, beginning with 0 songs. The last one is also used for more songs. If empty, songs overlap by
    /// half.
    /// </summary>
    [Authored] float[] songHorizontalLayoutSpacingsBasedOnSong = [];
    [Authored] TamberText? countsLeft = null, completedXpAmountLabel = null;
    /// <summary>The translation id of a text with the "count" of the next play, and the "total" number of plays.</summary>
    [Authored] string countsLeftLoc = "countOfTotal";
    /// <summary>Switches the labels of all songs between score and multiplier. A tap on any of these labels does the same.</summary>
    [Authored] UIButton? swapInfoButton = null;
    [Authored] UIButton[] seasonDialogBtns = [], videoAdsForExtraTry = [];
    [Authored] GroupChainStep animateInChainStep = null!;
    /// <summary>Placeholders in the panel's entrance, for animations that aren't needed on every visit.</summary>
    [Authored] ProxyChainStep animateInProxy = null!, animateXpInProxy = null!, animateCurrencyRewardProxy = null!,
        animateXpOutProxy = null!, animateSongShuffleProxy = null!;
    [Authored] MotionChainStep animateInFirstTimeStep = null!;
    [Authored] CoroutineChainStep animateCurrencyRewardStep = null!;
    /// <summary>Contains <see cref="animateCurrencyRewardStep"/> and further animations. If null, only that step is played.</summary>
    [Authored] GroupChainStep? animateCurrencyRewardChain = null;
    /// <summary>Replaces the songs by other ones.</summary>
    [Authored] GroupChainStep animateSongShuffleChain = null!;
    [Authored] ActionChainStep animateSongShuffleRefreshStep = null!;
    /// <summary>Replaces <see cref="animateSongShuffleChain"/> after the last play. Null to use the same animation.</summary>
    [Authored] GroupChainStep? animateToCompleteChain = null;
    [Authored] ActionChainStep? animateToCompleteAction = null;
    /// <summary>
    /// The placeholder for <see cref="animateToCompleteChain"/>. If null, that animation is played instead of the shuffle.
    /// </summary>
    [Authored] ProxyChainStep? animateToCompleteProxy = null;

    readonly Dictionary<BeatmapTemplate, SongShuffleEventSongElement> songElements = [];
    SongInfoStateType songInfoState = SongInfoStateType.ShowingXpMultiplier;
    bool seenByUser, isWatchingAd, isAdOffered;

    LiveOpsSongShuffleEvent Event => (LiveOpsSongShuffleEvent)BaseEvent;
    bool EventComplete => !Event.CanPlayMore();
    SongShuffleEventSongElement? RewardSong =>
        liveOpsEventsFrontEnd.LastStartedBeatmapForEvent is { } played ? songElements.GetValueOrDefault(played) : null;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (songElementPrefab) songElementPrefab.Object.Active = false;
        if (completedSongElementPrefab) completedSongElementPrefab.Object.Active = false;
        seasonDialogBtns.TryAddListener(() => coroutineRunner.StartCoroutine(OpenSeasonDialog()));
        swapInfoButton.TryAddListener(SwapInfo);
        videoAdsForExtraTry.TryAddListener(WatchAd);
        animateCurrencyRewardStep.ActionCall = AnimateSeasonPoints;
        animateSongShuffleRefreshStep.Action = DealAnew;
        if (animateToCompleteAction) animateToCompleteAction.Action = DealAnew;
        animateInChainStep.OnFinish.Add(OnAnimatedIn);
    }

    public override void Setup(UIScreen eventScreen)
    {
        seenByUser = false;
        base.Setup(eventScreen);
        Refresh();
    }

    public void Refresh()
    {
        ShowCount();
        UIUtils.TrySetLoc(completedXpAmountLabel, Event.PointsEarned);
        Set(SongShuffleEventElementState.State.CanPlay, !EventComplete);
        Set(SongShuffleEventElementState.State.PlayedAll, EventComplete);
        Set(SongShuffleEventElementState.State.SongCompleteRewardSequence, false);
        SetupSongs();
    }

    /// <summary>Shows the number of the next play. After the last play, its number stays.</summary>
    void ShowCount() => UIUtils.TrySetLoc(countsLeft, TamberLang.GetTranslator(countsLeftLoc)
        .Bind("count", Math.Min(Event.NumAttemptsDone + 1, Event.NumAttemptsGiven)).Bind("total", Event.NumAttemptsGiven));

    /// <summary>
    /// Replaces the songs that are shown. The middle one is in front again, even if the song that was played last is still among them.
    /// </summary>
    void DealAnew()
    {
        if (songCarouselView) songCarouselView.Clear();
        Refresh();
    }

    void Set(SongShuffleEventElementState.State state, bool on)
    {
        if (states) states[state] = on;
    }

    bool IsOn(SongShuffleEventElementState.State state) => states && states[state];

    /// <summary>
    /// The songs to choose from. If the song that was played last is among them again, it is placed at the side, so that the play button
    /// doesn't start it twice in a row.
    /// </summary>
    IEnumerable<BeatmapTemplate> SongsOnOffer =>
        Event.SongChoices.OrderBy(beatmap => beatmap?.Song != Event.CompletedBeatmaps.LastOrDefault()?.Song);

    /// <summary>
    /// The songs on offer or, after the last play, those that were played. If none was finished, these are the songs that the player gave
    /// up. Songs that are no longer in the game are left out.
    /// </summary>
    IEnumerable<BeatmapTemplate> SongsToShow =>
        (!EventComplete ? SongsOnOffer
            : Event.CompletedBeatmaps.Count > 0 ? Event.CompletedBeatmaps
            : Event.IncompletedBeatmaps)
        .Where(static beatmap => beatmap != null).Distinct();

    void SetupSongs()
    {
        foreach (var element in songElements.Values) element.Object.Destroy();
        songElements.Clear();

        var prefab = EventComplete && completedSongElementPrefab ? completedSongElementPrefab : songElementPrefab;
        foreach (var beatmap in SongsToShow)
        {
            if (!prefab || vantorFactory.InstantiateFromPrefab(prefab, prefab.Object.Parent) is not { } element || !element) continue;
            element.Setup(Event, beatmap, OnSongPressed);
            element.Object.Active = true;
            if (songInfoState == SongInfoStateType.ShowingScore) element.ShowScore();
            songElements[beatmap] = element;
        }

        ShowPlayable();
        SetCarouselSongs([.. SongsToShow]);
        SpaceSongs();

        // A tutorial points at the button of the song in front, since the other songs have no button.
        var first = songCarouselView ? songCarouselView.CurrentBeatmap : songElements.Keys.FirstOrDefault();
        if (first != null && songElements.TryGetValue(first, out var inFront)) inFront.SetFtueUiElementId("events-shuffle-item1");
    }

    void SpaceSongs()
    {
        if (!songHorizontalLayoutGroup || !songLayoutElement) return;
        var spacings = songHorizontalLayoutSpacingsBasedOnSong;
        songHorizontalLayoutGroup.Spacing = songElements.Count > 0 && spacings.Length > 0
            ? spacings[Math.Min(songElements.Count, spacings.Length - 1)] : -0.5f * songLayoutElement.Preferred.X;
    }

    void ShowPlayable()
    {
        // After the last play, the usual cards would all be darkened, so they are shown as active.
        foreach (var element in songElements.Values)
            if (EventComplete) element.SetupForAnimation(active: !completedSongElementPrefab, xpGained: 0);
            else element.RefreshActiveStates();
    }

    // Entrance

    public override void SetupForAnimateIn(
        ParallelChainStep parentAnimationChain, MotionChainStep animateXpElementIn, MotionChainStep animateXpElementOut)
    {
        parentAnimationChain.Steps.Add(animateInChainStep);
        var played = RewardSong;
        var gained = liveOpsEventsFrontEnd.IsLastPlayedEvent(Event) ? CountUnseenPoints() : 0;
        var completeNotSeen = LiveOpsEventUtils.GetEventCompleteNotSeenRoosterQueryFor(Event);
        // First shows the songs from which the player chose, and then replaces them. After the last play, the change is shown even if the
        // songs stay the same.
        var needsShuffle = !songElements.Keys.SequenceEqual(SongsToShow)
            || EventComplete && (IsOn(SongShuffleEventElementState.State.CanPlay) || userRoostersClient.Contains(completeNotSeen));
        var othersStay = !EventComplete && !needsShuffle;
        if (gained > 0 || needsShuffle)
            foreach (var element in songElements.Values)
                element.SetupForAnimation(active: element == played || othersStay, xpGained: element == played ? gained : 0);
        if (played && songCarouselView) songCarouselView.ChooseBeatmap(played.BeatmapTemplate!);

        animateInProxy.ProxyStep = seenByUser ? null : animateInFirstTimeStep;
        seenByUser = true;
        // The offer of an ad is reported once for each visit of the tab.
        isAdOffered = false;
        animateXpInProxy.ProxyStep = gained > 0 ? animateXpElementIn : null;
        animateCurrencyRewardProxy.ProxyStep = gained <= 0 ? null
            : animateCurrencyRewardChain ? animateCurrencyRewardChain
            : animateCurrencyRewardStep;
        animateXpOutProxy.ProxyStep = gained > 0 ? animateXpElementOut : null;
        SetupChange(needsShuffle);
        if (EventComplete) userRoostersClient.SetSeen(completeNotSeen);
        Set(SongShuffleEventElementState.State.SongCompleteRewardSequence, gained > 0);
        Set(SongShuffleEventElementState.State.CanToggleSongInfo, false);
        Set(SongShuffleEventElementState.State.PlayedAll_HasSeasonRewards, EventComplete && userSeasons.FindFirstUnclaimedLevel() != null);
    }

    void SetupChange(bool songsChange)
    {
        animateSongShuffleProxy.ProxyStep = null;
        if (animateToCompleteProxy) animateToCompleteProxy.ProxyStep = null;
        if (!songsChange) return;
        var proxy = EventComplete && animateToCompleteProxy ? animateToCompleteProxy : animateSongShuffleProxy;
        proxy.ProxyStep = EventComplete && animateToCompleteChain ? animateToCompleteChain : animateSongShuffleChain;
    }

    int CountUnseenPoints() => userTransactions.GetUnseenSteps<CurrencyTransactionStep>(RewardSource.SongEnd)
        .Where(step => step.Currency == userSeasons.SeasonPointsCurrency).Sum(static step => step.AmountGained);

    IEnumerator AnimateSeasonPoints() =>
        liveOpsEventsFrontEnd.AnimateSeasonPassXp(Event, RewardSong is { } song && song ? song.XpSourceRect : null);

    void OnAnimatedIn()
    {
        if (!this) return;
        ShowCount();
        Set(SongShuffleEventElementState.State.SongCompleteRewardSequence, false);
        Set(SongShuffleEventElementState.State.CanToggleSongInfo, !EventComplete);
        ShowPlayable();
    }

    // The offer of an extra try in return for watching an ad, after all tries have been used up

    bool CanWatchAd => !isWatchingAd && EventComplete && Event.NumAttemptsDone > 0 && videoAdShowHelper?.CanGiveExtraTry(Event) == true;

    protected override void OnUpdate()
    {
        var canWatch = CanWatchAd;
        if (IsOn(SongShuffleEventElementState.State.VideoAdAvailable) != canWatch)
            Set(SongShuffleEventElementState.State.VideoAdAvailable, canWatch);
        if (!seenByUser || isAdOffered == canWatch) return;
        isAdOffered = canWatch;
        if (canWatch)
            videoAdShowHelper!.TrackOffer(VideoAdInProgressType.SongChoiceEvent,
                userVideoAds.ActiveVideoAdsProfile!.songChoiceEventSettings!.videoAdType, Event.Template.idLabel);
    }

    void WatchAd()
    {
        if (!CanWatchAd) return;
        isWatchingAd = true;
        videoAdShowHelper!.ShowVideoAdForSongChoiceEvent(Event.Template, () =>
        {
            isWatchingAd = false;
            if (!this) return;
            DealAnew();
            Set(SongShuffleEventElementState.State.CanToggleSongInfo, !EventComplete);
            Set(SongShuffleEventElementState.State.PlayedAll_HasSeasonRewards, false);
        }, () => isWatchingAd = false, VideoAdInProgressType.SongChoiceEvent);
    }

    // Taps

    void OnSongPressed(SongShuffleEventSongElement element, SongShuffleEventSongElementSelectionType selection)
    {
        if (element.BeatmapTemplate is not { } beatmap) return;
        if (selection == SongShuffleEventSongElementSelectionType.Preview) PreviewSong(beatmap);
        else if (selection == SongShuffleEventSongElementSelectionType.ToggleSongInfo) SwapInfo();
        else if (Event.CanPlayMore()) liveOpsEventsFrontEnd.StartRhythmGameForEvent(Event, beatmap, fromHomeScreen: false);
    }

    void SwapInfo()
    {
        songInfoState = songInfoState == SongInfoStateType.ShowingScore
            ? SongInfoStateType.ShowingXpMultiplier : SongInfoStateType.ShowingScore;
        // After the last play, showing the labels would also bring back the songs' play buttons.
        if (EventComplete) return;
        foreach (var element in songElements.Values)
            if (songInfoState == SongInfoStateType.ShowingScore) element.ShowScore();
            else element.ShowXpMultiplier();
    }

    /// <summary>Opens the home screen, and then the season's dialog.</summary>
    IEnumerator OpenSeasonDialog()
    {
        using (eventBus.LockInteraction("SongChoice_OpenSeasonDialog"))
            yield return mainMenuController.StartFlow(MainMenuModel.Tab.Main, triggersNothing: true);
        // Other popups that wait at home come first.
        do yield return new WaitSeconds(0.2f);
        while (homePopups.IsShowing);
        if (seasonsFrontEnd.TryStartSeasonChangeSequenceIfRequired() || !userSeasons.HasActiveSeason
            || !mainMenuController.SongFlowActive) yield break;
        screenManager.RequestDialog<SeasonDialog>();
    }
}
