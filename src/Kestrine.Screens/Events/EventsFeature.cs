using Kestrine.Screens.Events;
using Kestrine.Screens.Menu;

[assembly: Feature<EventsFeature>]

namespace Kestrine.Screens.Events;

/// <summary>
/// Events that last a day or a week. Each kind of event has its own panel on the events' tab. A kind without a panel isn't started.
/// </summary>
public sealed class EventsFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<LiveOpsEventsFrontEnd>();
        container.BindCollection<IMenuTab>().From<EventsScreenController>();
        container.BindCollection<IMenuTabBadge>().From<EventsBadge>();
        container.Bind<EventTracking>().AndCollection<IHomePopup>();
        container.BindCollection<IHomePopup>().From<SeasonChange>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.Add<EventsScreen>(new() { id = "screens/events/events_screen", name = "screens/events/events_screen" }, ScreenLayer.Top, 0);
}
