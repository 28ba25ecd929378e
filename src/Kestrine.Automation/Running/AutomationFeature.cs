using System.Collections;
using System.Diagnostics;
using Kestrine.Game.Developer;

[assembly: Feature<AutomationFeature>]

namespace Kestrine.Automation.Running;

public sealed class AutomationFeature : Feature
{
    public override void BindApp(DiVantorContainer container) => container.Bind<ITestRuns>().From<TestRuns>().Lazy();
}

/// <summary>
/// Plays tests in a second process of the game: each test begins with a new player, but this process has to keep its player.
/// </summary>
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
        // If one file has an error, the others can still be chosen.
        yield return new RoutineDriver(
            tests.DownloadAndCacheTests(), failed: static e => Logger.WarnCh(TrialwickDefines.LogChannel, e.Message));
        Names = [.. tests.Configs.Select(static config => config.Id), .. tests.Scenarios.Select(static scenario => scenario.ScenarioPath)];
        CreationTime = tests.DataCreationTime.UtcDateTime;
        container.Destroy();
    }

    public void Start(string name)
    {
        var program = Environment.ProcessPath!;
        // Started with "dotnet", the game needs its assembly as the first argument.
        string[] own = Path.GetFileNameWithoutExtension(program) == "dotnet" ? [Environment.GetCommandLineArgs()[0]] : [];
        other = Process.Start(program, [.. own, "--scenario", name]);
    }
}
