using System.Diagnostics;
using Vantor;
using Vantor.Desktop;
using Vantor.Graphics;

namespace Bench;

/// <summary>From the start of the process to the first frame in the window, with a shader and a picture loaded for it.</summary>
static class StartBench
{
    public static void Run(string[] options) => DesktopPlatform.Run(new() { DataFolder = Path.GetTempPath() }, platform =>
    {
        Engine.Start(platform);
        new SceneObject("Camera") { LocalPosition = new(0, 0, -5) }.Add<Camera>();
        new SceneObject("Panel").Add<SpriteRenderer>(r => r.Sprite = Assets.Load<Sprite>("ui/panel"));
        Engine.Frame();
        Console.WriteLine($"first frame after {(DateTime.Now - Process.GetCurrentProcess().StartTime).TotalMilliseconds:F0} ms");
        Engine.Shutdown();
    });
}
