namespace Quillon.UI.Scenery;

/// <summary>The light that reaches a point from all directions, stored as nine coefficients for each of red, green and blue.</summary>
public sealed class SphericalHarmonics
{
    public const int Count = 9;

    readonly Vector3[] values = new Vector3[Count];

    /// <summary>Gets one of the nine coefficients, with its values for red, green and blue.</summary>
    public ref Vector3 this[int index] => ref values[index];

    public SphericalHarmonics AddAmbient(Color color)
    {
        values[0] += ToVector(color);
        return this;
    }

    /// <summary>Adds light from one direction. Surfaces that face it get all of it, and surfaces that face away get none.</summary>
    public SphericalHarmonics AddLight(Vector3 towardsLight, Color color)
    {
        var half = ToVector(color) / 2;
        var way = Vector3.Normalize(towardsLight);
        values[0] += half;
        values[1] += half * way.Y;
        values[2] += half * way.Z;
        values[3] += half * way.X;
        return this;
    }

    public void Add(SphericalHarmonics other, float weight)
    {
        for (var i = 0; i < Count; i++) values[i] += other.values[i] * weight;
    }

    /// <summary>Returns the light on a surface with this normal.</summary>
    public Vector3 Towards(Vector3 n) =>
        values[3] * n.X + values[1] * n.Y + values[2] * n.Z + values[0] - values[6]
            + values[4] * (n.X * n.Y) + values[5] * (n.Y * n.Z) + 3 * values[6] * (n.Z * n.Z) + values[7] * (n.Z * n.X)
            + values[8] * (n.X * n.X - n.Y * n.Y);

    static Vector3 ToVector(Color color) => new(color.R, color.G, color.B);
}

/// <summary>Defines the light at its position. Between several probes, nearer ones count more.</summary>
public sealed class LightProbe : Component
{
    const float Nearest = 1e-6f;

    [Authored] Color ambient;
    [Authored] Color lightColor;
    [Authored] Vector3 towardsLight = Vector3.UnitY;

    /// <summary>
    /// Returns the light at a point. The nearer a probe is, the more it counts. If there are no probes, there is no light.
    /// </summary>
    public static SphericalHarmonics Interpolate(LightProbe[] probes, Vector3 place)
    {
        SphericalHarmonics light = new();
        var weights = probes.Select(probe => 1 / Math.Max(Nearest, Vector3.DistanceSquared(probe.Object.Position, place))).ToArray();
        var sum = weights.Sum();
        foreach (var (i, probe) in probes.Index())
            light.Add(new SphericalHarmonics().AddAmbient(probe.ambient).AddLight(probe.towardsLight, probe.lightColor), weights[i] / sum);
        return light;
    }
}
