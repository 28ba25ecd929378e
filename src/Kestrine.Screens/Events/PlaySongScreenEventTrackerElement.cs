using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Events;

/// <summary>
/// Starts and ends events while the player is on the home screen: their tab and widget appear and disappear. Tracking waits for its turn
/// among the home screen's dialogs, since an ending event may show one.
/// </summary>
public sealed class PlaySongScreenEventTrackerElement : AbstractPlaySongScreenAddon
{
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly LiveOpsEventSchedules schedules = null!;
    [Inject] readonly LiveOpsEventConfig liveOpsEventConfig = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly HomePopups homePopups = null!;

    [Authored] PlaySongScreen playSongScreen = null!;
    [Authored] PlaySongScreenEventsWidgetAddon eventsWidgetAddon = null!;

    DateTime timeOfNextEventChange;
    bool refreshing;

    public bool Tracking { get; private set; }

    /// <returns>False when it has begun already, and nothing that the player has done since, such as reaching a milestone,
    /// lets an event begin.</returns>
    public bool BeginTracking(Action? onComplete = null)
    {
        if (Tracking && (refreshing || !liveOpsEventsFrontEnd.IsUpdateDue)) return false;
        Tracking = true;
        StartRoutine(PlayEventChangedFlow(onComplete));
        return true;
    }

    public void Reset() => Tracking = false;

    public override void TransitionIn() => Reset();
    protected override void OnDisabled() => Reset();

    protected override void OnUpdate()
    {
        // Events don't change below a dialog, which may show one of them.
        if (!Tracking || refreshing || playSongScreen.State != ScreenState.Active || gameCanvas.ShowingDialogs) return;
        if (userSeasons.HasActiveSeason && userSeasons.ShouldChangeSeasonNow())
        {
            // The season's end is shown as if the player had just come home, and new events begin after it.
            Reset();
            homePopups.ShowIfNotAlready();
        }
        else if (kestrineTime.Timestamp >= timeOfNextEventChange) StartRoutine(PlayEventChangedFlow(null));
    }

    IEnumerator PlayEventChangedFlow(Action? onComplete)
    {
        if (refreshing)
        {
            Logger.WarnCh("TotaliserEvent", "Trying to call PlayEventChangedFlow while a flow is already active");
            yield return null;
        }

        refreshing = true;
        try
        {
            yield return liveOpsEventsFrontEnd.UpdateEventStartsAndEnds(changed =>
            {
                if (changed) mainMenuController.RefreshRoostering();
            });
            timeOfNextEventChange = CalculateNextEventStartOrEnd();
            eventsWidgetAddon.Refresh();
        }
        finally
        {
            refreshing = false;
            onComplete?.Invoke();
        }
    }

    /// <summary>At least a second ahead: what the rules refuse now isn't asked for again in every frame.</summary>
    public DateTime CalculateNextEventStartOrEnd()
    {
        var now = kestrineTime.Timestamp;
        var next = userLiveOpsEvents.ActiveEvents.Select(static running => running.CanEndFromTime)
            .Concat(liveOpsEventConfig.LiveOpsEvents.Select(schedules.GetUtcStartTime).Where(start => start > now))
            .DefaultIfEmpty(DateTime.MaxValue).Min();
        var soonest = now.AddSeconds(1);
        return next > soonest ? next : soonest;
    }
}
