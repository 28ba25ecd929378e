using System.Collections;
using Kestrine.Workshop.Bots;
using Vantor.UI;

namespace Kestrine.Automation.Interface;

/// <summary>Presses a button that a finger could reach.</summary>
public sealed class GamePressButtonStep : TrialwickStep<Press_button_stepContext>
{
    TrialwickObjectPath objectPath = null!;
    bool repeatUntilActive, ignoreRaycast;
    /// <summary>Why the latest try came to nothing.</summary>
    string obstacle = "";

    protected override void Setup(Press_button_stepContext context) => (objectPath, repeatUntilActive, ignoreRaycast) =
        (ReadObjectPath(context.object_path()), context.once_active() != null, context.ignore_raycast() != null);

    /// <summary>A button that comes too late is named, not only the time.</summary>
    protected override float TimeoutDuration => -1;

    protected override IEnumerator? RunCoroutineAction()
    {
        for (var end = Time.Unscaled + 30; !TryPressButton();)
        {
            if (!repeatUntilActive || Time.Unscaled >= end)
            {
                LogError(objectPath.Find() ? obstacle : obstacle + objectPath.Diagnose());
                yield break;
            }
            yield return null;
        }
        for (var end = Time.Unscaled + 30; !InputEnabled;)
        {
            if (Time.Unscaled >= end)
            {
                LogError($"After \"{objectPath}\" was pressed, InteractionLocker stayed locked");
                yield break;
            }
            yield return null;
        }
    }

    bool TryPressButton()
    {
        var button = objectPath.GetNearest<UIButton>();
        obstacle = !button ? $"Can't find button: {objectPath}"
            : !InputEnabled ? $"Can't press button {button.Name} as InteractionLocker is locked"
            : !button.Interactable ? $"Can't press button {button.Name} as it's not interactable (Possibly disabled)"
            : !ignoreRaycast && Reach.FindObstacle(button.Object) is { } other ? $"Trying to select button {button.Name} but it is {other}" : "";
        if (obstacle != "") return false;
        Log($"Pressing button {objectPath}.");
        button!.OnTapped();
        return true;
    }
}

/// <summary>What a finger would touch.</summary>
static class Reach
{
    /// <summary>Null when a finger on its middle would reach it.</summary>
    public static string? FindObstacle(SceneObject target)
    {
        if (!target.ActiveInHierarchy) return "inactive";
        if (Finger.FindHit(target.Rect!.ScreenArea.Center) is not { } hit) return "out of reach";
        for (var above = hit; above; above = above.Parent)
            if (above == target) return null;
        return $"obstructed by object {GameObjectUtils.GetHierarchicalPath(hit)}";
    }
}

public sealed class ObjectIsTappableStep : TrialwickStep<Object_is_tappable_stepContext>
{
    TrialwickObjectPath objectPath = null!;
    bool tappableState;

    protected override void Setup(Object_is_tappable_stepContext context) =>
        (objectPath, tappableState) = (ReadObjectPath(context.object_path()), context.NOT() == null);

    protected override void RunAction()
    {
        if (objectPath.Find() is not { } found) LogError($"No object found with path: {objectPath}{objectPath.Diagnose()}");
        else if (Reach.FindObstacle(found) is { } obstacle && tappableState)
            LogError($"Expecting {found.Name} to be tappable, but it is {obstacle}");
        else if (!tappableState && Reach.FindObstacle(found) == null)
            LogError($"Expecting {found.Name} to be obstructed by another object, however it is not");
    }
}

public sealed class ObjectIsTappableConditional : TrialwickConditionalStatement<Object_is_tappable_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    bool tappableState;

    protected override void Setup(Object_is_tappable_conditionalContext context) =>
        (objectPath, tappableState) = (ReadObjectPath(context.object_path()), context.NOT() == null);

    public override bool Resolve() => objectPath.Find() is { } found && Reach.FindObstacle(found) == null == tappableState;
}

public sealed class GameButtonIsInteractiveConditional : TrialwickConditionalStatement<Button_is_interactive_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    bool targetInteractiveState;

    protected override void Setup(Button_is_interactive_conditionalContext context) =>
        (objectPath, targetInteractiveState) = (ReadObjectPath(context.object_path()), context.NOT() == null);

    public override bool Resolve() => objectPath.GetNearest<UIButton>() is { } button
        && (button.FullyInteractable && !button.Locked && Reach.FindObstacle(button.Object) == null) == targetInteractiveState;
}

public sealed class GameToggleStateIsConditional : TrialwickConditionalStatement<Toggle_is_state_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    bool targetState;

    protected override void Setup(Toggle_is_state_conditionalContext context) =>
        (objectPath, targetState) = (ReadObjectPath(context.object_path()), context.on_or_off().ON() != null);

    public override bool Resolve() => objectPath.GetNearest<UIToggle>() is { } toggle && toggle.IsOn == targetState;
}

public sealed class GameSetToggleStateStep : TrialwickStep<Set_toggle_stepContext>
{
    TrialwickObjectPath objectPath = null!;
    bool targetState;

    protected override void Setup(Set_toggle_stepContext context) =>
        (objectPath, targetState) = (ReadObjectPath(context.object_path()), ReadOnOrOff(context.on_or_off()));

    protected override void RunAction()
    {
        if (objectPath.GetNearest<UIToggle>() is { } toggle) toggle.IsOn = targetState;
        else LogError($"Can't find toggle {objectPath}.{objectPath.Diagnose()}");
    }
}

public sealed class GameToggleToggleStep : TrialwickStep<Toggle_toggle_stepContext>
{
    TrialwickObjectPath objectPath = null!;

    protected override void Setup(Toggle_toggle_stepContext context) => objectPath = ReadObjectPath(context.object_path());

    protected override void RunAction()
    {
        if (objectPath.GetNearest<UIToggle>() is { } toggle) toggle.IsOn = !toggle.IsOn;
        else LogError($"Can't find object {objectPath}{objectPath.Diagnose()}");
    }

    protected override IEnumerator? RunCoroutineAction() => WaitUntil(static () => InputEnabled);
}

public sealed class EnterTextStep : TrialwickStep<Enter_text_stepContext>
{
    TrialwickObjectPath objectPath = null!;
    ITrialwickValue textValue = null!;

    protected override void Setup(Enter_text_stepContext context) =>
        (objectPath, textValue) = (ReadObjectPath(context.object_path()), ReadValue(context.value()));

    protected override void RunAction()
    {
        if (objectPath.GetComponent<InputField>() is { } field) field.Text = textValue.GetStringValue();
        else LogError($"Can't find InputField component at: {objectPath}.{objectPath.Diagnose()}");
    }
}
