using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Events;

/// <summary>Lets events begin and end on the home screen, in turn with everything else that waits to be shown there.</summary>
public sealed class EventTracking(UIContainer uiContainer) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.EventTracking;

    public IEnumerator? TryShow()
    {
        var tracker = uiContainer.GetScreen<PlaySongScreen>() is { } home && home
            ? home.Object.GetInChildren<PlaySongScreenEventTrackerElement>() : null;
        var done = false;
        return tracker && tracker.IsActiveAndEnabled && tracker.BeginTracking(() => done = true) ? Wait() : null;

        IEnumerator Wait()
        {
            while (!done && tracker && tracker.Tracking) yield return null;
        }
    }
}

/// <summary>Shows on the events' tab how many times the player can spin the prize wheel.</summary>
public sealed class EventsBadge(LiveOpsEventsFrontEnd frontEnd) : IMenuTabBadge
{
    public MainMenuModel.Tab Tab => MainMenuModel.Tab.Events;
    public int Count => frontEnd.ShownEvents.OfType<LiveOpsLeaderboardEvent>().LastOrDefault()?.PullsLeft ?? 0;
    public bool CanBeClaimed => true;
}
