/*
 * Films the closed model of each box kind that has an opening visual and saves it as a WebP
 * picture with a transparent background. Write starts an offscreen engine with one camera that
 * draws into a texture, then places, films and destroys the boxes one after another. Develop
 * shrinks the film to the picture's size by means of DrawTexture, which also works for other
 * canvases.
 */
using Kestrine.Screens.PrizeStage;
using SkiaSharp;
using Vantor.Desktop;

namespace Gallery;

/// <summary>Renders the small pictures of the record boxes: the closed model of each kind, as it stands on the stage.</summary>
public static class BoxPictures
{
    /// <summary>
    /// The film is 3 times as wide and high as the picture, 1680 × 1440 for 560 × 480, so that
    /// shrinking it smooths the edges.
    /// </summary>
    const int Width = 560, Height = 480, Finer = 3;

    public static void Write(string folder)
    {
        var data = Directory.CreateTempSubdirectory("kestrine-gallery-").FullName;
        using var platform = new DesktopPlatform(new() { Offscreen = true, Width = 64, Height = 64, DataFolder = data });
        Engine.Start(platform);
        try
        {
            var factory = new PlayerFixture().Get<VantorFactory>();
            RenderTexture film = new(Width * Finer, Height * Finer, samples: 4);
            new SceneObject("Camera") { LocalPosition = new(0, 3.5f, -9.15f), LocalAngles = new(15, 0, 0) }
                .Add<Camera>(camera => (camera.FieldOfView, camera.ClearColor, camera.Target) = (20, Color.Clear, film));
            foreach (var kind in Config.GameConfig.GachaBoxVisuals)
            {
                // Kinds without an opening visual or a model get no picture.
                if (kind.OpeningVisual is not { asset.prefab: { } model } look) continue;
                var box = factory.InstantiateFromPrefab<GachaBoxOpeningSequence>(Assets.Load<Template>(model.id)!.Original)!;
                box.Setup(look, null);
                box.SetClosed();
                // Screens that show the picture add a shadow of their own.
                box.Object.Find("Shade")!.Active = false;
                for (var frame = 0; frame < 20; frame++) Engine.Frame();
                File.WriteAllBytes(Path.Combine(folder, kind.idLabel + ".webp"), Develop(film));
                box.Object.Destroy();
                Engine.Frame();
            }
        }
        finally
        {
            Engine.Shutdown();
            Directory.Delete(data, recursive: true);
        }
    }

    static byte[] Develop(Texture film)
    {
        using SKBitmap picture = new(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using SKCanvas canvas = new(picture);
        // Drawing blends with what is already there, so the film's transparent parts would
        // otherwise show whatever the bitmap's memory held.
        canvas.Clear();
        canvas.DrawTexture(film, new(0, 0, Width, Height));
        using var data = picture.Encode(SKEncodedImageFormat.Webp, 90);
        return data.ToArray();
    }

    /// <summary>Draws a texture upright. Its first row is the bottom one, but a bitmap's is the top one.</summary>
    public static unsafe void DrawTexture(this SKCanvas canvas, Texture texture, SKRect area)
    {
        SKImageInfo info = new(texture.Width, texture.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        // The image uses these pixels without copying them, so they have to stay in place until it
        // has been drawn.
        fixed (byte* pixels = texture.ReadPixels())
        {
            using var image = SKImage.FromPixels(info, (nint)pixels);
            canvas.Save();
            // Mirrors at the area's middle: in an area from 0 to 480, y = 0 becomes 480.
            canvas.Scale(1, -1, 0, area.MidY);
            canvas.DrawImage(image, area, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            canvas.Restore();
        }
    }
}
