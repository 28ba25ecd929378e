using System.Collections;

namespace Kestrine.Automation.Running;

/// <summary>A step that runs others.</summary>
public abstract class ParentStep<T> : TrialwickStep<T> where T : ParserRuleContext
{
    protected TrialwickStepGroup stepGroup = null!;

    public override ITrialwickStep[] GetChildren() => [.. stepGroup.Steps];

    /// <summary>Once through its steps; an error among them is its own.</summary>
    protected IEnumerator RunChildren()
    {
        logger.AddActiveParentStep(this);
        yield return stepGroup.RunCoroutineAction();
        logger.RemoveActiveParentStep(this);
    }

    public override void Stop() => logger.RemoveActiveParentStep(this);

    public override void Reset()
    {
        base.Reset();
        Stop();
    }
}

public sealed class ConditionalStep : TrialwickStep<Conditional_stepContext>
{
    readonly List<(ITrialwickConditionalStatement? Condition, TrialwickStepGroup Steps)> branches = [];

    protected override float TimeoutDuration => -1;
    public override ITrialwickStep[] GetChildren() => [.. branches.SelectMany(static branch => branch.Steps.Steps)];

    protected override void Setup(Conditional_stepContext context)
    {
        branches.Add((visitor.VisitConditional(context.if_step().conditional(), this), visitor.VisitStepGroup(context.if_step().step_group())));
        foreach (var branch in context.else_if_step())
            branches.Add((visitor.VisitConditional(branch.conditional(), this), visitor.VisitStepGroup(branch.step_group())));
        if (context.else_step() is { } last) branches.Add((null, visitor.VisitStepGroup(last.step_group())));
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        var chosen = branches.Find(static branch => branch.Condition?.Resolve() != false).Steps;
        if (chosen == null)
        {
            Log("Conditional failed. Not running any child steps");
            yield break;
        }
        logger.AddActiveParentStep(this);
        yield return chosen.RunCoroutineAction();
        Stop();
    }

    public override void Stop() => logger.RemoveActiveParentStep(this);
}

public sealed class ConditionalAssertStep : TrialwickStep<Conditional_assert_stepContext>
{
    ITrialwickConditionalStatement conditional = null!;
    ITrialwickValue? errorLogValue;

    protected override void Setup(Conditional_assert_stepContext context)
    {
        conditional = visitor.VisitConditional(context.conditional(), this);
        if (context.conditional_assert_log() is { } log) errorLogValue = ReadValue(log.value());
    }

    protected override void RunAction()
    {
        if (conditional.Resolve()) Log("Conditional Passed");
        else LogError(errorLogValue?.GetStringValue() ?? "Conditional Failed: " + conditional);
    }
}

public sealed class ForeachStep : ParentStep<Foreach_stepContext>
{
    TrialwickReferenceValue? elementValue;
    ITrialwickValue elementsValue = null!;

    protected override float TimeoutDuration => 600;

    protected override void Setup(Foreach_stepContext context)
    {
        (elementValue, elementsValue) = (ReadReferenceValue(context.value(0)), ReadValue(context.value(1)));
        stepGroup = visitor.VisitStepGroup(context.step_group());
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        if (elementsValue.ToObject() is not IReadOnlyList<ITrialwickValue> list)
        {
            LogError($"{elementsValue} is no list");
            yield break;
        }
        foreach (var element in list)
        {
            scenarioDefines.SetTokenValue(elementValue, element);
            Log("For: " + element);
            yield return RunChildren();
        }
    }
}

public sealed class WhileStep : ParentStep<While_stepContext>
{
    const int InfiniteLoopDetectionCount = 1000;
    ITrialwickConditionalStatement conditionalStatement = null!;

    protected override float TimeoutDuration => 600;

    protected override void Setup(While_stepContext context)
    {
        conditionalStatement = visitor.VisitConditional(context.conditional(), this);
        stepGroup = visitor.VisitStepGroup(context.step_group());
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        for (var passes = 0; conditionalStatement.Resolve();)
        {
            yield return RunChildren();
            if (++passes < InfiniteLoopDetectionCount) continue;
            LogError($"While loop exceeded maximum loop count of {InfiniteLoopDetectionCount}");
            yield break;
        }
        Log("Conditional statement no longer passes. Ending While step");
    }
}

public sealed class RepeatStep : ParentStep<Repeat_stepContext>
{
    ITrialwickValue repeatValue = null!;

    protected override float TimeoutDuration => 600;

    protected override void Setup(Repeat_stepContext context) =>
        (repeatValue, stepGroup) = (ReadValue(context.value()), visitor.VisitStepGroup(context.step_group()));

    protected override IEnumerator? RunCoroutineAction()
    {
        for (var left = repeatValue.GetIntValue(); left > 0; left--) yield return RunChildren();
    }
}
