/*
 * Moves a target by an offset from the local position it has when Cache runs. Cache stores the end
 * points that Prepare and Perform use, so it must run first.
 */
using Vantor.Animation;

namespace Quillon.UI.Animation;

public sealed class UIAnimMoveRelativeAction : UIAnimMotionAction
{
    [Authored] public Vector3 Movement;
    /// <summary>
    /// With Movement.X at 100 and the target at 20, InFrom runs from 120 to 20, other directions
    /// from 20 to 120.
    /// </summary>
    Vector3 _original, _start, _end;

    public override void Cache(ObjectActionMap resetMap)
    {
        if (Step.Target == null) return;
        _original = Step.TargetTransform.LocalPosition;
        Register(resetMap, LocalPositionTag, () => Step.TargetTransform.LocalPosition = _original);
        (_start, _end) = Direction == StepDirections.InFrom ? (_original + Movement, _original) : (_original, _original + Movement);
    }

    public override void Prepare(ObjectActionMap preparationMap)
    {
        if (Step.Target != null) Register(preparationMap, LocalPositionTag, () => Step.TargetTransform.LocalPosition = _start);
    }

    public override void Perform(float time, TweenSequence sequence)
    {
        if (Step.Target != null) Insert(sequence, time, Step.TargetTransform.DOLocalMove(_end, Step.Duration), _start);
    }
}
