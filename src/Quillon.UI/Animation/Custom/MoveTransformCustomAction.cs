/*
 * Places the target by interpolating each axis of its local position on its own: x and y through
 * their curves, z straight from the eased value. The start is the authored one and is not read
 * from the target, so caching, preparing and resetting all put the target at it.
 */
namespace Quillon.UI.Animation.Custom;

/// <summary>Moves the target between two local positions, with separate curves for x and y.</summary>
public sealed class MoveTransformCustomAction : UIAnimCustomActionComponent
{
    [Authored] Vector3 from = default, to = default;
    [Authored] Curve XCurve = new(new(0, 0), new CurveKey(1, 1));
    [Authored] Curve YCurve = new(new(0, 0), new CurveKey(1, 1));
    [Authored] SceneObject? target = null;

    public Vector3 From { get => from; set => from = value; }
    public Vector3 To { get => to; set => to = value; }
    public SceneObject? Target { get => target; set => target = value; }

    public void Setup(Vector3 from, Vector3 to, SceneObject? target)
    {
        this.from = from;
        this.to = to;
        this.target = target;
    }

    public override void CacheValues() => Place(from);
    public override void ResetToCache() => Place(from);
    public override void PrepareState() => Place(from);

    /// <summary>
    /// Clamping the curves' results cuts off overshoot: from x 10 to 30, a result of 0.25 gives 15,
    /// and 1.2 gives 30.
    /// </summary>
    public override void PerformAction(float easedValue) => Place(new(
        float.Lerp(from.X, to.X, Math.Clamp(XCurve.Evaluate(easedValue), 0, 1)),
        float.Lerp(from.Y, to.Y, Math.Clamp(YCurve.Evaluate(easedValue), 0, 1)),
        float.Lerp(from.Z, to.Z, Math.Clamp(easedValue, 0, 1))));

    void Place(Vector3 position)
    {
        if (target)
            target.LocalPosition = position;
    }
}
