using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.RegularExpressions;
using SkiaSharp;
using Svg.Skia;

namespace Vantor.Graphics;

/// <summary>
/// A drawing that can be rendered at any size. Authors write SVG, whose root element can have further attributes: <c>data-border="left
/// bottom right top"</c>, <c>data-pivot="0.5 0"</c> and <c>data-pixels-per-unit="100"</c>. The colour "currentColor" becomes white, to be
/// tinted. Parsing SVG takes ten times as long as drawing it, so the game ships drawings that are already parsed.
/// </summary>
public sealed partial class VectorArt : IDisposable
{
    readonly SKPicture picture;
    readonly Facts facts;

    VectorArt(SKPicture picture, Facts facts)
    {
        this.picture = picture;
        this.facts = facts;
    }

    [StructLayout(LayoutKind.Sequential, Pack = 4)]
    record struct Facts(float Width, float Height, Vector4 Border, Vector2 Pivot, float PixelsPerUnit);

    internal Vector4 Border => facts.Border;
    internal Vector2 Pivot => facts.Pivot;
    internal float PixelsPerUnit => facts.PixelsPerUnit;

    static ReadOnlySpan<byte> Mark => "VART"u8;

    /// <summary>Reads a drawing. Null if the file isn't one.</summary>
    public static VectorArt? Read(ReadOnlySpan<byte> file) =>
        file.StartsWith(Mark) ? ReadBaked(file[Mark.Length..])
        // Only files that begin with a tag are searched, since this method also gets other pictures, which are large. The tag may be after
        // a byte order mark or white space.
        : file.TrimStart("\uFEFF \t\r\n"u8) is [(byte)'<', ..] && file.IndexOf("<svg"u8) >= 0 ? ReadSvg(Encoding.UTF8.GetString(file))
        : null;

    static VectorArt? ReadBaked(ReadOnlySpan<byte> file)
    {
        using var data = SKData.CreateCopy(file[Marshal.SizeOf<Facts>()..]);
        return SKPicture.Deserialize(data) is { } picture ? new(picture, MemoryMarshal.Read<Facts>(file)) : null;
    }

    /// <summary>Returns the drawing in a format that can be read without parsing.</summary>
    public byte[] Bake()
    {
        using var data = picture.Serialize();
        var facts = this.facts;
        return [.. Mark, .. MemoryMarshal.AsBytes(new ReadOnlySpan<Facts>(in facts)), .. data.AsSpan()];
    }

    /// <summary>Returns the drawing's size in pixels at this scale.</summary>
    internal (int Width, int Height) SizeAt(float scale) =>
        (Math.Max(1, (int)MathF.Round(facts.Width * scale)), Math.Max(1, (int)MathF.Round(facts.Height * scale)));

    internal SKBitmap Draw(float scale)
    {
        var (width, height) = SizeAt(scale);
        var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        canvas.Scale(width / facts.Width, height / facts.Height);
        canvas.DrawPicture(picture);
        return bitmap;
    }

    public void Dispose() => picture.Dispose();

    static VectorArt? ReadSvg(string text)
    {
        // This isn't disposed, since it owns the picture.
        var svg = new SKSvg();
        if (svg.FromSvg(text.Replace("currentColor", "#ffffff")) is not { } picture || picture.CullRect.IsEmpty) return null;
        var start = text.IndexOf("<svg", StringComparison.Ordinal);
        var root = text[start..(text.IndexOf('>', start) + 1)];
        // The picture's own bounds don't include empty margins, so the size that the author has given to the root element is used.
        var (width, height) = ReadNumbers(root, "width") is [var w] && ReadNumbers(root, "height") is [var h] ? (w, h)
            : ReadNumbers(root, "viewBox") is [_, _, var boxWidth, var boxHeight] ? (boxWidth, boxHeight)
            : (picture.CullRect.Width, picture.CullRect.Height);
        Vector4 border = ReadNumbers(root, "data-border") is [var l, var b, var r, var t] ? new(l, b, r, t) : default;
        Vector2 pivot = ReadNumbers(root, "data-pivot") is [var x, var y] ? new(x, y) : new(0.5f);
        var pixelsPerUnit = ReadNumbers(root, "data-pixels-per-unit") is [var pixels] ? pixels : 100;
        return new(picture, new(width, height, border, pivot, pixelsPerUnit));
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
