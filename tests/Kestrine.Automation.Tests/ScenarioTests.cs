using Kestrine.Game.Developer;
using Kestrine.Screens.Shell;
using Kestrine.Workshop.Bots;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Automation.Tests;

/// <summary>Every scenario of tests/Scenarios, in a game of its own, always on the same day.</summary>
public sealed class ScenarioTests : IDisposable
{
    static readonly string scripts = Path.Combine(System.AppContext.BaseDirectory, "Scenarios");
    static readonly DateTime monday = new(2026, 12, 21, 10, 0, 0, DateTimeKind.Utc);

    readonly HeadlessPlatform platform = new(1080, 1920);

    public ScenarioTests()
    {
        DeveloperRun.Begin(typeof(Bot).Assembly);
        Config.ResetConfigs();
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        Time.UtcNow = monday;
        Vantor.Graphics.Drawing.IsOn = false;
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
        DeveloperRun.End();
    }

    public static TheoryData<string, string> Scenarios => [.. Trialwick.ListTests(scripts)];

    [Theory]
    [MemberData(nameof(Scenarios))]
    public void Scenario(string feature, string name)
    {
        using ScenarioRun run = new(scripts, feature, name);
        GameStart.Open();
        run.Start();
        while (!run.IsDone) Engine.Frame();
        Assert.True(run.HasPassed, run.Report);
    }
}
