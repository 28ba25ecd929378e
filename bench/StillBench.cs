using System.Diagnostics;
using Kestrine.Screens.Shell;
using Vantor;
using Vantor.Desktop;

namespace Bench;

/// <summary>What home costs the processor while nobody touches it, on a display that sets no pace; and how even its frames are.</summary>
static class StillBench
{
    const int Seconds = 10;

    public static void Run(string[] options)
    {
        using var platform = new DesktopPlatform(new() { Offscreen = true, Width = 540, Height = 960, DataFolder = KnownPlayer.CreateFolder() });
        Engine.Start(platform);
        GameStart.Open();
        while (!OpeningBench.IsMenuOpen()) Engine.Frame();
        for (var start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start).TotalSeconds < 5;) Engine.Frame();

        var frames = new List<double>(100 * Seconds);
        var (begin, spent) = (Stopwatch.GetTimestamp(), Environment.CpuUsage.TotalTime);
        while (Stopwatch.GetElapsedTime(begin).TotalSeconds < Seconds)
        {
            var start = Stopwatch.GetTimestamp();
            Engine.Frame();
            frames.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        var used = (Environment.CpuUsage.TotalTime - spent) / Stopwatch.GetElapsedTime(begin);
        frames.Sort();
        Console.WriteLine(
            $"{used:P1} of a core; {frames.Count / Seconds} frames a second, of {frames[frames.Count / 20]:F2} to {frames[frames.Count * 19 / 20]:F2} ms (90 %)");
        Engine.Shutdown();
    }
}
