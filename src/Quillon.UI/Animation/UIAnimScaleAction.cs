/*
 * Scales a target between its own scale and one derived from the setting. Cache computes both
 * ends, so it must run before Prepare sets the start and Perform adds the tween.
 */
using Vantor.Animation;

namespace Quillon.UI.Animation;

public sealed class UIAnimScaleAction : UIAnimMotionAction
{
    /// <summary>The setting is the scale, is added to the target's, or multiplies it.</summary>
    public enum ScaleModes { Absolute, Relative, Multiply }

    [Authored] public Vector3 Scale;
    [Authored] public ScaleModes ScaleMode;
    Vector3 _original, _start, _end;

    public override void Cache(ObjectActionMap resetMap)
    {
        if (Step.Target == null) return;
        _original = Step.TargetTransform.LocalScale;
        Register(resetMap, LocalScaleTag, () => Step.TargetTransform.LocalScale = _original);
        // This overwrites the field itself, so the mode stays Absolute in later calls.
        if (Direction == StepDirections.FromCurrent) ScaleMode = ScaleModes.Absolute;
        // Worked out per axis: an original of 2 and a setting of 3 give 5 for Relative, 6 for
        // Multiply and 3 for Absolute.
        var setting = ScaleMode switch { ScaleModes.Relative => _original + Scale, ScaleModes.Multiply => _original * Scale, _ => Scale };
        (_start, _end) = Direction == StepDirections.InFrom ? (setting, _original) : (_original, setting);
    }

    public override void Prepare(ObjectActionMap preparationMap)
    {
        if (Step.Target != null) Register(preparationMap, LocalScaleTag, () => Step.TargetTransform.LocalScale = _start);
    }

    public override void Perform(float time, TweenSequence sequence)
    {
        if (Step.Target != null) Insert(sequence, time, Step.TargetTransform.DOLocalScale(_end, Step.Duration), _start);
    }
}
