namespace Vantor.Graphics;

/// <summary>Packs pictures into few large textures, so that neighbours in the UI are drawn together. Any thread may add pictures.</summary>
static class SpriteAtlas
{
    const int PageSize = Texture.PageSize, LongestPacked = 1000, Gap = 2;
    /// <summary>
    /// Pictures with more pixels than this aren't packed: they have their own textures, which are freed when they are no longer used.
    /// Packed pictures stay in memory.
    /// </summary>
    const int LargestPacked = 300 * 300;

    sealed record Shelf(int Page, int Y, int Height)
    {
        public int X;
    }

    static readonly Lock Lock = new();
    static readonly List<(Texture Texture, int Top)> Pages = [];
    static readonly List<Shelf> Shelves = [];

    /// <summary>Adds a picture. Without pixels, its area stays transparent.</summary>
    public static (Texture, Rect) Add(int width, int height, ReadOnlySpan<byte> rgba)
    {
        if (width > LongestPacked || height > LongestPacked || width * height > LargestPacked)
            return (new(width, height, rgba), new(0, 0, width, height));
        var framed = rgba.IsEmpty ? null : Frame(width, height, rgba);
        lock (Lock)
        {
            var shelf = FindShelf(width + 2 + Gap, height + 2 + Gap);
            var x = shelf.X;
            var page = Pages[shelf.Page].Texture;
            shelf.X += width + 2 + Gap;
            if (framed != null) page.SetPixels(x, shelf.Y, width + 2, height + 2, framed);
            return (page, new(x + 1, shelf.Y + 1, width, height));
        }
    }

    static Shelf FindShelf(int width, int height)
    {
        Shelf? best = null;
        foreach (var shelf in Shelves)
            if (shelf.Height >= height && shelf.Height <= height * 1.4f && shelf.X + width <= PageSize
                && (best == null || shelf.Height < best.Height)) best = shelf;
        if (best != null) return best;

        if (Pages.Count == 0 || Pages[^1].Top + height > PageSize)
            Pages.Add((new(PageSize, PageSize) { Name = $"Atlas {Pages.Count + 1}" }, 0));
        var (texture, top) = Pages[^1];
        Pages[^1] = (texture, top + height);
        Shelves.Add(new(Pages.Count - 1, top, height));
        return Shelves[^1];
    }

    /// <summary>
    /// Repeats the outermost pixels around the picture, so that smoothing at its edge doesn't mix in the neighbouring picture.
    /// </summary>
    static byte[] Frame(int width, int height, ReadOnlySpan<byte> rgba)
    {
        var framed = new byte[(width + 2) * (height + 2) * 4];
        for (var y = 0; y < height + 2; y++)
        {
            var from = rgba.Slice(Math.Clamp(y - 1, 0, height - 1) * width * 4, width * 4);
            var to = framed.AsSpan(y * (width + 2) * 4, (width + 2) * 4);
            from[..4].CopyTo(to);
            from.CopyTo(to[4..]);
            from[^4..].CopyTo(to[^4..]);
        }
        return framed;
    }

    internal static void Forget()
    {
        lock (Lock)
        {
            Pages.Clear();
            Shelves.Clear();
        }
    }
}
