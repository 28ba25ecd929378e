using System.Collections;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Workshop.Bots;

/// <summary>
/// Presses buttons as a player does: a finger comes down on the screen and lifts again. Covered and locked buttons don't react.
/// </summary>
public static class Finger
{
    const int Id = 1;

    static DiContainer App => AppContext.Instance.Container;

    /// <summary>
    /// Taps a button, after waiting until the game accepts a press there: buttons that have just appeared may ignore presses. Ends in the
    /// frame after the one that handled the tap.
    /// </summary>
    public static IEnumerator Tap(UIButton button) => Tap(MiddleOf(button));

    public static IEnumerator Tap(Vector2 at)
    {
        while (App.Resolve<EventDispatcher>() is { } ui && ui && !ui.AcceptsPress(at)) yield return null;
        Input.Inject(Id, TouchPhase.Began, at);
        yield return null;
        Input.Inject(Id, TouchPhase.Ended, at);
        yield return null;
    }

    public static Vector2 MiddleOf(UIButton button) => button.Rect.ScreenArea.Center;

    public static bool IsInReach(UIButton button) =>
        button.IsActiveAndEnabled && button.FullyInteractable
        && FindHit(MiddleOf(button)) is { } hit && hit.GetInParents<UIButton>() == button;

    /// <summary>Returns the object that a finger at this position would touch.</summary>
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
    /// Returns a button that leads on without a purchase: a screen's exit, the home tab, or the last button of a popup. A popup's last
    /// button declines, or chooses something if a choice is needed.
    /// </summary>
    public static UIButton? FindExit()
    {
        UIScreen[] open = [.. OpenScreens];
        var home = open.OfType<MainMenu>().Select(static menu => menu.FindTab(MainMenuModel.Tab.Main))
            .SelectMany(static tab => tab ? tab.Object.GetAllInChildren<UIButton>() : []);
        return open.Where(IsInTheWay).SelectMany(static screen => screen.GetAllInChildren<UIButton>())
            .Concat(home).Concat(open.SelectMany(static screen => screen.Exits)).LastOrDefault(IsInReach);
    }

    /// <summary>Taps a button, and runs the engine's frames until the tap is over. For callers that run these frames themselves.</summary>
    public static void TapNow(UIButton button)
    {
        for (var tap = Tap(button); tap.MoveNext();) Engine.Frame();
    }
}
