using System.Collections;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Workshop.Bots;

/// <summary>
/// Presses buttons as a player does: a finger comes down on the screen and lifts again. What is covered or locked doesn't hear it.
/// </summary>
public static class Finger
{
    const int Id = 1;

    static DiContainer App => AppContext.Instance.Container;

    /// <summary>Taps a button once a player would have had time to see it. Ends in the frame after the one that handled the tap.</summary>
    public static IEnumerator Tap(UIButton button) => Tap(MiddleOf(button));

    public static IEnumerator Tap(Vector2 at)
    {
        while (App.Resolve<EventDispatcher>() is { } ui && ui && !ui.HearsClick(at)) yield return null;
        Input.Inject(Id, TouchPhase.Began, at);
        yield return null;
        Input.Inject(Id, TouchPhase.Ended, at);
        yield return null;
    }

    public static Vector2 MiddleOf(UIButton button) => button.Rect.ScreenArea.Center;

    public static bool IsInReach(UIButton button) =>
        button.IsActiveAndEnabled && button.FullyInteractable
        && FindHit(MiddleOf(button)) is { } hit && hit.GetInParents<UIButton>() == button;

    /// <summary>What a finger there would touch.</summary>
    public static SceneObject? FindHit(Vector2 at) =>
        App.Resolve<GameCanvas>()!.Rect.ContainsScreenPoint(at) && App.Resolve<EventDispatcher>() is { } ui ? ui.FindHit(at) : null;

    /// <summary>The screens that the player sees, the topmost last, including those that aren't registered in the container.</summary>
    public static IEnumerable<UIScreen> OpenScreens => App.Resolve<GameCanvas>() is { } canvas && canvas
        ? canvas.Screens.Where(static screen => screen && screen.State != ScreenState.Inactive) : [];

    /// <summary>
    /// Whether the screen is a dialog, or something like it, that blocks the player's way. The developers' tools don't count.
    /// </summary>
    public static bool IsInTheWay(UIScreen screen) => screen is UIDialog or BaseTutorialPopupUi or GDPRPrivacyScreen
        && screen.GetType().Assembly != typeof(Finger).Assembly;

    /// <summary>
    /// Returns a button that leads on without a purchase: a screen's exit, the home tab, or the last button of a popup. That one declines,
    /// or chooses something if a choice is needed.
    /// </summary>
    public static UIButton? FindExit()
    {
        UIScreen[] open = [.. OpenScreens];
        var home = open.OfType<MainMenu>().Select(static menu => menu.FindTab(MainMenuModel.Tab.Main))
            .SelectMany(static tab => tab ? tab.Object.GetAllInChildren<UIButton>() : []);
        return open.Where(IsInTheWay).SelectMany(static screen => screen.GetAllInChildren<UIButton>())
            .Concat(home).Concat(open.SelectMany(static screen => screen.Exits)).LastOrDefault(IsInReach);
    }

    /// <summary>Performs a whole tap at once, and runs the engine meanwhile. For callers that drive the engine themselves.</summary>
    public static void TapNow(UIButton button)
    {
        for (var tap = Tap(button); tap.MoveNext();) Engine.Frame();
    }
}
