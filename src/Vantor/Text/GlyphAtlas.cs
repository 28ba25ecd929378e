using SkiaSharp;
using Vantor.Graphics;

namespace Vantor.Text;

/// <summary>A glyph's position in the atlas, and the area that its picture covers, in ems around its origin.</summary>
sealed record Glyph(Vector4 UV, Vector4 Plane, float TexelsPerEm, int Channel)
{
    public static readonly Glyph Empty = new(default, default, 1, 0);
}

/// <summary>
/// The texture from which all text is drawn. It contains distances to the glyphs' edges, so that text is sharp at any size. Each of its
/// four colour channels is a page, so that one texture is enough for all languages.
/// </summary>
static class GlyphAtlas
{
    /// <summary>
    /// The largest distance to a glyph's edge that is stored, in ems: the width of the widest outline or glow. The shader also contains
    /// this number.
    /// </summary>
    public const float Range = 1 / 6f;
    const int Channels = 4, FirstSize = Texture.PageSize, FullSize = 2048;

    /// <summary>
    /// The atlas's width and height in pixels. The first size is enough for a thousand glyphs. If there are more, the size is doubled,
    /// which is enough for four times as many.
    /// </summary>
    static int size = FirstSize;

    /// <summary>The pixels of each colour channel. Null until the channel contains a glyph.</summary>
    static readonly byte[]?[] Pages = new byte[Channels][];
    static Texture? texture;
    static int currentChannel, nextX, nextY, rowHeight;

    /// <summary>A number that is increased when the atlas was full and has been cleared. Meshes with glyphs must then be rebuilt.</summary>
    public static int Version { get; private set; } = 1;
    public static event Action? BeganAnew;

    public static Texture Texture
    {
        get
        {
            if (texture == null) Begin();
            return texture!;
        }
    }

    static void Begin() => texture = new Texture(size, size) { Name = "Glyphs" };

    /// <summary>Removes all glyphs.</summary>
    internal static void Forget()
    {
        if (texture != null) texture.Destroy();
        texture = null;
        Array.Clear(Pages);
        currentChannel = 0;
        nextX = 0;
        nextY = 0;
        rowHeight = 0;
        Version++;
        BeganAnew?.Invoke();
    }

    /// <summary>Adds a glyph. Its outline is given in pixels, with y upwards.</summary>
    public static Glyph Add(SKPath outline, int texelsPerEm)
    {
        if (texture == null) Begin();
        var range = texelsPerEm * Range;
        var bounds = outline.TightBounds;
        int left = (int)MathF.Floor(bounds.Left - range), bottom = (int)MathF.Floor(bounds.Top - range);
        int width = (int)MathF.Ceiling(bounds.Right + range) - left, height = (int)MathF.Ceiling(bounds.Bottom + range) - bottom;
        if (bounds.IsEmpty || width > size || height > size) return Glyph.Empty;

        var (x, y) = FindPlace(width, height);
        if (!Drawing.IsUnseen)
        {
            outline.Offset(-left, -bottom);
            var distances = new byte[width * height];
            DistanceField.Write(outline, distances, width, height, range);
            Store(distances, x, y, width, height);
        }
        return new(new Vector4(x, y, x + width, y + height) / size, new Vector4(left, bottom, left + width, bottom + height) / texelsPerEm,
            texelsPerEm, currentChannel);
    }

    static (int X, int Y) FindPlace(int width, int height)
    {
        if (nextX + width > size)
        {
            nextY += rowHeight + 1;
            nextX = 0;
            rowHeight = 0;
        }
        if (nextY + height > size)
        {
            currentChannel++;
            nextX = 0;
            nextY = 0;
            rowHeight = 0;
        }
        if (currentChannel == Channels)
        {
            size = FullSize;
            Forget();
            Begin();
        }

        var place = (nextX, nextY);
        nextX += width + 1;
        rowHeight = Math.Max(rowHeight, height);
        return place;
    }

    static void Store(byte[] distances, int x, int y, int width, int height)
    {
        var page = Pages[currentChannel] ??= new byte[size * size];
        for (var row = 0; row < height; row++) distances.AsSpan(row * width, width).CopyTo(page.AsSpan((y + row) * size + x));
        var upload = new byte[width * height * Channels];
        for (var channel = 0; channel <= currentChannel; channel++)
            for (var row = 0; row < height; row++)
            {
                var pixels = Pages[channel].AsSpan((y + row) * size + x, width);
                for (var i = 0; i < width; i++) upload[(row * width + i) * Channels + channel] = pixels[i];
            }
        texture!.SetPixels(x, y, width, height, upload);
    }
}
