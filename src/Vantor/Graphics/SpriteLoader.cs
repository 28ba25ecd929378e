using SkiaSharp;

namespace Vantor.Graphics;

/// <summary>Makes sprites from the pictures under content/art/. Vector art is drawn at the size that the window shows it in.</summary>
static class SpriteLoader
{
    /// <summary>The width that art is authored for.</summary>
    const float ReferenceWidth = 1080;

    public static Sprite Load(string id, byte[] file)
    {
        using var art = VectorArt.Read(file);
        // Never below the authored size: a window can grow later.
        var scale = art == null ? 1 : Math.Clamp(MathF.Ceiling(Drawing.WindowSize.Width / ReferenceWidth * 2) / 2, 1, 3);
        var (texture, area) = art != null && Drawing.IsBlind ? AddBlank(art.SizeAt(scale)) : Add(art?.Draw(scale) ?? DecodeShipped(id, file));
        return new(
            texture, area, art?.Pivot ?? new(0.5f), (art?.PixelsPerUnit ?? 100) * scale, (art?.Border ?? default) * scale) { Name = id };
    }

    /// <summary>Where nothing is drawn, a sprite's size is all that anybody asks for.</summary>
    static (Texture, Rect) AddBlank((int Width, int Height) size) => SpriteAtlas.Add(size.Width, size.Height, default);

    static (Texture, Rect) Add(SKBitmap? drawn)
    {
        using var picture = drawn ?? throw new InvalidDataException("it holds no picture.");
        var rgba = picture.GetPixelSpan();
        Texture.FlipRows(rgba, picture.Height);
        return SpriteAtlas.Add(picture.Width, picture.Height, rgba);
    }

    /// <summary>Vector art at its authored size, or any other picture as it is; null when it is none.</summary>
    public static SKBitmap? Read(string id, byte[] file)
    {
        using var art = VectorArt.Read(file);
        return art?.Draw(1) ?? DecodeShipped(id, file);
    }

    /// <summary>A JPEG knows no transparency: that may lie beside it, in the grey of a second one ("coverAlpha" for "cover").</summary>
    static SKBitmap? DecodeShipped(string id, byte[] file)
    {
        var picture = Decode(file);
        if (file is not [0xFF, 0xD8, ..]) return picture;
        if (picture == null) Log.Warning($"Invalid JPEG data in \"{id}\".");
        if (picture == null || Assets.ReadFileOf<Texture>(id + "Alpha") is not { } beside) return picture;
        using var stored = Decode(beside);
        // It may be coarser than the colours.
        using var alpha = stored?.Resize(picture.Info, new SKSamplingOptions(SKFilterMode.Linear));
        if (alpha == null)
        {
            Log.Warning($"Invalid JPEG data in the transparency of \"{id}\".");
            return picture;
        }
        Span<byte> colours = picture.GetPixelSpan(), greys = alpha.GetPixelSpan();
        var joined = new byte[colours.Length];
        for (var i = 0; i < joined.Length; i += 4)
        {
            for (var channel = 0; channel < 3; channel++) joined[i + channel] = (byte)(colours[i + channel] * greys[i] / 255);
            joined[i + 3] = greys[i];
        }
        System.Runtime.InteropServices.Marshal.Copy(joined, 0, picture.GetPixels(), joined.Length);
        return picture;
    }

    const int MaxPixels = 64 << 20;

    public static SKBitmap? Decode(ReadOnlySpan<byte> file)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        // A file of a few bytes may promise a picture that no memory holds.
        return codec == null || (long)codec.Info.Width * codec.Info.Height > MaxPixels
            ? null : SKBitmap.Decode(codec, new(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
    }
}
