using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Events;

/// <summary>The events' tab, as long as there are any.</summary>
public sealed class EventsScreenController : IMenuTab
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly LiveOpsEventsFrontEnd frontEnd = null!;

    EventsScreen? screen;

    public MainMenuModel.Tab Tab => MainMenuModel.Tab.Events;
    public MainMenuState State => MainMenuState.Events;
    public bool IsAvailable => frontEnd.ShownEvents.Any();
    public bool Active { get; private set; }

    public IEnumerator ShowCoroutine()
    {
        Active = true;
        yield return screenManager.GetScreen<EventsScreen>(loaded => screen = loaded);
        eventBus.Fire(new SetMainMenuVisibilityEvent(true));
        eventBus.Fire(new SetProfileElementVisibility(false));
        eventBus.Fire(new SetMainMenuBackgroundEvent(MainMenuBackgroundMode.Default));
        while (screen && screen.State == ScreenState.TransitioningOut) yield return null;
        if (!screen || !Active) yield break;
        screen.Enter(() =>
        {
            if (!Active && screen.CanClose()) screen.Close();
        });
    }

    public void Shutdown()
    {
        // The profile stays away: home brings it back, and a play that begins here has no room for it.
        Active = false;
        if (screen && screen.CanClose()) screen.Close();
    }
}
