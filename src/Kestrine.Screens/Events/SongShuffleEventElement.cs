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
/// A few songs to choose from, played for more season points. After a play its points fly to the season, and other songs are dealt;
/// once the plays are used up, it shows what they have brought.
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
    /// <summary>For the songs that were played, once no play is left. Null to keep their usual look.</summary>
    [Authored] SongShuffleEventSongElement? completedSongElementPrefab = null;
    /// <summary>Where the songs lie in a row, they close up as there are more of them.</summary>
    [Authored] HorizontalLayoutGroup? songHorizontalLayoutGroup = null;
    [Authored] LayoutElement? songLayoutElement = null;
    /// <summary>
    /// Spacings by the number of songs, from none on. The last is also used for more songs. If empty, songs overlap by half.
    /// </summary>
    [Authored] float[] songHorizontalLayoutSpacingsBasedOnSong = [];
    [Authored] TamberText? countsLeft = null, completedXpAmountLabel = null;
    /// <summary>A text around the "count" of the next play, and their "total".</summary>
    [Authored] string countsLeftLoc = "countOfTotal";
    /// <summary>Switches all songs between score and multiplier, as a tap on one song's label does.</summary>
    [Authored] UIButton? swapInfoButton = null;
    [Authored] UIButton[] seasonDialogBtns = [], videoAdsForExtraTry = [];
    [Authored] GroupChainStep animateInChainStep = null!;
    /// <summary>Filled with what there is to show this time.</summary>
    [Authored] ProxyChainStep animateInProxy = null!, animateXpInProxy = null!, animateCurrencyRewardProxy = null!,
        animateXpOutProxy = null!, animateSongShuffleProxy = null!;
    [Authored] MotionChainStep animateInFirstTimeStep = null!;
    [Authored] CoroutineChainStep animateCurrencyRewardStep = null!;
    /// <summary>Contains the step above, for templates that show more than the points' flight.</summary>
    [Authored] GroupChainStep? animateCurrencyRewardChain = null;
    /// <summary>The songs go, others come.</summary>
    [Authored] GroupChainStep animateSongShuffleChain = null!;
    [Authored] ActionChainStep animateSongShuffleRefreshStep = null!;
    /// <summary>The same after the last play, where that is to look different.</summary>
    [Authored] GroupChainStep? animateToCompleteChain = null;
    [Authored] ActionChainStep? animateToCompleteAction = null;
    /// <summary>The place in the whole animation for the change after the last play. Without one, it takes the shuffle's.</summary>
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

    /// <summary>After the last play there is no next one to count.</summary>
    void ShowCount() => UIUtils.TrySetLoc(countsLeft, TamberLang.GetTranslator(countsLeftLoc)
        .Bind("count", Math.Min(Event.NumAttemptsDone + 1, Event.NumAttemptsGiven)).Bind("total", Event.NumAttemptsGiven));

    /// <summary>Shows the songs anew, with the middle one in front again, even if the song that was played last is among them.</summary>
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

    /// <summary>Chance may deal the song just played again. It lies at the side then, or Play would bring it twice in a row.</summary>
    IEnumerable<BeatmapTemplate> SongsOnOffer =>
        Event.SongChoices.OrderBy(beatmap => beatmap?.Song != Event.CompletedBeatmaps.LastOrDefault()?.Song);

    /// <summary>
    /// Plays that were given up are all there is to show when none was finished. A song that has left the game since isn't shown.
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

        // A fan begins in its middle, and only the song in front has a button that a lesson could point at.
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
        // Played songs are only shown as inactive in their own prefab. The usual cards would all be darkened.
        foreach (var element in songElements.Values)
            if (EventComplete) element.SetupForAnimation(active: !completedSongElementPrefab, xpGained: 0);
            else element.RefreshActiveStates();
    }

    // Coming in

    public override void SetupForAnimateIn(
        ParallelChainStep parentAnimationChain, MotionChainStep animateXpElementIn, MotionChainStep animateXpElementOut)
    {
        parentAnimationChain.Steps.Add(animateInChainStep);
        var played = RewardSong;
        var gained = liveOpsEventsFrontEnd.IsLastPlayedEvent(Event) ? CountUnseenPoints() : 0;
        var completeNotSeen = LiveOpsEventUtils.GetEventCompleteNotSeenRoosterQueryFor(Event);
        // First the songs from which the player chose, then others. The end is shown also where the songs stay the same.
        var needsShuffle = !songElements.Keys.SequenceEqual(SongsToShow)
            || EventComplete && (IsOn(SongShuffleEventElementState.State.CanPlay) || userRoostersClient.Contains(completeNotSeen));
        var othersStay = !EventComplete && !needsShuffle;
        if (gained > 0 || needsShuffle)
            foreach (var element in songElements.Values)
                element.SetupForAnimation(active: element == played || othersStay, xpGained: element == played ? gained : 0);
        if (played && songCarouselView) songCarouselView.ChooseBeatmap(played.BeatmapTemplate!);

        animateInProxy.ProxyStep = seenByUser ? null : animateInFirstTimeStep;
        seenByUser = true;
        // Each visit is reported as another offer of the ad.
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

    // Another turn, for an ad: for those who have had all of theirs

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

    // Pressing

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
        // Otherwise songs that were played would get their buttons back.
        if (EventComplete) return;
        foreach (var element in songElements.Values)
            if (songInfoState == SongInfoStateType.ShowingScore) element.ShowScore();
            else element.ShowXpMultiplier();
    }

    /// <summary>Leads home, where the season's rewards are shown.</summary>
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
