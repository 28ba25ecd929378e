using System.Collections;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Events;

/// <summary>At home, events have their turn among what else waits there.</summary>
public sealed class EventTracking(UIContainer uiContainer) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.EventTracking;

    public IEnumerator? TryShow()
    {
        var tracker = uiContainer.GetScreen<PlaySongScreen>() is { } home && home
            ? home.Object.GetInChildren<PlaySongScreenEventTrackerElement>() : null;
        var done = false;
        return tracker && tracker.BeginTracking(() => done = true) ? Wait() : null;

        IEnumerator Wait()
        {
            while (!done && tracker && tracker.Tracking) yield return null;
        }
    }
}

/// <summary>Events in which there is something left to do.</summary>
public sealed class EventsBadge(LiveOpsEventsFrontEnd frontEnd) : Menu.IMenuTabBadge
{
    public Menu.MainMenuModel.Tab Tab => Menu.MainMenuModel.Tab.Events;
    public int Count => frontEnd.ShownEvents.Count(static running => running.GetEventTabRoosterType() != EventsTabRoosterType.None);
    /// <summary>The wheel can be turned.</summary>
    public bool CanBeClaimed =>
        frontEnd.ShownEvents.OfType<LiveOpsLeaderboardEvent>().Any(
            static showdown => showdown.GachaClaimTicketsLeft >= showdown.TicketsRequiredPerPull);
}
