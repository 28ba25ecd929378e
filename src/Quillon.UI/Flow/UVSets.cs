namespace Quillon.UI.Flow;

/// <summary>
/// How a sprite is placed on a bent shape. With <see cref="Rect"/>, the sprite isn't bent, and the shape cuts a part out of it.
/// </summary>
public enum UVSets { Normal = 0, Rotate90 = 1, Rotate180 = 2, Rotate270 = 3, FlipX = 4, FlipY = 5, Rect = 6 }

static class UVSetsExtensions
{
    /// <summary>Rotates or flips borders or UVs. They are given as left, bottom, right, top.</summary>
    public static Vector4 Turn(this UVSets set, Vector4 v) => set switch
    {
        UVSets.Rotate90 => new(v.Y, v.X, v.W, v.Z),
        UVSets.Rotate180 => new(v.Z, v.W, v.X, v.Y),
        UVSets.Rotate270 => new(v.Y, v.Z, v.W, v.X),
        UVSets.FlipX => new(v.Z, v.Y, v.X, v.W),
        UVSets.FlipY => new(v.X, v.W, v.Z, v.Y),
        _ => v,
    };

    /// <summary>
    /// Returns the point in the texture for a column and a row of a turned sprite. If the sprite is turned by 90° or 270°, the two are
    /// swapped.
    /// </summary>
    public static Vector2 Meet(this UVSets set, float column, float row) =>
        set is UVSets.Rotate90 or UVSets.Rotate270 ? new(row, column) : new(column, row);

    /// <summary>Returns the UV of a point on a bent shape. Its position is given as fractions of the shape's length and breadth.</summary>
    public static Vector2 Map(this UVSets set, Vector4 uv, float along, float across)
    {
        along = Math.Clamp(along, 0, 1);
        across = Math.Clamp(across, 0, 1);
        var (x, y) = set switch
        {
            UVSets.Rotate90 => (across, along),
            UVSets.Rotate180 => (1 - along, 1 - across),
            UVSets.Rotate270 => (1 - across, along),
            UVSets.FlipX => (1 - along, across),
            UVSets.FlipY => (along, 1 - across),
            _ => (along, across),
        };
        return new(float.Lerp(uv.X, uv.Z, x), float.Lerp(uv.Y, uv.W, y));
    }

    /// <summary>Returns the UV of a point on a sprite that covers an area of <paramref name="size"/> around the origin.</summary>
    public static Vector2 MapFlat(Vector4 uv, Vector2 point, Vector2 size) =>
        new((uv.X + uv.Z) / 2 + (uv.Z - uv.X) * (point.X / size.X), (uv.Y + uv.W) / 2 + (uv.W - uv.Y) * (point.Y / size.Y));
}
