using System.Collections;
using Kestrine.Automation.Interface;

namespace Kestrine.Automation.Running;

/// <summary>One scenario, played in a game that has just begun.</summary>
public sealed class ScenarioRun : IDisposable
{
    readonly DiContainer container;
    readonly TrialwickLogger logger;
    TrialwickScenarioStep? scenario;
    Routine? routine;

    /// <param name="directory">The scripts'.</param>
    public ScenarioRun(string directory, string feature, string id)
    {
        container = Trialwick.CreateTrialwickDiContainer(directory);
        logger = container.Resolve<TrialwickLogger>()!;
        var trialwick = container.Resolve<Trialwick>()!;
        trialwick.LoadDefines();
        scenario = trialwick.LoadScenario($"{feature}.{id}", feature);
    }

    public bool IsDone => routine is { IsDone: true };
    public bool HasPassed => scenario?.State == TrialwickStepState.Passed && !logger.Errors.Any();
    public string Report => string.Join('\n', logger.Errors);

    public void Start()
    {
        logger.Start();
        routine = Routine.Start(Run());
    }

    /// <param name="name">As in "first_hour.FirstSong".</param>
    public static void PlayAndQuit(string directory, string name, Action passed)
    {
        try
        {
            var dot = name.LastIndexOf('.');
            ScenarioRun run = new(directory, name[..Math.Max(dot, 0)], name[(dot + 1)..]);
            run.Start();
            Routine.Start(run.ReportAtEnd(name, passed));
        }
        catch (Exception e)
        {
            Console.Error.WriteLine(e.Message);
            Engine.Quit();
        }
    }

    IEnumerator ReportAtEnd(string name, Action passed)
    {
        while (!IsDone) yield return null;
        if (HasPassed) passed();
        Console.WriteLine(HasPassed ? $"{name} passed" : Report);
        Dispose();
        Engine.Quit();
    }

    IEnumerator Run()
    {
        scenario!.Prepare();
        yield return container.Resolve<TrialwickCallbackController>()!.RunWithCallbacks(scenario);
    }

    public void Dispose()
    {
        routine?.Stop();
        logger.Close();
        container.Destroy();
    }
}
