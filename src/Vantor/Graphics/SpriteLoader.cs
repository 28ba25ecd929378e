using SkiaSharp;

namespace Vantor.Graphics;

/// <summary>Creates sprites from the pictures under content/art/. Vector art is drawn at the size at which the window shows it.</summary>
static class SpriteLoader
{
    /// <summary>The screen width for which art is authored.</summary>
    const float ReferenceWidth = 1080;

    /// <summary>
    /// The number of pixels that are drawn for each authored pixel of vector art. It is at least one, since the window may be enlarged
    /// later.
    /// </summary>
    internal static float Scale => Math.Clamp(MathF.Ceiling(Drawing.WindowSize.Width / ReferenceWidth * 2) / 2, 1, 3);

    public static Sprite Load(string id, byte[] file)
    {
        using var art = VectorArt.Read(file);
        var scale = art == null ? 1 : Scale;

        var isBlank = Drawing.IsUnseen || art != null && Drawing.IsBlind;
        using var picture = isBlank ? null
            : art?.Draw(scale) ?? DecodeShipped(id, file) ?? throw new InvalidDataException("it holds no picture.");
        if (picture != null) Texture.FlipRows(picture.GetPixelSpan(), picture.Height);
        var (texture, area) = picture != null ? SpriteAtlas.Add(picture.Width, picture.Height, picture.GetPixelSpan())
            : AddBlank(art != null && Drawing.IsBlind ? art.SizeAt(scale) : SizeOf(file));

        var border = (art?.Border ?? default) * scale;
        return new(texture, area, art?.Pivot ?? new(0.5f), (art?.PixelsPerUnit ?? 100) * scale, border)
        {
            Name = id,
            // Sprites with borders have no smaller copy: they are stretched, and seldom drawn small.
            Smaller = picture != null && border == default ? Halve(picture, area.Size != new Vector2(texture.Width, texture.Height)) : null,
        };
    }

    /// <param name="isShared">
    /// Whether the half-size copy goes into an atlas, like the picture itself. Otherwise, the copy has its own texture, which is freed with
    /// the picture's.
    /// </param>
    static Sprite? Halve(SKBitmap picture, bool isShared)
    {
        const int Least = 20;
        var width = picture.Width / 2;
        var height = picture.Height / 2;
        if (Math.Min(width, height) < Least) return null;
        using var half = picture.Resize(picture.Info.WithSize(width, height), new SKSamplingOptions(SKFilterMode.Linear));
        var rgba = half.GetPixelSpan();
        var (texture, area) = isShared ? SpriteAtlas.Add(width, height, rgba) : (new(width, height, rgba), new(0, 0, width, height));
        return new(texture, area, new(0.5f)) { Smaller = Halve(half, isShared) };
    }

    /// <summary>Adds a picture without pixels, since only its size matters if nothing is drawn.</summary>
    static (Texture, Rect) AddBlank((int Width, int Height) size) => SpriteAtlas.Add(size.Width, size.Height, default);

    /// <summary>Returns a picture's size as it is stored or, for vector art, as it was authored.</summary>
    public static (int Width, int Height) SizeOf(byte[] file)
    {
        using var art = VectorArt.Read(file);
        if (art != null) return art.SizeAt(1);
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data) ?? throw new InvalidDataException("it holds no picture.");
        return (codec.Info.Width, codec.Info.Height);
    }

    /// <summary>Decodes a picture. Vector art gets the size at which it was authored. Null if the file doesn't contain a picture.</summary>
    public static SKBitmap? Read(string id, byte[] file)
    {
        using var art = VectorArt.Read(file);
        return art?.Draw(1) ?? DecodeShipped(id, file);
    }

    /// <summary>
    /// Decodes a picture. JPEGs can't contain transparency, so a second JPEG may store it as grey values ("coverAlpha" for "cover").
    /// </summary>
    static SKBitmap? DecodeShipped(string id, byte[] file)
    {
        var picture = Decode(file);
        if (file is not [0xFF, 0xD8, ..]) return picture;
        if (picture == null) EngineLog.Warning($"Invalid JPEG data in \"{id}\".");
        if (picture == null || Assets.ReadFileOf<Texture>(id + "Alpha") is not { } beside) return picture;

        using var stored = Decode(beside);
        // The transparency may have a lower resolution than the colours.
        using var alpha = stored?.Resize(picture.Info, new SKSamplingOptions(SKFilterMode.Linear));
        if (alpha == null)
        {
            EngineLog.Warning($"Invalid JPEG data in the transparency of \"{id}\".");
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

    const int MaxPixels = 64 << 20, MaxForeignPixels = 16 << 20;

    /// <param name="maxSide">
    /// The maximum width and height in pixels. Larger pictures are scaled down, or refused if reading them would take too much memory.
    /// </param>
    public static SKBitmap? Decode(ReadOnlySpan<byte> file, int maxSide = int.MaxValue) => Decode(file, maxSide, out _);

    /// <param name="full">The picture's size in the file.</param>
    public static SKBitmap? Decode(ReadOnlySpan<byte> file, int maxSide, out SKSizeI full)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        full = codec?.Info.Size ?? default;
        var size = full;
        if (codec == null) return null;

        var scale = Math.Min(1, maxSide / (float)Math.Max(size.Width, size.Height));
        // Some formats can be decoded directly at a smaller size.
        if (scale < 1) size = codec.GetScaledDimensions(scale);
        // A file of a few bytes may declare a picture that is too large for any memory.
        if ((long)size.Width * size.Height > (maxSide == int.MaxValue ? MaxPixels : MaxForeignPixels)) return null;

        var picture = SKBitmap.Decode(codec, new(size.Width, size.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        if (picture == null || Math.Max(size.Width, size.Height) <= maxSide) return picture;
        using (picture)
            return picture.Resize(
                picture.Info.WithSize(Math.Max(1, (int)(codec.Info.Width * scale)), Math.Max(1, (int)(codec.Info.Height * scale))),
                new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
    }
}
