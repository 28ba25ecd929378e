/*
 * Fills the log with 100,000 lines, then opens the console's window on a headless platform with a
 * graphics device that stands in for a real one. The same measurement runs three times on one
 * list: left alone, moved by the wheel, and dragged by a finger. The log keeps growing throughout,
 * so each run starts with more written lines than the one before. At the end, a single search
 * through the log is timed.
 */
using Kestrine.Screens.Shell;
using Quillon.Base.Logging;
using Quillon.UI.Console;
using Quillon.UI.Console.Window;
using Vantor;
using Vantor.Graphics;
using Vantor.Platforms;
using Vantor.Templates;

namespace Bench;

/// <summary>Measures a frame of the developers' console with 100,000 lines, while a hundred more are added each second.</summary>
static class ConsoleBench
{
    /// <summary>
    /// Frames per measurement, which is 20 seconds of game time at 60 frames a second.
    /// </summary>
    const int Frames = 1200;

    public static void Run(string[] options)
    {
        using var platform = new HeadlessPlatform(1080, 1920, graphics: new NullDevice());
        Engine.Start(platform);
        GameTemplates.Register();
        Time.Step = 1 / 60.0;
        Logger.Init([new ZephConsoleLogger()], 100_000);
        for (var i = 0; i < 100_000; i++) Write(i);
        var console = ZephConsole.Start(visible: false);
        var window = Assets.Load<Template>("workshop/console/window")!.Instantiate().Get<ZephConsoleUI>()!;
        console.AddExternalUI(window);
        console.Visible = true;
        Engine.Frame();
        var list = window.GetInChildren<PooledList>()!;

        Measure("follows the newest", static _ => { });
        // At 60 frames a second, every twentieth frame gives three notches a second, so 60 notches
        // in the whole measurement.
        Measure("wheel, three notches a second", i =>
        {
            if (i % 20 == 0) list.ScrollBy(new(0, -120));
        });
        // Read before the drag, so that the difference afterwards tells how many rows the finger
        // moved the list by.
        var seen = list.TopItemIndex;
        var finger = list.Rect.ScreenArea.Center;
        Input.Inject(1, TouchPhase.Began, finger);
        // Each position is counted from where the finger first touched, not from the last
        // position: in frame 10 it is 80 pixels from the start. The touch must have begun before
        // the first move.
        Measure("a finger drags 8 pixels a frame", i => Input.Inject(1, TouchPhase.Moved, finger - new System.Numerics.Vector2(0, 8 * i)));
        Console.WriteLine($"it went past {seen - list.TopItemIndex} rows");
        var before = ProcessorTime.Milliseconds;
        // The request and the frame after it are timed together, so work that the window leaves to
        // the next frame is counted too.
        window.RefreshLog(LogLevel.Debug, "line 77", null);
        Engine.Frame();
        Console.WriteLine($"a search: {ProcessorTime.Milliseconds - before:F1} ms, {list.VisibleItems.Count} rows in sight");
        Engine.Shutdown();
    }

    static void Write(int i) => Logger.DebugCh("Bench", "This is line", i, "of very many, and about as long as most of them are");

    /// <summary>
    /// Only the engine's frame is timed. Writing the lines and moving the list come before the
    /// clock is read. Sorted, the 1200 times give entry 600 as the median and entry 1188 as the 99
    /// % bound.
    /// </summary>
    static void Measure(string what, Action<int> move)
    {
        var times = new double[Frames];
        for (var i = 0; i < Frames; i++)
        {
            Write(i);
            // Two of three frames write a second line, which makes five lines in three frames and
            // so 100 a second.
            if (i % 3 != 0) Write(-i);
            move(i);
            var before = ProcessorTime.Milliseconds;
            Engine.Frame();
            times[i] = ProcessorTime.Milliseconds - before;
        }
        Array.Sort(times);
        Console.WriteLine($"{what}: {times[Frames / 2]:F2} ms a frame (median), 99 % under {times[Frames * 99 / 100]:F2} ms");
    }
}
