using System.Diagnostics;
using Vantor;
using Vantor.Desktop;
using Vantor.Graphics;
using Vantor.Templates;
using Vantor.UI;

namespace Bench;

/// <summary>
/// Measures the time from the start of the process to the first frame in the window, with a shader, a picture and a font loaded for it.
/// </summary>
static class StartBench
{
    public static void Run(string[] options)
    {
        ReadAhead.Begin();
        using WarmStart warm = new(Path.GetTempPath());
        DesktopPlatform.Run(new() { DataFolder = Path.GetTempPath() }, Start);
    }

    static void Start(DesktopPlatform platform)
    {
        Engine.Start(platform);
        new SceneObject("Camera") { LocalPosition = new(0, 0, -5) }.Add<Camera>();
        new SceneObject("Panel").Add<SpriteRenderer>(r => r.Sprite = Assets.Load<Sprite>("ui/panel"));
        var canvas = new SceneObject("Canvas");
        canvas.Add<Canvas>();
        new SceneObject("Text", canvas).Add<TextLabel>().Text = "Tap to begin";
        Engine.Frame();
        Console.WriteLine($"first frame after {(DateTime.Now - Process.GetCurrentProcess().StartTime).TotalMilliseconds:F0} ms, {Environment.CpuUsage.TotalTime.TotalMilliseconds:F0} ms of processor");
        Engine.Shutdown();
    }
}
