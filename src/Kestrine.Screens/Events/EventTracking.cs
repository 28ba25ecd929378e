using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Events;

/// <summary>At home, events begin and end without a word: their tab comes and goes.</summary>
public sealed class EventTracking(LiveOpsEventsFrontEnd frontEnd, MainMenuController menu) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.EventTracking;

    public IEnumerator? TryShow() => frontEnd.IsUpdateDue ? frontEnd.UpdateEventStartsAndEnds(_ => menu.RefreshRoostering()) : null;
}

/// <summary>Events in which there is something left to do.</summary>
public sealed class EventsBadge(LiveOpsEventsFrontEnd frontEnd) : IMenuTabBadge
{
    public MainMenuModel.Tab Tab => MainMenuModel.Tab.Events;
    public int Count => frontEnd.ShownEvents.Count(static running => running.GetEventTabRoosterType() != EventsTabRoosterType.None);
}
