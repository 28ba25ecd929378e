using System.Globalization;
using Kestrine.Game.Configuration;
using Kestrine.Screens.Shell;
using Kestrine.Workshop.Bots;
using Vantor;
using Vantor.Desktop;

namespace Bench;

/// <summary>
/// A new player's first hour, played by the bot with real drawing: prints the process's memory for every five minutes. Game time advances
/// by a fixed step, so a busy machine makes no difference. The number of minutes is an option.
/// </summary>
static class HourBench
{
    const int FramesPerSecond = 15, Minutes = 5;

    public static void Run(string[] options)
    {
        var minutes = options.Length > 0 ? int.Parse(options[0], CultureInfo.InvariantCulture) : 60;
        using var platform = new DesktopPlatform(new()
        {
            Offscreen = true,
            Width = 540,
            Height = 960,
            DataFolder = Directory.CreateTempSubdirectory("kestrine-bench-").FullName,
        });
        Engine.Start(platform);
        Quillon.Base.Logging.Logger.Init([]);
        // The bot pays for its boxes with coins that only the developers' cheats give.
        DeveloperRun.Begin(typeof(Bot).Assembly);
        GameStart.Open();
        BotsFeature.Start(new());
        Measure(minutes, Engine.Frame, static () => $"{BotsFeature.Runner!.SongsPlayed} songs so far");
        Engine.Shutdown();
    }
    /// <summary>Prints the process's memory for every five minutes of game time.</summary>
    public static void Measure(int minutes, Action frame, Func<string> tell)
    {
        Time.Step = 1.0 / FramesPerSecond;
        for (var at = 0; at < minutes; at += Minutes)
        {
            List<long> held = [];
            for (var second = 0; second < Minutes * 60; second++)
            {
                for (var i = 0; i < FramesPerSecond; i++) frame();
                held.Add(Environment.WorkingSet >> 20);
            }
            Console.WriteLine($"minutes {at} to {at + Minutes}: {held.Average():F0} MB, at most {held.Max()}; {tell()}");
        }
    }
}
