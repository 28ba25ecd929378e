namespace Vantor;

/// <summary>Converts rotations to and from angles in degrees around x, y and z, which are applied in the order z, x, y.</summary>
public static class Angles
{
    const float Degrees = 180 / MathF.PI;

    public static Quaternion ToRotation(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(degrees.Y / Degrees, degrees.X / Degrees, degrees.Z / Degrees);

    public static Vector3 FromRotation(Quaternion q)
    {
        var sinX = 2 * (q.X * q.W - q.Y * q.Z);
        // If the object looks straight up or down, turning about y is the same as turning about z: the whole turn is returned as y.
        if (MathF.Abs(sinX) > 0.99999f)
        {
            var y = MathF.Atan2(2 * (q.Y * q.W - q.X * q.Z), 1 - 2 * (q.Y * q.Y + q.Z * q.Z));
            return Wrap(new Vector3(MathF.CopySign(90, sinX), Degrees * y, 0));
        }
        return Wrap(Degrees * new Vector3(
            MathF.Asin(sinX),
            MathF.Atan2(2 * (q.X * q.Z + q.Y * q.W), 1 - 2 * (q.X * q.X + q.Y * q.Y)),
            MathF.Atan2(2 * (q.X * q.Y + q.Z * q.W), 1 - 2 * (q.X * q.X + q.Z * q.Z))));
    }

    /// <summary>
    /// Returns the rotation that looks along <paramref name="forward"/>, with its own up axis as close as possible to
    /// <paramref name="up"/>.
    /// </summary>
    public static Quaternion Look(Vector3 forward, Vector3 up)
    {
        if (forward == Vector3.Zero) return Quaternion.Identity;
        var z = Vector3.Normalize(forward);
        var x = Vector3.Cross(up, z);
        if (x.LengthSquared() < 1e-8f) x = Vector3.Cross(MathF.Abs(z.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY, z);
        x = Vector3.Normalize(x);
        var y = Vector3.Cross(z, x);
        return Quaternion.CreateFromRotationMatrix(new(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
    }

    static Vector3 Wrap(Vector3 v) => new(Wrap(v.X), Wrap(v.Y), Wrap(v.Z));
    static float Wrap(float f) => f < 0 ? f + 360 : f;
}
