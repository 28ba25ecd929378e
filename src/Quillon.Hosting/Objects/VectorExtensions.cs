/*
 * Extension methods that replace, clear, round or turn the components of vectors, or pass them on
 * to Vector3's dot and cross products. Each takes its vector by value, so the caller's own
 * variable changes only if the result is assigned back to it.
 */
using System.Numerics;

namespace Quillon.Hosting.Objects;

/// <summary>Returns changed copies of vectors.</summary>
public static class VectorExtensions
{
    public static Vector3 NoX(this Vector3 v) => v with { X = 0 };
    public static Vector3 NoY(this Vector3 v) => v with { Y = 0 };
    public static Vector3 NoZ(this Vector3 v) => v with { Z = 0 };
    public static Vector2 NoX(this Vector2 v) => v with { X = 0 };
    public static Vector2 NoY(this Vector2 v) => v with { Y = 0 };

    public static Vector3 WithX(this Vector3 v, float x) => v with { X = x };
    public static Vector3 WithY(this Vector3 v, float y) => v with { Y = y };
    public static Vector3 WithZ(this Vector3 v, float z) => v with { Z = z };
    public static Vector2 WithX(this Vector2 v, float x) => v with { X = x };
    public static Vector2 WithY(this Vector2 v, float y) => v with { Y = y };

    public static float Dot(this Vector3 v, Vector3 other) => Vector3.Dot(v, other);
    public static Vector3 Cross(this Vector3 v, Vector3 other) => Vector3.Cross(v, other);

    /// <summary>Rotates the vector counter-clockwise.</summary>
    public static Vector2 Rotate(this Vector2 v, float angleRadians)
    {
        var (sin, cos) = MathF.SinCos(angleRadians);
        // With (1, 0) and a quarter turn, sin is 1 and cos about 0, so the result is about (0, 1):
        // the X axis turns towards the Y axis.
        return new(v.X * cos - v.Y * sin, v.X * sin + v.Y * cos);
    }

    /// <summary>
    /// Only X and Y pass through the 2D rotation. Z is carried over unchanged.
    /// </summary>
    public static Vector3 RotateInZ(this Vector3 v, float angleRadians) => new(new Vector2(v.X, v.Y).Rotate(angleRadians), v.Z);

    /// <summary>Rounds to whole numbers. Halves are rounded to the nearest even number.</summary>
    public static Vector3 Round(this Vector3 v) => new(MathF.Round(v.X), MathF.Round(v.Y), MathF.Round(v.Z));
    /// <summary>
    /// For example, (0.5, 1.5) becomes (0, 2).
    /// </summary>
    public static Vector2 Round(this Vector2 v) => new(MathF.Round(v.X), MathF.Round(v.Y));
}
