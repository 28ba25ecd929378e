using System.Collections;

namespace Kestrine.Workshop.Bots;

/// <summary>
/// Presses buttons as a player does: a finger comes down on the screen and lifts again. What is covered or locked doesn't hear it.
/// </summary>
public static class Finger
{
    const int Id = 1;

    /// <summary>
    /// The first in reach leads out of whatever is open. A present's song is chosen before it is taken; tabs are left by another one.
    /// </summary>
    static readonly string[] exits =
    [
        "Cross", "Close", "Back", "Later", "Ok", "Done", "Skip", "Continue", "Accept", "Claim", "Collect", "Go", "ButtonB", "ButtonA",
        "Bubble", "Take", "Song", "Home",
    ];

    static DiContainer App => AppContext.Instance.Container;

    /// <summary>Ends in the frame after the one that heard the tap.</summary>
    public static IEnumerator Tap(UIButton button) => Tap(MiddleOf(button));

    public static IEnumerator Tap(Vector2 at)
    {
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

    /// <summary>The button that leads on from what lies on top, with nothing bought.</summary>
    public static UIButton? FindExit()
    {
        var buttons = App.Resolve<GameCanvas>()!.Object.GetAllInChildren<UIButton>().Where(IsInReach)
            .ToLookup(static button => button.Name);
        return exits.SelectMany(name => buttons[name]).FirstOrDefault();
    }
}
