using System.Diagnostics;
using Vantor;
using Vantor.Desktop;
using Vantor.UI;

namespace Bench;

/// <summary>
/// Measures the processor time of a menu without any movement, on a display without VSync, and how much the frames' lengths differ. Run it
/// with GALLIUM_NOOP=1, otherwise software rendering is measured, too.
/// </summary>
static class StillBench
{
    const int Seconds = 10;

    public static void Run(string[] options)
    {
        using var platform = new DesktopPlatform(new() { Offscreen = true, Width = 540, Height = 960, DataFolder = Path.GetTempPath() });
        Engine.Start(platform);
        var canvas = new SceneObject("Canvas");
        canvas.Add<Canvas>();
        for (var i = 0; i < 50; i++) new SceneObject("Text", canvas).Add<TextLabel>().Text = "Entry " + i;
        for (var i = 0; i < 200; i++) Engine.Frame();

        List<double> frames = new(100 * Seconds);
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
            $"{used * 100:F1} % of a core; {frames.Count / Seconds} frames a second, half of them within {frames[frames.Count * 3 / 4] - frames[frames.Count / 4]:F2} ms of each other");
        Engine.Shutdown();
    }
}
