using System.Diagnostics;
using Kestrine.Automation.Running;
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
    static readonly string folder = Path.Combine("tests", "Scenarios");
    static Process? other;

    public bool IsActive => TrialwickTestRunner.IsActive || other is { HasExited: false };

    public DateTime CreationTime => !Directory.Exists(folder) ? DateTime.MinValue
        : Directory.GetFiles(folder, "*.feature", SearchOption.AllDirectories).Select(File.GetLastWriteTimeUtc).DefaultIfEmpty().Max();

    public IReadOnlyList<string> List()
    {
        List<string> names = [];
        try { names.AddRange(Trialwick.ReadConfigs(Path.Combine(folder, "configs", "config.feature")).Select(static config => config.Id)); }
        catch (ScriptException e) { Logger.WarnCh(TrialwickDefines.LogChannel, e.Message); }
        return [.. names, .. Trialwick.ListTests(folder).Select(static scenario => scenario.ScenarioPath)];
    }

    public void Start(string name)
    {
        var program = Environment.ProcessPath!;
        // Started through the runtime, the program is that one's first argument.
        string[] own = Path.GetFileNameWithoutExtension(program) == "dotnet" ? [Environment.GetCommandLineArgs()[0]] : [];
        other = Process.Start(program, [.. own, "--scenario", name]);
    }
}
