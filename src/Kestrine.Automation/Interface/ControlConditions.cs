namespace Kestrine.Automation.Interface;

/// <summary>Tests whether a player could press a button now: it is active, unlocked, and nothing covers it.</summary>
public sealed class GameButtonIsInteractiveConditional : TrialwickConditionalStatement<Button_is_interactive_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    bool targetInteractiveState;

    protected override void Setup(Button_is_interactive_conditionalContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        targetInteractiveState = context.NOT() == null;
    }

    (SceneObject Object, bool IsInteractable)? Find() => objectPath.GetNearest<UIButton, Button>() switch
    {
        ({ } own, _) when own => (own.Object, own.FullyInteractable && !own.Locked),
        (_, { } plain) when plain => (plain.Object, plain.Interactable),
        _ => null,
    };

    protected override bool Test() =>
        Find() is { } button && TapCheck.IsInState(button.Object, button.IsInteractable, targetInteractiveState);

    public override string Explain() => Find() is { } button
        ? TapCheck.Explain("Button", objectPath, button.Object, button.IsInteractable, targetInteractiveState)
        : $"Can't find button: {objectPath}{objectPath.Diagnose(typeof(UIButton), typeof(Button))}";
}

public sealed class GameToggleIsInteractiveConditional : TrialwickConditionalStatement<Toggle_is_interactive_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    bool targetInteractiveState;

    protected override void Setup(Toggle_is_interactive_conditionalContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        targetInteractiveState = context.NOT() == null;
    }

    protected override bool Test() =>
        AnyToggle.Find(objectPath) is { } toggle && TapCheck.IsInState(toggle.Object, toggle.Interactable, targetInteractiveState);

    public override string Explain() => AnyToggle.Find(objectPath) is { } toggle
        ? TapCheck.Explain("Toggle", objectPath, toggle.Object, toggle.Interactable, targetInteractiveState)
        : $"Can't find toggle: {objectPath}{objectPath.Diagnose(typeof(UIToggle), typeof(Toggle))}";
}

public sealed class GameToggleStateIsConditional : TrialwickConditionalStatement<Toggle_is_state_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    bool targetState;

    protected override void Setup(Toggle_is_state_conditionalContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        targetState = context.on_or_off().ON() != null;
    }

    protected override bool Test() => AnyToggle.Find(objectPath) is { } toggle && toggle.IsOn == targetState;

    public override string Explain() => AnyToggle.Find(objectPath) is { } toggle
        ? $"Toggle {objectPath} is {toggle.IsOn} but expecting it to be {targetState}"
        : $"Can't find object {objectPath}{objectPath.Diagnose(typeof(UIToggle), typeof(Toggle))}";
}

/// <summary>Compares a label's text with a pattern, which has to match the whole text.</summary>
public sealed class TextIsConditional : TrialwickConditionalStatement<Text_is_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    ITrialwickValue textValue = null!;
    TrialwickComparison comparison;

    protected override void Setup(Text_is_conditionalContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        textValue = ReadValue(context.value());
        comparison = TrialwickComparison.Create(context.comparison_type());
    }

    protected override bool Test() => objectPath.GetComponent<TextLabel>() is { } label
        && comparison.Evaluate(valueFactory.CreateFromString(label.Text), textValue);

    public override string Explain() => objectPath.GetComponent<TextLabel>() is { } label
        ? $"{objectPath} text does not match. Couldn't find '{textValue}' in '{label.Text}'"
        : $"Can't find {typeof(TextLabel).FullName} component at: {objectPath}{objectPath.Diagnose(typeof(TextLabel))}";
}
