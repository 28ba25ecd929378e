/*
 * Inserts a tween that changes nothing, so that the step fills its duration in the sequence with
 * nothing to reset or prepare.
 */
namespace Quillon.UI.Animation.Actions;

/// <summary>Does nothing for the step's duration.</summary>
public sealed class UIAnimWaitAction : UIAnimAction
{
    public override void Cache(ObjectActionMap resetMap) { }
    public override void Prepare(ObjectActionMap preparationMap) { }
    public override void Perform(float time, TweenSequence sequence) =>
        sequence.Insert(time, SetStepSettings(Tweens.To(static () => 0f, static _ => { }, 1, Step.Duration), Ease.InOutQuad));
}
