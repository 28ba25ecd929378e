using System.Collections;

namespace Kestrine.Game.App;

/// <summary>Takes screenshots, one at a time: of the whole screen, or of what one camera sees, in any size.</summary>
public sealed class ScreenshotHelper : Component
{
    bool isTaking;

    public static ScreenshotHelper Create() => new SceneObject("ScreenshotHelper").Add<ScreenshotHelper>();

    /// <param name="camera">Null for the whole screen.</param>
    /// <param name="width">If less than 1, the screen's width is used. The same applies to the height.</param>
    /// <param name="taken">Called with the picture. The callback has to destroy it after use.</param>
    public void TakeScreenShot(Camera? camera, int width, int height, Action<Texture> taken)
    {
        if (isTaking)
        {
            Logger.Warn("ScreenshotHelper.TakeScreenShot - Only one screenshot can be taken at a time!");
            return;
        }
        isTaking = true;
        if (width < 1) width = Display.Width;
        if (height < 1) height = Display.Height;
        StartRoutine(Take(camera, width, height, taken));
    }

    IEnumerator Take(Camera? camera, int width, int height, Action<Texture> taken)
    {
        yield return WaitForDrawing.Instance;
        isTaking = false;

        if (camera)
        {
            taken(Render(camera, width, height));
            yield break;
        }

        var picture = Drawing.CaptureScreen();
        if (picture.Width != width || picture.Height != height)
        {
            var scaled = ScaleTexture(picture, width, height);
            picture.Destroy();
            picture = scaled;
        }

        taken(picture);
    }

    /// <summary>Immediately renders what a camera sees. The caller has to destroy the picture.</summary>
    public static RenderTexture Render(Camera camera, int width, int height)
    {
        RenderTexture picture = new(width, height);
        var before = camera.Target;
        camera.Target = picture;
        try { camera.Render(); }
        finally { camera.Target = before; }
        return picture;
    }

    public static Texture ScaleTexture(Texture source, int width, int height)
    {
        RenderTexture scaled = new(width, height, depth: false);
        Drawing.Blit(source, scaled);
        return scaled;
    }

    /// <summary>Resizes an image file. A width or height below 1 leaves that side as it is.</summary>
    public static void ResizeImageFile(string path, int width, int height)
    {
        if (!File.Exists(path) || Texture.Decode(File.ReadAllBytes(path)) is not { } picture)
        {
            Logger.Warn($"ResizeImageFile - {path} does not exist");
            return;
        }
        if (width < 1) width = picture.Width;
        if (height < 1) height = picture.Height;
        var scaled = ScaleTexture(picture, width, height);
        SaveTextureToPNG(scaled, path);
        picture.Destroy();
        scaled.Destroy();
    }

    public static bool SaveTextureToPNG(Texture texture, string path)
    {
        try
        {
            File.WriteAllBytes(path, texture.EncodePng());
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Logger.Warn("Couldn't write file: " + path + ", exception: " + e.Message);
            return false;
        }
    }
}
