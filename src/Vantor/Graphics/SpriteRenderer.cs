/*
 * Draws a sprite as a flat mesh in the object's own space. The property setters only mark the mesh
 * stale; the next call of Draw or WorldBounds goes through GetMesh, which rebuilds it once,
 * however many properties changed. Both use the same mesh, so the bounds match what is drawn.
 */
namespace Vantor.Graphics;

public sealed class SpriteRenderer : Renderer
{
    readonly Mesh mesh = new();
    Sprite? sprite;
    Color color = Color.White;
    Vector2 size;
    bool flipX, isStale = true;

    [Authored] public Sprite? Sprite { get => sprite; set { sprite = value; isStale = true; } }
    /// <summary>
    /// The colour is stored in each vertex, so a new one needs a rebuild too.
    /// </summary>
    [Authored] public Color Color { get => color; set { color = value; isStale = true; } }
    /// <summary>
    /// The size in units. If it is zero, the sprite's own size is used. A sprite with borders is stretched only between them.
    /// </summary>
    [Authored] public Vector2 Size { get => size; set { size = value; isStale = true; } }
    [Authored] public bool FlipX { get => flipX; set { flipX = value; isStale = true; } }

    internal override Texture? OwnTexture => sprite ? sprite.Texture : null;
    public override Bounds WorldBounds => Place(GetMesh().Bounds, Object.LocalToWorld);

    protected internal override void Draw(Camera camera, List<DrawItem> into)
    {
        if (sprite) into.Add(ItemOf(GetMesh()));
    }

    Mesh GetMesh()
    {
        if (!isStale) return mesh;
        isStale = false;
        mesh.Clear();
        // Without a sprite, the mesh stays empty.
        if (sprite) Build(sprite);
        mesh.Apply();
        return mesh;
    }

    /// <summary>Builds nine quads, or a single one for a sprite without borders.</summary>
    void Build(Sprite sprite)
    {
        var size = this.size == default ? sprite.Area.Size / sprite.PixelsPerUnit : this.size;
        var border = sprite.Border / sprite.PixelsPerUnit;
        // If the borders don't fit, all of them shrink by the same factor.
        var fit = Math.Min(1, Math.Min(size.X / Math.Max(border.X + border.Z, 1e-6f), size.Y / Math.Max(border.Y + border.W, 1e-6f)));
        // Borders of 0.6 + 0.6 units in a width of 0.9 give a factor of 0.75: each becomes 0.45,
        // and the middle column vanishes. The UVs keep the full border, so its picture is
        // squeezed, not cropped.
        border *= fit;

        var outer = sprite.OuterUV;
        var inner = sprite.InnerUV;
        Span<float> x = [0, border.X, size.X - border.Z, size.X], y = [0, border.Y, size.Y - border.W, size.Y];
        Span<float> u = [outer.X, inner.X, inner.Z, outer.Z], v = [outer.Y, inner.Y, inner.W, outer.W];
        var origin = size * sprite.Pivot;

        for (var row = 0; row < 4; row++)
            for (var column = 0; column < 4; column++)
            {
                // Flipping mirrors the positions about the pivot and keeps the UVs, which reverses
                // the winding of the triangles.
                var px = x[column] - origin.X;
                mesh.Vertices.Add(new()
                {
                    Position = new(flipX ? -px : px, y[row] - origin.Y, 0), Normal = new(0, 0, -1), Color = color,
                    UV0 = new(u[column], v[row]),
                });
            }

        for (var row = 0; row < 3; row++)
            for (var column = 0; column < 3; column++)
            {
                // Cells without area are skipped. Without borders, x is [0, 0, width, width], so
                // only the centre cell remains, with i = 5 and the triangles 5, 9, 10 and 10, 6,
                // 5.
                if (x[column + 1] <= x[column] || y[row + 1] <= y[row]) continue;
                var i = row * 4 + column;
                mesh.Indices.AddRange([i, i + 4, i + 5, i + 5, i + 1, i]);
            }
    }
}
