namespace Quillon.UI.Animation;

/// <summary>
/// A way from place to place that leaves the straight line by a curve: a height of 1 is as far aside as the places are apart.
/// </summary>
public static class BulgingPath
{
    public static Vector3 GetOffset(Vector3 way, float height) => new Vector3(-way.Y, way.X, way.Z) * height;

    /// <summary>The height at a moment, somewhere between two curves.</summary>
    public static float GetHeight(float progress, Curve curve, Curve other, float blend) =>
        blend == 0 ? curve.Evaluate(progress) : float.Lerp(curve.Evaluate(progress), other.Evaluate(progress), Math.Clamp(blend, 0, 1));
}
