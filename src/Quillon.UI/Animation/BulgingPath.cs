namespace Quillon.UI.Animation;

/// <summary>
/// A path between two points that bulges to one side, in the shape of a given curve. At a height of 1, the path is as far from the straight
/// line as the points are from each other.
/// </summary>
public static class BulgingPath
{
    public static Vector3 GetOffset(Vector3 way, float height) => new Vector3(-way.Y, way.X, way.Z) * height;

    /// <summary>Returns the height at a progress of 0 to 1, blended between two curves.</summary>
    public static float GetHeight(float progress, Curve curve, Curve other, float blend) =>
        blend == 0 ? curve.Evaluate(progress) : float.Lerp(curve.Evaluate(progress), other.Evaluate(progress), Math.Clamp(blend, 0, 1));
}
