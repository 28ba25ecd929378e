using Vantor.UI;

namespace Kestrine.Automation.Interface;

public sealed class TextIsConditional : TrialwickConditionalStatement<Text_is_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    ITrialwickValue value = null!;
    TrialwickComparison comparison;

    protected override void Setup(Text_is_conditionalContext context)
    {
        (objectPath, value) = (ReadObjectPath(context.object_path()), ReadValue(context.value()));
        comparison = TrialwickComparison.Create(context.comparison_type());
    }

    public override bool Resolve() => objectPath.GetComponent<TextLabel>() is { } label
        && comparison.Evaluate(valueFactory.CreateFromString(label.Text), value);
}

public sealed class ObjectConditional : TrialwickConditionalStatement<Object_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    bool wantsActive, byItself, mayBeMissing;

    protected override void Setup(Object_conditionalContext context)
    {
        var state = context.object_state();
        wantsActive = (state.ACTIVE() ?? state.ENABLED()) != null == (state.NOT() == null);
        // "Not active" is also what doesn't exist; "inactive" isn't.
        mayBeMissing = !wantsActive && state.NOT() != null;
        byItself = (state.ENABLED() ?? state.DISABLED()) != null;
        objectPath = ReadObjectPath(context.object_path());
    }

    public override bool Resolve()
    {
        // What is off is found only by those who look for it.
        var text = objectPath.ToString();
        var path = wantsActive || text.StartsWith('?') ? objectPath : new(valueFactory.CreateFromString("?" + text));
        if (path.Find() is not { } found) return mayBeMissing;
        return wantsActive == (byItself ? found.Active
            : found.ActiveInHierarchy && (!wantsActive || found.GetInParents<Canvas>() is null or { Enabled: true }));
    }
}

public sealed class ObjectCountIsStep : TrialwickStep<Object_count_is_stepContext>
{
    TrialwickObjectPath objectPath = null!;
    ITrialwickValue requiredCount = null!;

    protected override void Setup(Object_count_is_stepContext context) =>
        (objectPath, requiredCount) = (ReadObjectPath(context.object_path()), ReadValue(context.value()));

    protected override void RunAction()
    {
        var (count, required) = (objectPath.FindActive().Count(), requiredCount.GetIntValue());
        if (count == required) Log($"Found {count} objects as expected [{objectPath}]");
        else LogError($"Expected {required} objects but found {count}. [{objectPath}]");
    }
}
