/*
 * Fixes the animated property, its tag and its tween to the target's local position, which leaves
 * derived classes to choose the range through GetSetting or GetRange.
 */
namespace Quillon.UI.Animation.Actions;

/// <summary>Moves the target in the space of its parent.</summary>
public abstract class UIAnimPositionAction : UIAnimPropertyAction<Vector3>
{
    protected sealed override string Tag => LocalPositionTag;
    protected sealed override Vector3 Value
    {
        get => Step.TargetTransform.LocalPosition;
        set => Step.TargetTransform.LocalPosition = value;
    }

    protected sealed override ValueTween<Vector3> Animate(Vector3 end, float duration) => Step.TargetTransform.DOLocalMove(end, duration);
}
