using Kestrine.Game.App;
using Vantor.Graphics;

namespace Kestrine.Workshop.Console;

/// <summary>Saves a camera's picture as a PNG file, in any size.</summary>
public static class ScreenshotTakerUtils
{
    /// <param name="isTransparent">Whether the file keeps its alpha channel: it is transparent where nothing was drawn.</param>
    public static void TakeScreenshot(Camera camera, string path, int resWidth, int resHeight, int scale, bool isTransparent)
    {
        Texture picture = ScreenshotHelper.Render(camera, resWidth * scale, resHeight * scale);
        if (!isTransparent)
        {
            var pixels = picture.ReadPixels();
            for (var alpha = 3; alpha < pixels.Length; alpha += 4) pixels[alpha] = byte.MaxValue;
            Texture opaque = new(picture.Width, picture.Height, pixels);
            picture.Destroy();
            picture = opaque;
        }
        if (ScreenshotHelper.SaveTextureToPNG(picture, path)) EngineLog.Info("Took screenshot to: " + Path.GetFullPath(path));
        picture.Destroy();
    }
}
