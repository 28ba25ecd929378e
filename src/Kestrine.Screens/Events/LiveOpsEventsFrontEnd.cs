using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Events;

/// <summary>Starts and ends events when their time has come, and plays for them. Nobody else does.</summary>
public sealed class LiveOpsEventsFrontEnd
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly LiveOpsEventSchedules schedules = null!;
    [Inject] readonly LiveOpsEventTypesMapping eventTypes = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;

    bool canEndEvents = true;

    [Inject]
    void Listen(Signal<ContextEnabledEvent> cameBack) => cameBack.Add(_ => canEndEvents = true);

    /// <summary>Those that the player can see, in their order on the tab.</summary>
    public IEnumerable<IBaseLiveOpsEvent> ShownEvents =>
        userLiveOpsEvents.ActiveEvents.Where(static running => running.ListElementAsset != null).OrderBy(static running => running.DisplaySortOrder);

    /// <summary>Whether events are to be started or ended now.</summary>
    public bool IsUpdateDue => canEndEvents && (FindEventsToEnd().Any() || FindEventsToStart().Any());

    /// <param name="result">Whether anything changed. Not called on the way into a play, when all stays as it is.</param>
    public IEnumerator UpdateEventStartsAndEnds(Action<bool>? result = null)
    {
        while (morvicClient.WaitingForRpcResult) yield return null;
        if (!canEndEvents) yield break;
        // An event that has ended makes room for its next run.
        BaseLiveOpsEventTemplate[] ended = [.. FindEventsToEnd().Select(static over => over.BaseTemplate!)];
        foreach (var template in ended) morvicClient.Execute(new LiveOpsEvent_End_MorvicAudit(template.Root) { eventToEnd = template });
        BaseLiveOpsEventTemplate[] started = [.. FindEventsToStart()];
        foreach (var template in started) morvicClient.Execute(new LiveOpsEvent_Start_MorvicAudit(template.Root) { eventToStart = template });
        result?.Invoke(ended.Length + started.Length > 0);
    }

    IEnumerable<IBaseLiveOpsEvent> FindEventsToEnd() => userLiveOpsEvents.ActiveEvents.Where(static running => running.CanEndEventNow());

    /// <summary>Too late is too late: with little time left, an event isn't started any more.</summary>
    IEnumerable<BaseLiveOpsEventTemplate> FindEventsToStart() => schedules.CalculateGamesAtTime(time.Timestamp)
        .Where(run => HasPanel(run.Game) && userLiveOpsEvents.Find(run.Game) == null
            && run.EndTime > time.Timestamp + eventTypes.GetFromTemplate(run.Game)!.GetMinTimeRequiredToStartEvent(run.Game))
        .Select(static run => run.Game);

    bool HasPanel(BaseLiveOpsEventTemplate template) => template switch
    {
        LiveOpsSongShuffleEventTemplate => gameConfig.LiveOpsEventSettings.shuffleEvt?.listElement,
        LiveOpsLeaderboardEventTemplate => gameConfig.LiveOpsLeaderboardEventSettings.listElement,
        _ => null,
    } != null;

    /// <param name="fromHomeScreen">That's where the player comes back to, and not to the events.</param>
    public void StartRhythmGameForEvent(IBaseLiveOpsEvent game, BeatmapTemplate beatmap, bool fromHomeScreen)
    {
        playSongScreenController.SetSong(beatmap, SongSelectSourceType.LiveEvent, playAudio: true);
        playSongScreenController.TryPlaySong(setup =>
        {
            (setup.AssociatedLiveOpsEvent, setup.PreferExitToPlaySongScreen) = (game.BaseTemplate, fromHomeScreen);
            // An event that ended now would take the play with it.
            if (featureFlags.SuspendEndingOfEventsWhileGoingIntoRhythmGame) canEndEvents = false;
        });
    }
}
