using Kestrine.Screens.Shell;
using Kestrine.Workshop.Bots;
using Vantor;
using Vantor.Desktop;
using Vantor.Platforms;

namespace Kestrine.Automation.Tests;

/// <summary>
/// Plays each scenario of tests/Scenarios in a new game, always on the same day. Its results, log and pictures are written to a folder with
/// the scenario's name under tests/bin/scenarios.
/// </summary>
public sealed class ScenarioTests
{
    static readonly string scripts = Path.Combine(System.AppContext.BaseDirectory, "Scenarios");
    static readonly string output = Path.GetFullPath(Path.Combine(System.AppContext.BaseDirectory, "../../../../bin/scenarios"));

    public static TheoryData<string> Scenarios => [.. Trialwick.ListTests(scripts).Select(static scenario => scenario.ScenarioPath)];

    [Theory]
    [MemberData(nameof(Scenarios))]
    public void Scenario(string name)
    {
        var folder = Path.Combine(output, name.Replace('/', '.').TrimEnd('.'));
        string? fault;
        using (HeadlessPlatform blind = new(1080, 1920)) fault = Play(name, blind, folder);
        if (fault == null) return;
        // Repeats a failed scenario with pictures, since it fails in the same way again. Always drawing them would double the time of all
        // scenarios.
        var seen = folder + ".seen";
        using (DesktopPlatform sighted = new(new()
        {
            Offscreen = true, Width = 1080, Height = 1920, DataFolder = Directory.CreateTempSubdirectory("kestrine-").FullName,
        }))
        {
            if (Play(name, sighted, seen) == null) fault = "Only the first of two tries failed: " + fault;
            else
            {
                Directory.Delete(folder, recursive: true);
                Directory.Move(seen, folder);
            }
            HeadlessPlatform.Remove(sighted.DataFolder);
        }
        Assert.Fail(fault);
    }

    [Fact]
    public void Each_test_begins_with_a_new_game_in_the_devices_language()
    {
        var folder = Directory.CreateTempSubdirectory();
        try
        {
            Directory.CreateDirectory(Path.Combine(folder.FullName, "features"));
            File.WriteAllText(Path.Combine(folder.FullName, "features", "a.feature"), """
                Test Scenario: "Sum"
                  define [a] as 1 [a]++
                Test Scenario: "German"
                  default start
                  define [english] as text at "play_song_screen/Play/.../Label"
                  set language to "de"
                  wait until "play_song_screen/Play" interactive
                  "play_song_screen/Play/.../Label" text is not [english]
                Test Scenario: "English"
                  default start
                  define [first] as text at "play_song_screen/Play/.../Label"
                  set language to "en"
                  wait until "play_song_screen/Play" interactive
                  "play_song_screen/Play/.../Label" text is [first]
                """);
            using HeadlessPlatform blind = new(1080, 1920);
            Assert.Null(Play(".", blind, Path.Combine(folder.FullName, "output"), folder.FullName));
        }
        finally { folder.Delete(recursive: true); }
    }

    /// <summary>Plays a scenario. Returns what went wrong, or null.</summary>
    static string? Play(string name, IPlatform platform, string output, string? from = null)
    {
        DeveloperRun.Begin(typeof(Bot).Assembly);
        Config.ResetConfigs();
        Engine.Start(platform);
        try
        {
            (Time.Step, Time.UtcNow, Vantor.Graphics.Drawing.IsOn) = (1 / 60.0, TrialwickBootstrapper.FirstDay, false);
            using TrialwickTestRunner runner = new(Trialwick.CreateTrialwickDiContainer(from ?? scripts, output));
            runner.Start(name);
            GameStart.Open();
            while (!runner.IsDone) Engine.Frame();
            return runner.HasPassed ? null : runner.Report;
        }
        finally
        {
            Engine.Shutdown();
            DeveloperRun.End();
        }
    }
}
