namespace Quillon.UI.Animation.Actions;

public sealed class UIAnimRotateAction : UIAnimPropertyAction<Vector3>
{
    /// <summary>
    /// Whether the target turns to the given angles, taking the shorter way, or by the given angles, which may be several full turns.
    /// </summary>
    public enum RotationModes { Absolute, Relative }

    /// <summary>The angles in degrees.</summary>
    [Authored] public Vector3 Rotation;
    [Authored] public RotationModes RotationMode;

    bool IsRelative => RotationMode == RotationModes.Relative;

    protected override string Tag => LocalRotationTag;
    protected override Vector3 Value { get => Step.TargetTransform.LocalRotation; set => Step.TargetTransform.LocalRotation = value; }

    protected override void MakeAbsolute() => RotationMode = RotationModes.Absolute;

    protected override Vector3 GetSetting(Vector3 original)
    {
        if (!IsRelative) return Rotation;
        return Direction == StepDirections.InFrom ? original - Rotation : original + Rotation;
    }

    protected override ValueTween<Vector3> Animate(Vector3 end, float duration) =>
        IsRelative ? Tweens.To(() => Value, angles => Value = angles, end, duration) : Step.TargetTransform.DOLocalRotate(end, duration);
}
