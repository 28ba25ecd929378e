namespace Vantor.Graphics;

/// <summary>The space that a camera sees.</summary>
readonly struct Frustum
{
    readonly Vector4 left, right, bottom, top, near, far;

    public Frustum(in Matrix4x4 m)
    {
        Vector4 x = new(m.M11, m.M21, m.M31, m.M41), y = new(m.M12, m.M22, m.M32, m.M42);
        Vector4 z = new(m.M13, m.M23, m.M33, m.M43), w = new(m.M14, m.M24, m.M34, m.M44);
        left = w + x;
        right = w - x;
        bottom = w + y;
        top = w - y;
        near = w + z;
        far = w - z;
    }

    public bool Touches(in Bounds b)
    {
        var center = new Vector4(b.Center, 1);
        var reach = new Vector4(b.Size / 2, 0);
        return Reaches(left, center, reach) && Reaches(right, center, reach) && Reaches(bottom, center, reach)
            && Reaches(top, center, reach) && Reaches(near, center, reach) && Reaches(far, center, reach);
    }

    static bool Reaches(Vector4 plane, Vector4 center, Vector4 reach) =>
        Vector4.Dot(plane, center) + Vector4.Dot(Vector4.Abs(plane), reach) >= 0;
}
