using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Events;

/// <summary>
/// Starts and ends events while the player is on the home screen. Tracking waits for its turn among the home screen's dialogs, since an
/// event may show a dialog when it ends.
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

    /// <returns>False if tracking has already begun, and there is no further event to start or end now.</returns>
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
        // Events don't change while a dialog is open, since it may show one of them.
        if (!Tracking || refreshing || playSongScreen.State != ScreenState.Active || gameCanvas.ShowingDialogs) return;
        if (userSeasons.HasActiveSeason && userSeasons.ShouldChangeSeasonNow())
        {
            // Shows the season's end in the same way as when the player comes home. New events begin afterwards.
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

    /// <summary>
    /// Returns the next time at which an event begins or ends. It is at least a second ahead, so that a change that the rules refuse isn't
    /// tried again in every frame.
    /// </summary>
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
