using System.Collections;

namespace Kestrine.Automation.Running;

/// <summary>
/// Plays another scenario as a part of this one. If it is in another file, the file's path goes before its name: "menus/shop.Buy".
/// </summary>
public sealed class GivenScenarioStep : TrialwickStep<Scenario_stepContext>
{
    [Inject] readonly Trialwick trialwick = null!;
    [Inject] readonly TrialwickCallbackController callbacks = null!;
    Scenario_stepContext place = null!;
    ITrialwickValue scenarioPathValue = null!;
    TrialwickScenarioStep? scenario;

    public override string Name => scenario?.Name ?? "Invalid: " + scenarioPathValue;
    protected override float TimeoutDuration => -1;
    public override ITrialwickStep[] GetChildren() => scenario?.GetChildren() ?? [];

    protected override void Setup(Scenario_stepContext context)
    {
        place = context;
        scenarioPathValue = ReadValue(context.value());
    }

    /// <summary>
    /// Loads the scenario only now: its name may come from a variable, and two scenarios that use each other could never be loaded
    /// beforehand.
    /// </summary>
    protected override IEnumerator? RunCoroutineAction()
    {
        scenario = trialwick.LoadScenario(scenarioPathValue.ToString()!, SourcePath, place);
        // Checks that the scenario wouldn't play itself. A scenario that is interrupted by a callback doesn't count, since the callback
        // isn't a part of it.
        var around = logger.ActiveParents.SkipWhile(parent => callbacks.ActiveScenario is { } callback && parent != callback);
        if (around.OfType<TrialwickScenarioStep>().Any(parent =>
            (parent.SourcePath, parent.Id, parent.FileLine) == (scenario.SourcePath, scenario.Id, scenario.FileLine)))
        {
            LogError($"\"{scenario.Id}\" would play itself");
            yield break;
        }
        logger.AddActiveParentStep(this);
        Log("Running scenario: " + scenario.Name);
        yield return scenario.Run();
        State = scenario.State;
        Stop();
    }

    public override void Stop()
    {
        if (State == TrialwickStepState.Running) State = TrialwickStepState.Passed;
        logger.RemoveActiveParentStep(this);
    }
}
