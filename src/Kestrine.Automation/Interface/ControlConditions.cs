using Vantor.UI;

namespace Kestrine.Automation.Interface;

/// <summary>A player could press it now: it is active, unlocked, and nothing lies over it.</summary>
public sealed class GameButtonIsInteractiveConditional : TrialwickConditionalStatement<Button_is_interactive_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    bool targetInteractiveState;

    protected override void Setup(Button_is_interactive_conditionalContext context) =>
        (objectPath, targetInteractiveState) = (ReadObjectPath(context.object_path()), context.NOT() == null);

    public override bool Resolve()
    {
        var (own, plain) = (objectPath.GetNearest<UIButton>(), objectPath.GetNearest<Button>());
        if (!own && !plain)
        {
            Log("Can't find button: " + objectPath);
            return false;
        }
        return Reach.IsInState(own ? own.Object : plain!.Object, own ? own.FullyInteractable && !own.Locked : plain!.Interactable,
            targetInteractiveState);
    }
}

public sealed class GameToggleIsInteractiveConditional : TrialwickConditionalStatement<Toggle_is_interactive_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    bool targetInteractiveState;

    protected override void Setup(Toggle_is_interactive_conditionalContext context) =>
        (objectPath, targetInteractiveState) = (ReadObjectPath(context.object_path()), context.NOT() == null);

    public override bool Resolve()
    {
        if (AnyToggle.Find(objectPath) is { } toggle) return Reach.IsInState(toggle.Object, toggle.Interactable, targetInteractiveState);
        Log("Can't find toggle: " + objectPath);
        return false;
    }
}

public sealed class GameToggleStateIsConditional : TrialwickConditionalStatement<Toggle_is_state_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    bool targetState;

    protected override void Setup(Toggle_is_state_conditionalContext context) =>
        (objectPath, targetState) = (ReadObjectPath(context.object_path()), context.on_or_off().ON() != null);

    public override bool Resolve() => AnyToggle.Find(objectPath) is { } toggle && toggle.IsOn == targetState;
}

/// <summary>The right side is a pattern for all of the label's text.</summary>
public sealed class TextIsConditional : TrialwickConditionalStatement<Text_is_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    ITrialwickValue textValue = null!;
    TrialwickComparison comparison;

    protected override void Setup(Text_is_conditionalContext context) => (objectPath, textValue, comparison) =
        (ReadObjectPath(context.object_path()), ReadValue(context.value()), TrialwickComparison.Create(context.comparison_type()));

    public override bool Resolve() => objectPath.GetComponent<TextLabel>() is { } label
        && comparison.Evaluate(valueFactory.CreateFromString(label.Text), textValue);
}
