using SkiaSharp;
using Vantor.Desktop;

namespace Gallery;

/// <summary>
/// Draws scenes without a window, one after another. A scene that moves becomes a film strip of several moments, side by side. With the
/// option hurry, most frames between these moments aren't drawn, and the remaining ones only coarsely, which saves most of the time.
/// </summary>
public class SceneCapture : IDisposable
{
    readonly int width, height;
    readonly bool hurry;
    readonly DesktopPlatform platform;

    public SceneCapture(int width = 360, int height = 640, bool hurry = false)
    {
        (this.width, this.height, this.hurry) = (width, height, hurry);
        var folder = Directory.CreateTempSubdirectory("kestrine-gallery-").FullName;
        platform = new(new() { Offscreen = true, Width = width, Height = height, DataFolder = folder });
        Engine.Start(platform);
    }

    /// <summary>Draws the scene at this many moments, evenly spaced from its start to its <see cref="GalleryScene.Duration"/>.</summary>
    public SKBitmap Draw(GalleryScene scene, int moments = 8)
    {
        try
        {
            var step = hurry ? 1 / 30.0 : 1 / 60.0;
            (Time.Step, Time.UtcNow) = (step, GalleryScene.Day);
            if (scene.Duration <= 0) moments = 1;
            Drawing.IsOn = !hurry;
            scene.Build();
            SKBitmap strip = new(moments * (width + 4) - 4, height);
            using SKCanvas canvas = new(strip);
            canvas.Clear();
            var frame = 0;
            for (var moment = 0; moment < moments; moment++)
            {
                // Elements that fit their size to their content need two frames for it.
                for (var due = 2 + (int)Math.Round(moment * scene.Duration / step / Math.Max(1, moments - 1)); frame < due; frame++)
                {
                    var isSeen = !hurry || frame + 1 == due;
                    // Dialogs blur the last drawn frame for their background, so some frames are drawn in between.
                    Drawing.IsOn = isSeen || frame % 10 == 2;
                    (Drawing.RenderScale, Drawing.Samples) = isSeen ? (1, 4) : (0.1f, 0);
                    scene.Update((float)(frame * step));
                    // Time stands still while something is loading, so one step of the scene may take many frames.
                    var now = Time.Unscaled;
                    GalleryScene.Await(() => Time.Unscaled > now);
                }
                var shot = Drawing.CaptureScreen();
                canvas.DrawTexture(shot, SKRect.Create(moment * (width + 4), 0, width, height));
                shot.Destroy();
            }
            return strip;
        }
        finally
        {
            Clear();
            scene.Clean();
        }
    }

    /// <summary>Resets what a scene may have saved or configured, so that it doesn't affect the next scene.</summary>
    void Clear()
    {
        Engine.Restart();
        Vantor.Platforms.HeadlessPlatform.Remove(platform.DataFolder);
        Directory.CreateDirectory(platform.DataFolder);
        Config.ResetConfigs();
        (AppConfig.AppStartup, AppConfig.EndPointName) = (AppConfig.AppStartupType.Default, "prod");
        Kestrine.Game.Configuration.DeveloperRun.End();
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
        Directory.Delete(platform.DataFolder, recursive: true);
        GC.SuppressFinalize(this);
    }
}
