using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Events;

/// <summary>Marks the events' tab while another tab is open. The marker for special events replaces the one for daily events.</summary>
public sealed class EventsTabMarker : UIElement
{
    [Inject] readonly LiveOpsEventsFrontEnd frontEnd = null!;
    [Inject] readonly MainMenuModel mainMenuModel = null!;

    [Authored] MainMenu menu = null!;
    [Authored] SceneObject? events_dailyRooster = null;
    [Authored] SceneObject? events_specialRooster = null;
    [Authored] FlowMotion? events_specialRooster_animate_in = null;

    bool specialEventRoosterShown;

    [Inject]
    void Listen() => menu.Refreshed += Refresh;

    void Refresh()
    {
        var isOpen = mainMenuModel.ActiveTab == MainMenuModel.Tab.Events;
        var type = frontEnd.ShownEvents.Select(static running => running.GetEventTabRoosterType()).DefaultIfEmpty().Max();
        if (events_dailyRooster) events_dailyRooster.Active = type == EventsTabRoosterType.Daily && !isOpen;
        if (events_specialRooster) events_specialRooster.Active = type == EventsTabRoosterType.Special && !isOpen;
        // The marker isn't animated for a player who has just left the events' tab.
        if (type == EventsTabRoosterType.Special && !isOpen && !specialEventRoosterShown && events_specialRooster_animate_in)
            events_specialRooster_animate_in.PlayFromStart();
        specialEventRoosterShown = type == EventsTabRoosterType.Special;
    }
}
