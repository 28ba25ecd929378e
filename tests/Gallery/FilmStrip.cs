using SkiaSharp;
using Vantor.Desktop;

namespace Gallery;

/// <summary>Draws a scene without a window. What moves becomes one picture of several moments, side by side.</summary>
public static class FilmStrip
{
    /// <summary>
    /// Returns PNG. The first moment is the scene's start, the last its <see cref="GalleryScene.Duration"/>. In a hurry, what lies between
    /// the moments is drawn coarsely and seldom: most of the time goes into pixels that nobody sees.
    /// </summary>
    public static byte[] Draw(GalleryScene scene, int moments = 8, int width = 360, int height = 640, bool hurry = false)
    {
        // What an earlier picture has saved would show in this one.
        var folder = Directory.CreateTempSubdirectory("kestrine-gallery-").FullName;
        using var platform = new DesktopPlatform(new() { Offscreen = true, Width = width, Height = height, DataFolder = folder });
        Engine.Start(platform);
        try
        {
            var step = hurry ? 1 / 30.0 : 1 / 60.0;
            Time.Step = step;
            if (scene.Duration <= 0) moments = 1;
            // Nor what one has changed for itself, or how it has started the game.
            Config.ResetConfigs();
            AppConfig.AppStartup = AppConfig.AppStartupType.Default;
            scene.Build();
            using var strip = SKSurface.Create(new SKImageInfo(moments * (width + 4) - 4, height));
            var frame = 0;
            for (var moment = 0; moment < moments; moment++)
            {
                // Whatever fits itself to its content needs a frame or two.
                for (var due = 2 + (int)Math.Round(moment * scene.Duration / step / Math.Max(1, moments - 1)); frame < due; frame++)
                {
                    (Drawing.RenderScale, Drawing.Samples) = hurry && frame + 2 < due ? (0.1f, 0) : (1, 4);
                    scene.Update((float)(frame * step));
                    // While something is being loaded, time stands still, and the scene's with it.
                    var now = Time.Unscaled;
                    GalleryScene.Await(() => Time.Unscaled > now);
                }
                var shot = Drawing.CaptureScreen();
                using var image = SKImage.FromEncodedData(shot.EncodePng());
                shot.Destroy();
                strip.Canvas.DrawImage(image, moment * (width + 4), 0, SKSamplingOptions.Default);
            }
            using var data = strip.Snapshot().Encode(SKEncodedImageFormat.Png, 100);
            return data.ToArray();
        }
        finally
        {
            Engine.Shutdown();
            Directory.Delete(folder, recursive: true);
        }
    }
}
