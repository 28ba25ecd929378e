using System.Collections;

namespace Kestrine.Game.App;

/// <summary>Takes one picture at a time, of the screen or of what a camera sees, in any size. The game goes on meanwhile.</summary>
public sealed class ScreenshotHelper : Component
{
    bool isTaking;

    public static ScreenshotHelper Create() => new SceneObject("ScreenshotHelper").Add<ScreenshotHelper>();

    /// <param name="camera">Null for the whole screen.</param>
    /// <param name="width">As wide as the screen if below 1; the same goes for the height.</param>
    /// <param name="taken">Gets the picture, and destroys it after use.</param>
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

    /// <summary>Renders what a camera sees at once. The caller has to destroy the picture.</summary>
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

    /// <summary>Resizes an image file. A width or height below 1 keeps the present one.</summary>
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
