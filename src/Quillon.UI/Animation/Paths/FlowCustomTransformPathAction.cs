using Quillon.UI.Flow;

namespace Quillon.UI.Animation.Paths;

/// <summary>Moves an object along a path through several nodes, which may move meanwhile.</summary>
public sealed class FlowCustomTransformPathAction : UIAnimCustomActionComponent
{
    /// <summary>Whether the path passes through all nodes (CatmullRom), or only bends towards the inner ones (Bezier).</summary>
    public enum CurveTypes { CatmullRom, Bezier }
    /// <summary>
    /// How the time is divided between the sections of the path: equally, by their straight length, or by their length along the curve.
    /// </summary>
    public enum DistanceCalculations { None, Cheap, Expensive }

    /// <summary>The object to move. Null for the component's own object.</summary>
    [Authored] SceneObject? target = null;
    [Authored] PathNode[] pathTargets = [];
    [Authored] bool respectRotation = false, respectRectSize = false, respectScale = false;
    [Authored] CurveTypes curveType = default;
    [Authored] DistanceCalculations distanceCalc = DistanceCalculations.Cheap;
    /// <summary>The number of parts into which each section is divided to measure its length along the curve.</summary>
    [Authored] int iterations = 10;

    PathNode.Placement original;
    // The end of each section, as a fraction of the whole path.
    float[] ends = [];
    Vector3[] controlPoints = [];

    public SceneObject Target => target != null ? target : Object;
    public UIRect? RectTarget => Target.Rect;
    public IReadOnlyList<PathNode> GetPathNodes() => pathTargets;

    /// <summary>Replaces a node's target. If no radius is given, the node keeps its own.</summary>
    public void SetPathTarget(int index, SceneObject? targetTransform, int? radius = null)
    {
        if (GetNode(index, radius) is { } node) node.SetTarget(targetTransform);
    }

    public void SetPathTarget(int index, string proxyIdentifier, int? radius = null)
    {
        if (GetNode(index, radius) is { } node) node.SetTarget(proxyIdentifier);
    }

    PathNode? GetNode(int index, int? radius)
    {
        if (index < 0 || index >= pathTargets.Length) return null;
        if (radius is { } value) pathTargets[index].SetRadius(value);
        return pathTargets[index];
    }

    public override void CacheValues()
    {
        var o = Target;
        original = new(o.Position, o.Rotation, o.LocalScale, o.Rect != null ? o.Rect.SizeDelta : default);
        foreach (var node in pathTargets) node.Cache();
        controlPoints = new Vector3[pathTargets.Length];
        MeasureStretches();
    }

    void MeasureStretches()
    {
        ends = new float[Math.Max(pathTargets.Length - 1, 0)];
        var total = 0f;
        for (var i = 0; i < ends.Length; i++) ends[i] = total += GetLength(i);
        for (var i = 0; i < ends.Length; i++) ends[i] = total > 0 ? ends[i] / total : (i + 1f) / ends.Length;
    }

    float GetLength(int stretch)
    {
        if (distanceCalc == DistanceCalculations.None || curveType == CurveTypes.Bezier) return 1;
        if (distanceCalc == DistanceCalculations.Cheap)
            return Vector3.Distance(pathTargets[stretch].GetPlacement().Position, pathTargets[stretch + 1].GetPlacement().Position);
        var length = 0f;
        for (var i = 0; i < iterations; i++)
            length += Vector3.Distance(GetPoint(stretch, (float)i / iterations), GetPoint(stretch, (i + 1f) / iterations));
        return length;
    }

    public override void ResetToCache() => Apply(original);

    public override void PrepareState()
    {
        if (pathTargets.Length > 0) Target.Position = pathTargets[0].GetPlacement().Position;
    }

    public override void PerformAction(float easedValue)
    {
        // A single node isn't a path, but the object still follows it.
        if (pathTargets.Length == 1) Apply(pathTargets[0].GetPlacement() with { Position = GetPoint(0) });
        if (ends.Length == 0) return;
        var stretch = 0;
        while (stretch < ends.Length - 1 && easedValue >= ends[stretch]) stretch++;
        var start = stretch == 0 ? 0 : ends[stretch - 1];
        var part = ends[stretch] > start ? (easedValue - start) / (ends[stretch] - start) : 1;

        var from = pathTargets[stretch].GetPlacement();
        var to = pathTargets[stretch + 1].GetPlacement();
        Apply(new(
            curveType == CurveTypes.Bezier ? GetDrawnPoint(easedValue) : GetPoint(stretch, part),
            Quaternion.Slerp(from.Rotation, to.Rotation, part),
            Vector3.Lerp(from.Scale, to.Scale, part),
            Vector2.Lerp(from.Size, to.Size, part)));
    }

    Vector3 GetPoint(int node)
    {
        var at = pathTargets[Math.Clamp(node, 0, pathTargets.Length - 1)];
        return at.GetPlacement().Position + at.Offset;
    }

    Vector3 GetPoint(int stretch, float part) =>
        CurveMaths.CatmullRom(GetPoint(stretch - 1), GetPoint(stretch), GetPoint(stretch + 1), GetPoint(stretch + 2), part);

    Vector3 GetDrawnPoint(float progress)
    {
        for (var i = 0; i < controlPoints.Length; i++) controlPoints[i] = GetPoint(i);
        return FlowCurveMaths.BezierInPlace(controlPoints, progress);
    }

    void Apply(in PathNode.Placement placement)
    {
        if (float.IsNaN(placement.Position.LengthSquared())) return;
        var o = Target;
        o.Position = placement.Position;
        if (respectRotation) o.Rotation = placement.Rotation;
        if (respectScale) o.LocalScale = placement.Scale;
        if (respectRectSize && o.Rect != null) o.Rect.SizeDelta = placement.Size;
    }
}
