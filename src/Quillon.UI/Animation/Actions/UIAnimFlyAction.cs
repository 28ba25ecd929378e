namespace Quillon.UI.Animation.Actions;

/// <summary>Moves the target in from one side of the screen, or out to that side.</summary>
public sealed class UIAnimFlyAction : UIAnimPositionAction
{
    public enum FlyDirections { Left, Right, Up, Down, Forward, Back }

    static readonly Vector3[] TravelDirections = [-Vector3.UnitX, Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY, Vector3.UnitZ,
        -Vector3.UnitZ];

    [Authored] public FlyDirections Travel;
    [Authored] public float Distance = 2000;
    /// <summary>If set, the target flies to or from this object's position, instead of its own original position.</summary>
    [Authored] SceneObject? from = null;

    protected override Vector3 GetSetting(Vector3 original) => original + TravelDirections[(int)Travel] * Distance;
    protected override (Vector3 Start, Vector3 End) GetRange(Vector3 original) =>
        base.GetRange(from != null ? Step.TargetTransform.GetLocalPosition(from) : original);
}
