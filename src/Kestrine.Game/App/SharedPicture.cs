using System.Collections;
using System.Globalization;
using Vantor.Graphics;

namespace Kestrine.Game.App;

/// <summary>A desktop has no sheet to share a picture with: it is kept as a file, for the player to pass on.</summary>
public static class SharedPicture
{
    const float Width = 1080, LargestScale = 4;

    public static string Folder => Path.Combine(Engine.Platform.DataFolder, "Pictures");

    /// <summary>Of an area on the screen, as sharp as on a large one.</summary>
    /// <param name="onKept">Hears whether it could be saved.</param>
    public static IEnumerator Take(UIRect area, Action<bool> onKept)
    {
        var scale = Drawing.RenderScale;
        byte[] picture;
        try
        {
            Drawing.RenderScale = Math.Clamp(Width / area.ScreenArea.Width, scale, LargestScale);
            yield return WaitForDrawing.Instance;
            var copy = Drawing.CaptureScreen(area.ScreenArea);
            picture = copy.EncodePng();
            copy.Destroy();
        }
        finally
        {
            Drawing.RenderScale = scale;
        }
        onKept(Keep(picture));
    }

    static bool Keep(byte[] picture)
    {
        var path = Path.Combine(Folder, DateTime.Now.ToString("yyyy-MM-dd HH.mm.ss", CultureInfo.InvariantCulture) + ".png");
        try
        {
            SafeFile.Write(path, picture);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Logger.Warn("The picture can't be saved: " + e.Message);
            return false;
        }
    }
}
