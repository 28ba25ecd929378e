using System.Collections;

namespace Kestrine.Automation.Running;

/// <summary>A step that runs other steps.</summary>
public abstract class ParentStep<T> : TrialwickStep<T> where T : ParserRuleContext
{
    protected TrialwickStepGroup stepGroup = null!;

    public override ITrialwickStep[] GetChildren() => [.. stepGroup.Steps];

    /// <summary>Runs the child steps once. An error in one of them fails this step, too.</summary>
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

/// <summary>A branch of a conditional: its steps run only if its condition is met.</summary>
public abstract class BranchStep<T> : ParentStep<T>, IBranchStep where T : ParserRuleContext
{
    /// <summary>The branch's condition. Null for the else branch.</summary>
    protected ITrialwickConditionalStatement? conditionalStatement;

    protected override float TimeoutDuration => -1;
    public bool EvaluateConditional() => conditionalStatement?.Resolve() != false;

    protected override IEnumerator? RunCoroutineAction()
    {
        State = TrialwickStepState.Running;
        Log(conditionalStatement == null ? "Running Else child steps" : "Conditional statement passed. Running child steps");
        yield return RunChildren();
        if (State == TrialwickStepState.Running) State = TrialwickStepState.Passed;
    }
}

public interface IBranchStep : ITrialwickStep
{
    bool EvaluateConditional();
}

public sealed class IfStep : BranchStep<If_stepContext>
{
    public override string Name => "If " + conditionalStatement;

    protected override void Setup(If_stepContext context)
    {
        conditionalStatement = visitor.VisitConditional(context.conditional(), this);
        stepGroup = visitor.VisitStepGroup(context.step_group());
    }
}

public sealed class ElseIfStep : BranchStep<Else_if_stepContext>
{
    public override string Name => "Else if " + conditionalStatement;

    protected override void Setup(Else_if_stepContext context)
    {
        conditionalStatement = visitor.VisitConditional(context.conditional(), this);
        stepGroup = visitor.VisitStepGroup(context.step_group());
    }
}

public sealed class ElseStep : BranchStep<Else_stepContext>
{
    public override string Name => "Else";
    protected override void Setup(Else_stepContext context) => stepGroup = visitor.VisitStepGroup(context.step_group());
}

public sealed class ConditionalStep : TrialwickStep<Conditional_stepContext>
{
    IBranchStep[] children = [];

    public override string Name => "Conditional";
    protected override float TimeoutDuration => -1;
    public override ITrialwickStep[] GetChildren() => children;

    protected override void Setup(Conditional_stepContext context)
    {
        ParserRuleContext?[] branches = [context.if_step(), .. context.else_if_step(), context.else_step()];
        children = [.. branches.OfType<ParserRuleContext>().Select(branch => (IBranchStep)visitor.CreateStep(branch))];
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        // If a condition can't be evaluated, this step has failed, and the other branches are skipped.
        var chosen = Array.Find(children, branch => State == TrialwickStepState.Running && branch.EvaluateConditional());
        if (chosen != null) yield return chosen.Run();
        else Log("Conditional failed. Not running any child steps");
    }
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
        var holds = conditional.Resolve();
        // The step has already failed if the condition's values couldn't be read.
        if (State == TrialwickStepState.Failed) return;
        if (holds) Log("Conditional Passed");
        else if (errorLogValue == null) LogError($"Conditional Failed: {conditional.ToString()!.TrimEnd()}. {conditional.Explain()}");
        else
        {
            Log(conditional.Explain());
            LogError(errorLogValue.GetStringValue());
        }
    }
}

public sealed class ForeachStep : ParentStep<Foreach_stepContext>
{
    public override string Name =>
        $"Foreach [{elementValue?.ReferenceToken}] in [{(State == TrialwickStepState.Inactive ? elementsValue.ToString() : ListNames)}]";

    string ListNames => elementsValue.ToObject() is IReadOnlyList<ITrialwickValue> list ? string.Join(',', list) : "Empty";

    TrialwickReferenceValue? elementValue;
    ITrialwickValue elementsValue = null!;

    protected override float TimeoutDuration => TrialwickDefines.MaxStepTimeoutTenMinutes;

    protected override void Setup(Foreach_stepContext context)
    {
        elementValue = ReadReferenceValue(context.value(0));
        elementsValue = ReadValue(context.value(1));
        stepGroup = visitor.VisitStepGroup(context.step_group());
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        if (elementsValue.ToObject() is not IReadOnlyList<ITrialwickValue> list)
        {
            LogError($"{elementsValue} is no list");
            yield break;
        }
        Log("Foreach: " + ListNames);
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

    public override string Name => "While " + conditionalStatement;
    protected override float TimeoutDuration => TrialwickDefines.MaxStepTimeoutTenMinutes;

    protected override void Setup(While_stepContext context)
    {
        conditionalStatement = visitor.VisitConditional(context.conditional(), this);
        stepGroup = visitor.VisitStepGroup(context.step_group());
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        for (var passes = 0; conditionalStatement.Resolve();)
        {
            Log("Conditional statement passed. Running child steps");
            yield return RunChildren();
            passes++;
            if (passes < InfiniteLoopDetectionCount) continue;
            LogError($"While loop exceeded maximum loop count of {InfiniteLoopDetectionCount}");
            yield break;
        }
        Log("Conditional statement no longer passes. Ending While step");
    }
}

public sealed class RepeatStep : ParentStep<Repeat_stepContext>
{
    ITrialwickValue repeatValue = null!;

    public override string Name => "Repeat " + repeatValue;
    protected override float TimeoutDuration => TrialwickDefines.MaxStepTimeoutTenMinutes;

    protected override void Setup(Repeat_stepContext context)
    {
        repeatValue = ReadValue(context.value());
        stepGroup = visitor.VisitStepGroup(context.step_group());
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        for (var left = repeatValue.GetIntValue(); left > 0; left--) yield return RunChildren();
    }
}
