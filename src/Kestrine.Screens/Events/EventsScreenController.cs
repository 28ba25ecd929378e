using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Events;

/// <summary>The events' tab. It exists while an event is running or announced.</summary>
public sealed class EventsScreenController(LiveOpsEventsFrontEnd frontEnd) : ScreenTab<EventsScreen>
{
    public override MainMenuModel.Tab Tab => MainMenuModel.Tab.Events;
    public override MainMenuState State => MainMenuState.Events;
    public override bool IsAvailable => frontEnd.ShownEvents.Any() || frontEnd.FindComingTotaliser() != null;
}
