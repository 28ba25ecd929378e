/*
 * Moves one chosen vector of the target's transform, while the derived class supplies the tween
 * through Animate. Cache stores the current value and registers an action that writes it back,
 * filed under the tag of that property. Perform later inserts the tween into the sequence, and
 * steps without a target are passed over in both.
 */
namespace Quillon.UI.Animation.Actions;

/// <summary>Swings the target's position, scale or rotation around its current value, and ends there.</summary>
public abstract class UIAnimSwingAction : UIAnimAction
{
    /// <summary>
    /// A new member needs its own case in the getter, the setter and the tag choice in Cache, since
    /// each falls back to position.
    /// </summary>
    public enum ControlTypes { Position, Scale, Rotation }

    [Authored] public ControlTypes Control;
    Vector3 original;

    protected Vector3 Value
    {
        get => Control switch
        {
            ControlTypes.Scale => Step.TargetTransform.LocalScale,
            ControlTypes.Rotation => Step.TargetTransform.LocalRotation,
            _ => Step.TargetTransform.LocalPosition,
        };
        set
        {
            switch (Control)
            {
                case ControlTypes.Scale: Step.TargetTransform.LocalScale = value; break;
                case ControlTypes.Rotation: Step.TargetTransform.LocalRotation = value; break;
                default: Step.TargetTransform.LocalPosition = value; break;
            }
        }
    }

    protected abstract Tween Animate(float duration);

    public override void Cache(ObjectActionMap resetMap)
    {
        if (Step.Target == null) return;
        original = Value;
        Register(
            resetMap,
            Control switch { ControlTypes.Scale => LocalScaleTag, ControlTypes.Rotation => LocalRotationTag, _ => LocalPositionTag },
            () => Value = original);
    }

    public override void Prepare(ObjectActionMap preparationMap) { }

    public override void Perform(float time, TweenSequence sequence)
    {
        if (Step.Target != null) sequence.Insert(time, Animate(Step.Duration));
    }
}
