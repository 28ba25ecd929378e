/*
 * Stores a rectangle as a corner and size, but a box as center and size, and computes other
 * corners on demand.
 */
namespace Vantor;

/// <summary>A rectangle, in which y increases upwards.</summary>
public record struct Rect(float X, float Y, float Width, float Height)
{
    public readonly Vector2 Min => new(X, Y);
    public readonly Vector2 Max => new(X + Width, Y + Height);
    public readonly Vector2 Size => new(Width, Height);
    public readonly Vector2 Center => new(X + Width / 2, Y + Height / 2);
    public static Rect FromMinMax(Vector2 min, Vector2 max) => new(min.X, min.Y, max.X - min.X, max.Y - min.Y);
    /// <summary>
    /// Upper edges are outside, so a rectangle of zero width or height contains nothing.
    /// </summary>
    public readonly bool Contains(Vector2 p) => p.X >= X && p.X < X + Width && p.Y >= Y && p.Y < Y + Height;
    public readonly Rect Intersect(Rect o)
    {
        var min = Vector2.Max(Min, o.Min);
        // Without the outer Max, x ranges 0 to 2 and 5 to 6 would give width -3, not 0.
        return FromMinMax(min, Vector2.Max(min, Vector2.Min(Max, o.Max)));
    }
}

public record struct Bounds(Vector3 Center, Vector3 Size)
{
    public readonly Vector3 Min => Center - Size / 2;
    public readonly Vector3 Max => Center + Size / 2;
}
