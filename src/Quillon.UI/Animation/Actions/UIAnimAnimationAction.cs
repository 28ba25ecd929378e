/*
 * Drives the player's ClipTime with a tween instead of letting the clip run by itself. Cache must
 * come first, since it finds the player and picks the clip that Prepare and Perform use; without
 * either, they do nothing.
 */
namespace Quillon.UI.Animation.Actions;

/// <summary>Plays the target's clip, at such a speed that it takes as long as the step.</summary>
public sealed class UIAnimAnimationAction : UIAnimAction
{
    const string AnimationTag = "Animation";

    /// <summary>The clip to play. Null for the one that the target's ClipPlayer already has.</summary>
    [Authored] public Clip? AnimationClip = null;
    [Authored] public EaseSettings Ease = new(Vantor.Animation.Ease.Linear);

    ClipPlayer? player;
    Clip? original, clip;

    public override void Cache(ObjectActionMap resetMap)
    {
        player = Step.Target != null ? Step.Target.Get<ClipPlayer>() : null;
        if (player == null) return;
        original = player.Current;
        clip = AnimationClip != null ? AnimationClip : original;
        // The player owns the tag, not the target. If it had no clip before, the reset shows the
        // chosen clip at time 0.
        if (clip != null) Register(resetMap, AnimationTag, () => Show(original != null ? original : clip, 0), player);
    }

    public override void Prepare(ObjectActionMap preparationMap) => Show(clip, 0);

    public override void Perform(float time, TweenSequence sequence)
    {
        if (player == null || clip == null) return;
        // With linear easing, a clip of length 2 in a step of duration 0.5 plays at four times its
        // speed.
        var tween = Tweens.To(() => player.ClipTime, t => Show(clip, t), clip.Length, Step.Duration);
        tween.StartValue = 0;
        // The delay is added by SetStepSettings, so it mustn't be included in the time here.
        sequence.Insert(time, SetStepSettings(tween, Ease));
    }

    void Show(Clip? clip, float time)
    {
        if (player == null || clip == null) return;
        player.Current = clip;
        player.ClipTime = time;
    }

    public override bool ValidateAction(List<ValidationResult> results)
    {
        if (Step.Target == null || Step.Target.Get<ClipPlayer>() == null)
            results.Add(new(
                this, "Missing Animation", "This action requires an Animation component to function.", Severities.Warning, Step.Target,
                Step.Target == null ? null : () => Step.Target.Add<ClipPlayer>()));
        // A missing component is only a warning, so the action still counts as valid.
        return true;
    }
}
