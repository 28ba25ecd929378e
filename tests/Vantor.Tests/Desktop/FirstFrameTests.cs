using Vantor.Desktop;
using Vantor.Graphics;
using Vantor.UI;

namespace Vantor.Tests.Desktop;

public sealed class FirstFrameTests
{
    /// <summary>The first frame reuses textures and shader programs with which OpenGLDevice.WarmUp has drawn.</summary>
    [Fact]
    public void The_first_frame_looks_like_later_frames()
    {
        FirstThread.SkipWhereNeeded();
        var folder = Directory.CreateTempSubdirectory("kestrine-");
        byte[] first = [], second = [];
        DesktopPlatform.Run(new() { Offscreen = true, Width = 144, Height = 256, DataFolder = folder.FullName }, platform =>
        {
            Engine.Start(platform);
            new SceneObject("Camera") { LocalPosition = new(0, 0, -5) }.Add<Camera>(static camera => camera.ClearColor = Color.Black);
            new SceneObject("Panel").Add<SpriteRenderer>(static panel => panel.Sprite = Assets.Load<Sprite>("ui/panel"));
            var canvas = new SceneObject("Canvas");
            canvas.Add<Canvas>();
            new SceneObject("Text", canvas).Add<TextLabel>().Text = "Tap";
            (first, second) = (DrawFrame(), DrawFrame());
            Engine.Shutdown();
        });
        folder.Delete(recursive: true);
        Assert.Contains(first, static value => value is > 0 and < 255);
        Assert.Equal(second, first);
    }

    static byte[] DrawFrame()
    {
        Engine.Frame();
        return Drawing.CaptureScreen().ReadPixels();
    }
}
