using System.Collections;
using System.Runtime.CompilerServices;

namespace Quillon.UI.Flow;

/// <summary>Ignores touches on the transparent parts of an image's sprite. Only works for sprites that aren't sliced or tiled.</summary>
public sealed class SpriteMeshRaycastFilter : Component, ITouchFilter
{
    /// <summary>A grid with the cells in which a sprite isn't transparent. All images with the sprite share it.</summary>
    sealed class Outline
    {
        const int Cells = 64;
        const byte SeenAlpha = 64;
        readonly BitArray seen = new(Cells * Cells);

        public Outline(Sprite sprite)
        {
            var pixels = sprite.Texture.ReadPixels();
            var area = sprite.Area;
            var width = (int)area.Width;
            var height = (int)area.Height;
            for (var y = 0; y < height; y++)
            {
                for (var x = 0; x < width; x++)
                {
                    if (pixels[(((int)area.Y + y) * sprite.Texture.Width + (int)area.X + x) * 4 + 3] >= SeenAlpha)
                        Mark(x, y, width, height);
                }
            }
        }

        /// <summary>Marks the cells that a pixel covers. In a small sprite, each pixel covers several cells.</summary>
        void Mark(int x, int y, int width, int height)
        {
            for (var row = y * Cells / height; row * height < (y + 1) * Cells; row++)
            {
                for (var column = x * Cells / width; column * width < (x + 1) * Cells; column++) seen[row * Cells + column] = true;
            }
        }

        public bool Has(Vector2 at) => seen[Cell(at)];

        static int Cell(Vector2 at) =>
            Math.Clamp((int)(at.Y * Cells), 0, Cells - 1) * Cells + Math.Clamp((int)(at.X * Cells), 0, Cells - 1);
    }

    static readonly ConditionalWeakTable<Sprite, Outline> outlines = [];

    Image? image;

    public bool Accepts(Vector2 screen)
    {
        if (!image) image = Object.Get<Image>();
        if (!image || image.Sprite is not { } sprite || !sprite || !image.Rect.ScreenToLocal(screen, out var local)) return false;
        var area = image.DrawnArea;
        if (!area.Contains(local)) return false;
        return outlines.GetValue(sprite, static sprite => new(sprite)).Has((local - area.Min) / area.Size);
    }
}
