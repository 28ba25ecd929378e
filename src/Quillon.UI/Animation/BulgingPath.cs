namespace Quillon.UI.Animation;

/// <summary>
/// A path between two points that bulges to one side, as a curve says. At a height of 1, it is as far aside as the points are apart.
/// </summary>
public static class BulgingPath
{
    public static Vector3 GetOffset(Vector3 way, float height) => new Vector3(-way.Y, way.X, way.Z) * height;

    /// <summary>Returns the height at a progress of 0 to 1, blended between two curves.</summary>
    public static float GetHeight(float progress, Curve curve, Curve other, float blend) =>
        blend == 0 ? curve.Evaluate(progress) : float.Lerp(curve.Evaluate(progress), other.Evaluate(progress), Math.Clamp(blend, 0, 1));
}
