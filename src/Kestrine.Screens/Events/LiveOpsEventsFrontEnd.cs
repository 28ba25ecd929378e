using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Screens.HardGates;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Totaliser;

namespace Kestrine.Screens.Events;

/// <summary>Starts and ends events when they are due, and starts the plays for them. Only this class may do so.</summary>
public sealed partial class LiveOpsEventsFrontEnd
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly LiveOpsEventConfig liveOpsEventConfig = null!;
    [Inject] readonly LiveOpsEventSchedules schedules = null!;
    [Inject] readonly LiveOpsEventTypesMapping eventTypes = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly Kestrine.Rules.Boxes.HardGates hardGates = null!;
    [Inject] readonly PlaySongScreenModel playSongScreenModel = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;

    readonly HashSet<BaseLiveOpsEventTemplate> refused = [];
    bool canEndEvents = true, isRunningEventStartAndEndCoroutine;

    /// <summary>The event that the last play was for.</summary>
    public IBaseLiveOpsEvent? LastStartedRhythmGameForEvent { get; private set; }
    /// <summary>The event to which the events' tab scrolls when the tab opens the next time.</summary>
    public IBaseLiveOpsEvent? EventToShow { get; set; }
    public BeatmapTemplate? LastStartedBeatmapForEvent { get; private set; }

    [Inject]
    void Listen(Signal<GotoRhythmGame_Event> leaves, Signal<ContextEnabledEvent> cameBack)
    {
        leaves.Add(_ => SuspendEndingOfEventsWhileGoingIntoRhythmGame());
        cameBack.Add(_ => ResetEndingOfEventsWhileGoingIntoRhythmGame());
    }

    /// <summary>The running events that the player can see, in their order on the tab.</summary>
    public IEnumerable<IBaseLiveOpsEvent> ShownEvents =>
        userLiveOpsEvents.ActiveEvents.Where(
            static running => running.ListElementAsset != null).OrderByDescending(static running => running.DisplaySortOrder);

    /// <summary>Returns a totaliser event that begins for the player in the next days, if there is one.</summary>
    public LiveOpsTotaliserEventTemplate? FindComingTotaliser()
    {
        var now = time.Timestamp;
        var ahead = gameConfig.LiveOpsTotaliserEventSettings.comingSoonDuration;
        return liveOpsEventConfig.LiveOpsEvents.OfType<LiveOpsTotaliserEventTemplate>()
            .LastOrDefault(template => schedules.GetUtcStartTime(template) is var start && start > now && start < now + ahead
            && HasPanel(template) && schedules.CalculateGamesAtTime(start).Exists(run => run.Game == template));
    }

    // Beginning and ending

    /// <summary>Keeps events from ending on the way into a play, since the play would be lost with its event.</summary>
    public void SuspendEndingOfEventsWhileGoingIntoRhythmGame()
    {
        if (featureFlags.SuspendEndingOfEventsWhileGoingIntoRhythmGame) canEndEvents = false;
    }

    public void ResetEndingOfEventsWhileGoingIntoRhythmGame() => canEndEvents = true;

    /// <summary>True from the start of a play until the player is back. Meanwhile, events stay as they were when the play began.</summary>
    public bool IsGoingIntoRhythmGame => !canEndEvents;

    /// <param name="result">Called with whether any event has changed. Not called on the way into a play, when no event may change.</param>
    public IEnumerator UpdateEventStartsAndEnds(Action<bool>? result = null) => UpdateEventStartsAndEnds(static _ => true, result);

    public IEnumerator UpdateEventStartsAndEnds(Func<BaseLiveOpsEventTemplate, bool> testIsValidEventType, Action<bool>? result = null)
    {
        while (canEndEvents && (isRunningEventStartAndEndCoroutine || morvicClient.WaitingForRpcResult)) yield return null;
        if (!canEndEvents) yield break;
        isRunningEventStartAndEndCoroutine = true;
        var changed = false;
        // The update runs to its end even if the calling screen has gone, since other screens may wait for it.
        var update = coroutineRunner.StartCoroutine(Update(testIsValidEventType, () => changed = true));
        if (update == null) isRunningEventStartAndEndCoroutine = false;
        yield return update;
        result?.Invoke(changed);
    }

    IEnumerator Update(Func<BaseLiveOpsEventTemplate, bool> isIncluded, Action onChange)
    {
        try
        {
            // Events are ended first, so that their next run can begin.
            foreach (var over in FindEventsToEnd().Where(running => isIncluded(running.BaseTemplate!)).ToList())
            {
                onChange();
                if (over is LiveOpsTotaliserEvent totaliser && totaliser.GetClaimableRewards().Count > 0)
                    yield return ShowEventEndedScreenAndClaimRewards(totaliser);
                while (morvicClient.WaitingForRpcResult) yield return null;

                var template = over.BaseTemplate!;
                if (!morvicClient.ExecuteAndCaptureEvent<EventEndedEvent>(
                    new LiveOpsEvent_End_MorvicAudit(template.Root) { eventToEnd = template }).HasValue) refused.Add(template);
            }

            foreach (var template in FindEventsToStart().Where(isIncluded).ToList())
            {
                onChange();
                if (!morvicClient.ExecuteAndCaptureEvent<EventStartedEvent>(
                    new LiveOpsEvent_Start_MorvicAudit(template.Root) { eventToStart = template }).HasValue) refused.Add(template);
            }
        }
        finally { isRunningEventStartAndEndCoroutine = false; }
    }

    /// <summary>
    /// Whether an event is due to begin or end now. Events for which the rules have refused this are ignored here. They are tried again
    /// when a screen updates the events for another reason.
    /// </summary>
    public bool IsUpdateDue =>
        canEndEvents
            && FindEventsToEnd().Select(static over => over.BaseTemplate!).Concat(FindEventsToStart())
                .Any(template => !refused.Contains(template));

    IEnumerable<IBaseLiveOpsEvent> FindEventsToEnd() => userLiveOpsEvents.ActiveEvents.Where(static running => running.CanEndEventNow());

    /// <summary>Returns the events to start now. An event with too little time left isn't started any more.</summary>
    IEnumerable<BaseLiveOpsEventTemplate> FindEventsToStart() => schedules.CalculateGamesAtTime(time.Timestamp)
        .Where(run => HasPanel(run.Game) && userLiveOpsEvents.Find(run.Game) == null
            && run.EndTime > time.Timestamp + eventTypes.GetFromTemplate(run.Game)!.GetMinTimeRequiredToStartEvent(run.Game))
        .Select(static run => run.Game);

    /// <summary>Whether there is a panel for this kind of event. Without one, nobody could see the event, so it isn't started.</summary>
    bool HasPanel(BaseLiveOpsEventTemplate template) => template switch
    {
        LiveOpsSongShuffleEventTemplate => gameConfig.LiveOpsEventSettings.shuffleEvt?.listElement,
        LiveOpsLeaderboardEventTemplate => gameConfig.LiveOpsLeaderboardEventSettings.listElement,
        LiveOpsTotaliserEventTemplate => gameConfig.LiveOpsTotaliserEventSettings.ListElement,
        _ => null,
    } != null;

    /// <summary>Shows that an event has ended, and lets the player claim its rewards. Ends when the dialog has closed.</summary>
    public IEnumerator ShowEventEndedScreenAndClaimRewards(LiveOpsTotaliserEvent over)
    {
        // The caller may have locked the input, which the dialog needs.
        interactionLocker.ForceUnlock();
        try { yield return screenManager.ShowDialog<TotaliserEvent_EndedDialog>(dialog => dialog.Setup(over, null)); }
        finally { interactionLocker.ResumeLock(); }
    }

    // Plays

    /// <param name="fromHomeScreen">Whether the player returns to the home screen afterwards, and not to the events' tab.</param>
    public void StartRhythmGameForEvent(IBaseLiveOpsEvent game, BeatmapTemplate beatmap, bool fromHomeScreen)
    {
        if (game.CanReceiveCheckpointRewards(beatmap) && hardGates.IsUserHardGated())
        {
            screenManager.RequestDialog<CampaignBoxesFullHardGateDialog>(dialog => dialog.Setup(() =>
            {
                // The event may be over by now, or its songs may have changed.
                if (userLiveOpsEvents.ActiveEvents.Contains(game)
                    && (game is not LiveOpsTotaliserEvent totaliser || totaliser.IsBeatmapActive(beatmap)))
                    StartRhythmGameForEvent(game, beatmap, fromHomeScreen: false);
            },
            // After buying a hard gate pass, the player can start any song, so this one doesn't start by itself.
            onBought: static () => { }));
            return;
        }

        LastStartedRhythmGameForEvent = game;
        LastStartedBeatmapForEvent = beatmap;

        // If the player doesn't own the event's song, the home screen keeps its own song.
        if (playSongScreenModel.CurrentBeatmapTemplate == beatmap || !userBeatmaps.IsOwned(beatmap))
            playSongScreenModel.CollectedBeatmapTemplate = null;
        else playSongScreenController.SetSong(beatmap, SongSelectSourceType.LiveEvent, playAudio: true);

        playSongScreenController.ToRhythmGame(beatmap, setup =>
        {
            setup.AssociatedLiveOpsEvent = game.BaseTemplate;
            setup.PreferExitToPlaySongScreen = fromHomeScreen;
            setup.SongSelectSource = SongSelectSourceType.LiveEvent;
        });
    }

    /// <summary>
    /// Whether the last play was for this event, or for its previous run: a daily event may end and start again during a play.
    /// </summary>
    public bool IsLastPlayedEvent(IBaseLiveOpsEvent game) => game.BaseTemplate == LastStartedRhythmGameForEvent?.BaseTemplate;

    public void ClearLastStartedRhythmGame()
    {
        LastStartedRhythmGameForEvent = null;
        LastStartedBeatmapForEvent = null;
    }
}
