using System.Runtime.InteropServices;
using Vantor;
using Vantor.Desktop;

namespace Bench;

/// <summary>
/// Clicks through the X server, each 3 ms long, while the game draws a frame every 16 ms. Checks whether the game sees all clicks, and how
/// exact their time stamps are. Needs a display: <c>xvfb-run dotnet run -c Release --project bench -- tap</c>.
/// </summary>
static partial class TapBench
{
    const int Taps = 150;

    public static void Run(string[] options) => DesktopPlatform.Run(new() { DataFolder = Path.GetTempPath() }, platform =>
    {
        Engine.Start(platform);
        (Time.VSync, Time.TargetFrameRate) = (0, 0);
        var truth = new List<double>();
        var seen = new List<double>();
        Thread? clicker = null;
        for (var frame = 0; clicker is not { IsAlive: false } || frame % 30 != 0; frame++)
        {
            Engine.Frame();
            foreach (var touch in Input.TouchEvents) if (touch.Phase == TouchPhase.Began) seen.Add(touch.Time);
            if (frame == 30) (clicker = new(() => Click(truth))).Start();
            Thread.Sleep(16);
        }
        var errors = seen.Zip(truth, (a, b) => Math.Abs(a - b) * 1000).Order().ToArray();
        Console.WriteLine(
            $"{seen.Count} of {truth.Count} taps seen; time stamps are {errors[errors.Length / 2]:F2} ms off (median), at most {errors[^1]:F2} ms");
        Engine.Shutdown();
    }, oneThread: options is ["one"]);

    static void Click(List<double> truth)
    {
        var display = XOpenDisplay(null);
        // Moves the pointer to the middle of the screen, where the window opens.
        XTestFakeMotionEvent(display, -1, XDisplayWidth(display, 0) / 2, XDisplayHeight(display, 0) / 2, 0);
        XFlush(display);
        Thread.Sleep(100);
        var random = new Random(1);
        for (var tap = 0; tap < Taps; tap++)
        {
            truth.Add(Time.Precise);
            XTestFakeButtonEvent(display, 1, 1, 0);
            XFlush(display);
            Thread.Sleep(3);
            XTestFakeButtonEvent(display, 1, 0, 0);
            XFlush(display);
            Thread.Sleep(random.Next(15, 45));
        }
        XCloseDisplay(display);
    }

    [LibraryImport("libX11.so.6", StringMarshalling = StringMarshalling.Utf8)] private static partial nint XOpenDisplay(string? name);
    [LibraryImport("libX11.so.6")] private static partial int XCloseDisplay(nint display);
    [LibraryImport("libX11.so.6")] private static partial int XFlush(nint display);
    [LibraryImport("libX11.so.6")] private static partial int XDisplayWidth(nint display, int screen);
    [LibraryImport("libX11.so.6")] private static partial int XDisplayHeight(nint display, int screen);
    [LibraryImport("libXtst.so.6")] private static partial int XTestFakeButtonEvent(nint display, uint button, int press, nuint delay);
    [LibraryImport("libXtst.so.6")] private static partial int XTestFakeMotionEvent(nint display, int screen, int x, int y, nuint delay);
}
