using System.Collections;
using Quillon.UI.Console;

namespace Kestrine.Automation.Running;

/// <summary>Sent when a scenario has ended, whether it passed or not.</summary>
public readonly record struct TrialwickScenarioEndedEvent(TrialwickScenarioStep Scenario);

public sealed class TrialwickScenarioStep : TrialwickStep<ScenarioContext>
{
    [Inject] readonly TrialwickBootstrapper bootstrapper = null!;
    [Inject] readonly TrialwickCallbackController callbacks = null!;
    [Inject] readonly Signal<TrialwickScenarioEndedEvent> scenarioEndedTrigger = null!;

    TrialwickStepGroup? stepGroup;

    public string Id { get; private set; } = "";
    public string[] Tags { get; private set; } = [];
    /// <summary>Whether this is a test. Other scenarios are only played as parts of tests.</summary>
    public bool IsTest { get; private set; }
    public int FileLine { get; private set; }
    /// <summary>Whether one of the scenario's steps asks the tester a question.</summary>
    public bool RequiresUserInput =>
        ScenarioContext.step_group().step().Any(static step => step.trialwick_step()?.requires_user_input_step() != null);
    public ScenarioContext ScenarioContext { get; private set; } = null!;

    public override string Name => Tags.Length == 0 ? Id : $"{Id} [{string.Join(',', Tags)}]";
    protected override float TimeoutDuration => -1;
    public override ITrialwickStep[] GetChildren() => stepGroup == null ? [] : [.. stepGroup.Steps];

    protected override void Setup(ScenarioContext context)
    {
        ScenarioContext = context;
        Id = ReadValue(context.scenario_header().value()).ToString()!;
        IsTest = context.scenario_header().TEST() != null;
        FileLine = context.Start.Line;
        Tags = Trialwick.ReadTags(context.tags());
        stepGroup = visitor.VisitStepGroup(context.step_group());
    }

    /// <summary>Restarts the game with a new player, and clears all variables but the constants.</summary>
    public IEnumerator Prepare()
    {
        logger.HandleScenarioStarted();
        State = TrialwickStepState.Running;
        logger.AddActiveParentStep(this);
        scenarioDefines.Clear();
        yield return bootstrapper.RestartForTest();
    }

    /// <summary>Runs the scenario by itself, not as a part of another one.</summary>
    public IEnumerator RunRootScenario()
    {
        using RoutineDriver steps = new(callbacks.RunWithCallbacks(this));
        while (true)
        {
            // The console covers the buttons, so it is closed, but only after some seconds in which it can be read.
            if (ZephConsole.Exists && ZephConsole.instance!.Visible)
            {
                yield return new WaitSeconds(5);
                ZephConsole.instance.Visible = false;
            }
            if (!steps.MoveNext()) break;
            yield return steps.Current;
        }
        scenarioEndedTrigger.Dispatch(new(this));
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        if (State != TrialwickStepState.Failed)
        {
            State = TrialwickStepState.Running;
            logger.AddActiveParentStep(this);
            yield return stepGroup!.RunCoroutineAction();
        }
        Stop();
    }

    public override void Stop()
    {
        if (State == TrialwickStepState.Running) State = TrialwickStepState.Passed;
        logger.RemoveActiveParentStep(this);
    }

    public override void Reset()
    {
        base.Reset();
        logger.RemoveActiveParentStep(this);
    }
}
