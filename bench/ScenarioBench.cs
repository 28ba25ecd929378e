/*
 * Plays automation scripts through the game with drawing off and compares the game's time with
 * real time. Each script gets its own platform, engine start and runner, and frames run without a
 * pause until the runner is done. A script that fails prints its report instead of times. After
 * the script whose name starts with "around", MeasureWaits times object searches in the scene that
 * is still there.
 */
using System.Diagnostics;
using Kestrine.Automation.Running;
using Kestrine.Automation.Setup;
using Kestrine.Automation.Values;
using Kestrine.Game.Configuration;
using Kestrine.Screens.Shell;
using Kestrine.Workshop.Bots;
using Vantor;
using Vantor.Platforms;

namespace Bench;

/// <summary>
/// Measures how much faster than real time a script plays, and how long a waiting step takes to look for an object on the home screen.
/// </summary>
static class ScenarioBench
{
    public static void Run(string[] options)
    {
        DeveloperRun.Begin(typeof(Bot).Assembly);
        // The first script runs twice, so that the second time shows it without the costs of a
        // first run, such as compiling.
        foreach (var name in (string[])["first_hour.FirstSong", "first_hour.FirstSong", "around.ShopAndBack"])
        {
            using HeadlessPlatform platform = new(1080, 1920);
            Engine.Start(platform);
            (Time.Step, Time.UtcNow, Vantor.Graphics.Drawing.IsOn) = (1 / 60.0, TrialwickBootstrapper.FirstDay, false);
            // Taken before the runner is created and the game opens, so both times include the
            // start.
            var (start, processor) = (Stopwatch.GetTimestamp(), ProcessorTime.Milliseconds);
            using TrialwickTestRunner runner = new(Trialwick.CreateTrialwickDiContainer(
                Path.Combine("tests", "Scenarios"), Directory.CreateTempSubdirectory().FullName));
            GameStart.Open();
            runner.Start(name);
            while (!runner.IsDone) Engine.Frame();
            var real = Stopwatch.GetElapsedTime(start).TotalSeconds;
            Console.WriteLine(runner.HasPassed
                ? $"{name}: {Time.Unscaled:F0} s of the game in {real:F1} s, {Time.Unscaled / real:F0} times as fast; processor {(ProcessorTime.Milliseconds - processor) / 1000:F1} s"
                : runner.Report);
            // Has to come before the shutdown, while there are still objects to search.
            if (name.StartsWith("around", StringComparison.Ordinal)) MeasureWaits();
            Engine.Shutdown();
        }
    }

    static void MeasureWaits()
    {
        var values = Trialwick.CreateTrialwickDiContainer("", "").Resolve<TrialwickValueFactory>()!;
        // The paths ask for a name that isn't expected in the scene, so a search can't end early
        // with a hit.
        foreach (var text in (string[])["play_song_screen/Nowhere", ".../Nowhere", ".../No.*where"])
        {
            TrialwickObjectPath path = new(values.CreateFromString(text));
            List<double> times = [];
            for (var i = 0; i < 2000; i++)
            {
                var start = Stopwatch.GetTimestamp();
                path.Find();
                times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            }
            // After sorting, the middle one of 2,000 times is printed, which a few slow searches
            // hardly change.
            times.Sort();
            Console.WriteLine($"a look for {text}: {times[times.Count / 2]:F3} ms");
        }
    }
}
