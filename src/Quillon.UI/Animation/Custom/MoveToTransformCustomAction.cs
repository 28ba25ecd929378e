namespace Quillon.UI.Animation.Custom;

/// <summary>Moves the target from one marker to another, with separate curves for x and y.</summary>
public sealed class MoveToTransformCustomAction : MarkerCustomAction
{
    [Authored] Curve XCurve = Curve.Linear(0, 0, 1, 1);
    [Authored] Curve YCurve = Curve.Linear(0, 0, 1, 1);

    protected override Vector3 RestingPlace => PosFrom;

    protected override Vector3 GetPosition(float progress) =>
        PosFrom + (PosTo - PosFrom) * new Vector3(XCurve.Evaluate(progress), YCurve.Evaluate(progress), progress);
}
