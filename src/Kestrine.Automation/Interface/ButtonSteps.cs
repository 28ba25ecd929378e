using System.Collections;

namespace Kestrine.Automation.Interface;

/// <summary>Presses a button that a finger could reach. With "once active", the step waits until the button can be pressed.</summary>
public sealed class GamePressButtonStep : TrialwickStep<Press_button_stepContext>
{
    TrialwickObjectPath objectPath = null!;
    bool repeatUntilActive, ignoreRaycast, isPressed;
    /// <summary>Why the latest attempt failed.</summary>
    string obstacle = "";

    protected override void Setup(Press_button_stepContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        repeatUntilActive = context.once_active() != null;
        ignoreRaycast = context.ignore_raycast() != null;
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        isPressed = false;
        while (!TryPressButton())
        {
            if (!repeatUntilActive)
            {
                LogError(DescribeTimeout());
                yield break;
            }
            yield return null;
        }
        isPressed = true;
        // The button's action may begin in the next frame.
        yield return null;
        yield return WaitUntil(() => InputEnabled);
    }

    protected override string DescribeTimeout()
    {
        if (isPressed) return $"After \"{objectPath}\" was pressed, InteractionLocker stayed locked";
        return objectPath.Find() ? obstacle : obstacle + objectPath.Diagnose(typeof(UIButton), typeof(Button));
    }

    bool TryPressButton()
    {
        var (own, plain) = objectPath.GetNearest<UIButton, Button>();
        Component? button = own ? own : plain;
        obstacle = FindObstacle(button, own ? own.Interactable : plain && plain.Interactable);
        if (obstacle != "") return false;
        Log($"Pressing button {objectPath}.");
        ShowTouch(button!.Object);
        if (own) own.OnTapped();
        else plain!.OnSubmit();
        return true;
    }

    /// <summary>Returns why the button can't be pressed now. Empty if it can.</summary>
    string FindObstacle(Component? button, bool isInteractable)
    {
        if (!button)
            return objectPath.Find() ? $"Found object: {objectPath} but it doesn't have a button" : $"Can't find button: {objectPath}";
        if (!InputEnabled) return $"Can't press button {button.Name} as InteractionLocker is locked";
        if (!isInteractable) return $"Can't press button {button.Name} as it's not interactable (Possibly disabled)";
        if (!ignoreRaycast && TapCheck.FindObstacle(button.Object) is { } other)
            return $"Trying to select button {GameObjectUtils.GetHierarchicalPath(button.Object)} but it is {other}";
        return "";
    }
}

/// <summary>
/// Touches the screen with one finger: it comes down at the first place, moves over the others and lifts at the last. The window's lower
/// left corner is 0 0, its upper right corner 1 1.
/// </summary>
public sealed class TouchStep : TrialwickStep<Touch_stepContext>
{
    const int Finger = 1;

    TrialwickVector2[] touchPositions = [];

    protected override void Setup(Touch_stepContext context) =>
        touchPositions = TrialwickVector2.CreateAll(context.vector2(), valueFactory);

    protected override IEnumerator? RunCoroutineAction()
    {
        Log("Simulating touch");
        for (var i = 0; i < touchPositions.Length; i++)
        {
            var place = touchPositions[i].GetVector2();
            var at = place * new Vector2(Display.Width, Display.Height);
            ShowTouch(place);
            Input.Inject(Finger, i == 0 ? TouchPhase.Began : TouchPhase.Moved, at);
            yield return null;
            if (i < touchPositions.Length - 1) continue;
            Input.Inject(Finger, TouchPhase.Ended, at);
            yield return null;
        }
    }
}

/// <summary>Finds out whether a finger could touch an object.</summary>
static class TapCheck
{
    /// <summary>
    /// Whether a control is in the expected state: usable by a finger if <paramref name="wanted"/> is true, otherwise locked or inactive. A
    /// usable control that is covered by another object is in neither state.
    /// </summary>
    public static bool IsInState(SceneObject control, bool isInteractable, bool wanted) =>
        (isInteractable && control.ActiveInHierarchy) == wanted && (!wanted || FindObstacle(control) == null);

    /// <summary>Explains why a control isn't in the state that the script expects.</summary>
    /// <param name="kind">"Button" or "Toggle".</param>
    public static string Explain(string kind, TrialwickObjectPath path, SceneObject control, bool isInteractable, bool wanted)
    {
        var isUsable = isInteractable && control.ActiveInHierarchy;
        return isUsable && wanted && FindObstacle(control) is { } obstacle ? $"{kind} is interactable [{control.Name}] but it is {obstacle}"
            : $"{kind} is not in correct interactive state [{isUsable}] - {path}.";
    }

    /// <summary>
    /// Describes what keeps a finger from touching the object's middle or, if that is off the screen, the nearest point on the screen.
    /// Returns null if nothing does.
    /// </summary>
    public static string? FindObstacle(SceneObject target)
    {
        if (!target.ActiveInHierarchy) return "inactive";
        // An object whose middle is off the screen is touched on the last pixel before the edge.
        Vector2 lastPixel = new(Display.Width - 1, Display.Height - 1);
        var at = Vector2.Min(TrialwickCanvas.ClampWithinScreenBounds(target.Rect!.ScreenArea.Center), lastPixel);
        if (Finger.FindHit(at) is not { } hit) return "out of reach";
        for (var above = hit; above; above = above.Parent)
            if (above == target) return null;
        return $"obstructed by object {GameObjectUtils.GetHierarchicalPath(hit)}";
    }
}

public sealed class ObjectIsTappableStep : TrialwickStep<Object_is_tappable_stepContext>
{
    TrialwickObjectPath objectPath = null!;
    bool tappableState;

    protected override void Setup(Object_is_tappable_stepContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        tappableState = context.NOT() == null;
    }

    protected override void RunAction()
    {
        if (Judge(objectPath, tappableState) is { } fault) LogError(fault);
        else if (tappableState) Log(objectPath + " is tappable.");
    }

    /// <summary>Returns an error message, or null if the object is as expected.</summary>
    public static string? Judge(TrialwickObjectPath objectPath, bool tappableState)
    {
        if (objectPath.Find() is not { } found) return $"No object found with path: {objectPath}{objectPath.Diagnose()}";
        var obstacle = TapCheck.FindObstacle(found);
        if (obstacle == null == tappableState) return null;
        return tappableState ? $"Expecting {found.Name} to be tappable, but it is {obstacle}"
            : $"Expecting {found.Name} to be obstructed by another object, however it is not";
    }
}

public sealed class ObjectIsTappableConditional : TrialwickConditionalStatement<Object_is_tappable_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    bool tappableState;

    protected override void Setup(Object_is_tappable_conditionalContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        tappableState = context.NOT() == null;
    }

    protected override bool Test() => objectPath.Find() is { } found && TapCheck.FindObstacle(found) == null == tappableState;
    public override string Explain() => ObjectIsTappableStep.Judge(objectPath, tappableState)!;
}
