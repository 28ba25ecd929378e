namespace Quillon.UI.Animation.Actions;

/// <summary>Moves the target to another object's position, or from there to its own. The two objects can have different parents.</summary>
public sealed class UIAnimMoveToObjectAction : UIAnimPropertyAction<Vector3>
{
    [Authored] public SceneObject? TargetLocator = null;

    protected override string Tag => LocalPositionTag;
    protected override Vector3 Value { get => Step.Target!.Position; set => Step.Target!.Position = value; }
    protected override bool HasItsPlaces => TargetLocator != null;
    protected override Vector3 GetSetting(Vector3 original) => TargetLocator!.Position;
    protected override ValueTween<Vector3> Animate(Vector3 end, float duration) => Tweens.To(() => Value, p => Value = p, end, duration);

    public override bool ValidateAction(List<ValidationResult> results)
    {
        var isValid = base.ValidateAction(results);
        if (TargetLocator == null) results.Add(new(this, "Missing Target!", "This action requires a target.", Severities.Warning));
        return isValid;
    }
}
