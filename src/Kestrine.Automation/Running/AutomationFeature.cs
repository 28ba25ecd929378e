using System.Collections;
using System.Diagnostics;
using Kestrine.Game.Developer;

[assembly: Feature<AutomationFeature>]

namespace Kestrine.Automation.Running;

public sealed class AutomationFeature : Feature
{
    public override void BindApp(DiVantorContainer container) => container.Bind<ITestRuns>().From<TestRuns>().Lazy();
}

/// <summary>Plays tests in a game of their own beside this one: each begins with a new player, and here somebody has a game to go on with.</summary>
sealed class TestRuns : ITestRuns
{
    static Process? other;

    public bool IsActive => TrialwickTestRunner.IsActive || other is { HasExited: false };
    public DateTime CreationTime { get; private set; }
    public IReadOnlyList<string> Names { get; private set; } = [];

    public IEnumerator Refresh()
    {
        var container = Trialwick.CreateTrialwickDiContainer(TrialwickDefines.Repository, TrialwickDefines.Results);
        var tests = container.Resolve<TrialwickScenarios>()!;
        // One file with a mistake leaves the others to choose from.
        yield return new RoutineDriver(tests.DownloadAndCacheTests(), failed: static e => Logger.WarnCh(TrialwickDefines.LogChannel, e.Message));
        Names = [.. tests.Configs.Select(static config => config.Id), .. tests.Scenarios.Select(static scenario => scenario.ScenarioPath)];
        CreationTime = tests.DataCreationTime.UtcDateTime;
        container.Destroy();
    }

    public void Start(string name)
    {
        var program = Environment.ProcessPath!;
        // Started through the runtime, the program is that one's first argument.
        string[] own = Path.GetFileNameWithoutExtension(program) == "dotnet" ? [Environment.GetCommandLineArgs()[0]] : [];
        other = Process.Start(program, [.. own, "--scenario", name]);
    }
}
