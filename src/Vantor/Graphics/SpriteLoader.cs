using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using SkiaSharp;
using Svg.Skia;

namespace Vantor.Graphics;

/// <summary>
/// Makes sprites from the pictures under content/art/. Vector art is drawn at the size that the window shows it in, and its root element
/// can say more: <c>data-border="left bottom right top"</c>, <c>data-pivot="0.5 0"</c> and <c>data-pixels-per-unit="100"</c>.
/// </summary>
static partial class SpriteLoader
{
    /// <summary>The width that art is authored for.</summary>
    const float ReferenceWidth = 1080;

    public static Sprite Load(string id, byte[] file)
    {
        var svg = IsSvg(file) ? Encoding.UTF8.GetString(file) : null;
        // Never below the authored size: a window can grow later.
        var scale = svg == null ? 1 : Math.Clamp(MathF.Ceiling(Drawing.WindowSize.Width / ReferenceWidth * 2) / 2, 1, 3);
        using var picture = Read(file, scale) ?? throw new InvalidDataException("it holds no picture.");
        var (border, pivot, pixelsPerUnit) = svg == null ? (default, new(0.5f), 100) : ReadFacts(svg);
        var (texture, area) = SpriteAtlas.Add(picture.Width, picture.Height, Texture.FlipRows(picture.GetPixelSpan(), picture.Height));
        return new(texture, area, pivot, pixelsPerUnit * scale, border * scale) { Name = id };
    }

    /// <summary>Vector art at a scale, or any other picture as it is; null when it is none.</summary>
    public static SKBitmap? Read(byte[] file, float scale) => IsSvg(file) ? Draw(Encoding.UTF8.GetString(file), scale) : Decode(file);

    static bool IsSvg(ReadOnlySpan<byte> file) => file[..Math.Min(file.Length, 1000)].IndexOf("<svg"u8) >= 0;

    public static SKBitmap? Decode(ReadOnlySpan<byte> file)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        return codec == null ? null : SKBitmap.Decode(codec, new(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
    }

    /// <summary>Draws vector art; what it leaves open as "currentColor" becomes white, to be tinted.</summary>
    static SKBitmap? Draw(string text, float scale)
    {
        using var svg = new SKSvg();
        if (svg.FromSvg(text.Replace("currentColor", "#ffffff")) is not { } picture || picture.CullRect.IsEmpty) return null;
        var (width, height) = ReadSize(text) ?? (picture.CullRect.Width, picture.CullRect.Height);
        var bitmap = new SKBitmap(new SKImageInfo(Math.Max(1, (int)MathF.Round(width * scale)), Math.Max(1, (int)MathF.Round(height * scale)), SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        canvas.Scale(bitmap.Width / width, bitmap.Height / height);
        canvas.DrawPicture(picture);
        return bitmap;
    }

    static string Root(string svg)
    {
        var start = svg.IndexOf("<svg", StringComparison.Ordinal);
        return svg[start..(svg.IndexOf('>', start) + 1)];
    }

    // The picture's own bounds leave out empty margins; the root's size is what its author meant.
    static (float, float)? ReadSize(string svg)
    {
        var root = Root(svg);
        return ReadNumbers(root, "width") is [var width] && ReadNumbers(root, "height") is [var height] ? (width, height)
            : ReadNumbers(root, "viewBox") is [_, _, var w, var h] ? (w, h) : null;
    }

    static (Vector4 Border, Vector2 Pivot, float PixelsPerUnit) ReadFacts(string svg)
    {
        var root = Root(svg);
        return (ReadNumbers(root, "data-border") is [var l, var b, var r, var t] ? new(l, b, r, t) : default,
            ReadNumbers(root, "data-pivot") is [var x, var y] ? new(x, y) : new(0.5f),
            ReadNumbers(root, "data-pixels-per-unit") is [var pixels] ? pixels : 100);
    }

    static float[] ReadNumbers(string element, string attribute)
    {
        foreach (Match match in Attribute().Matches(element))
        {
            if (match.Groups[1].Value != attribute) continue;
            var words = match.Groups[2].Value.Replace("px", "").Split([' ', ','], StringSplitOptions.RemoveEmptyEntries);
            var numbers = new float[words.Length];
            for (var i = 0; i < words.Length; i++)
                if (!float.TryParse(words[i], CultureInfo.InvariantCulture, out numbers[i])) return [];
            return numbers;
        }
        return [];
    }

    [GeneratedRegex("""([\w:-]+)\s*=\s*["']([^"']*)["']""")]
    private static partial Regex Attribute();
}
