namespace Quillon.UI.Animation.Actions;

/// <summary>Runs the target's clip through the step, however long the clip is.</summary>
public sealed class UIAnimAnimationAction : UIAnimAction
{
    const string AnimationTag = "Animation";

    /// <summary>The player's current one unless set.</summary>
    [Authored] public Clip? AnimationClip = null;
    [Authored] public EaseSettings Ease = new(Vantor.Animation.Ease.Linear);

    ClipPlayer? _player;
    Clip? _original, _clip;

    public override void Cache(ObjectActionMap resetMap)
    {
        _player = Step.Target != null ? Step.Target.Get<ClipPlayer>() : null;
        if (_player == null) return;
        _original = _player.Current;
        _clip = AnimationClip != null ? AnimationClip : _original;
        if (_clip != null) Register(resetMap, AnimationTag, () => Show(_original != null ? _original : _clip, 0), _player);
    }

    public override void Prepare(ObjectActionMap preparationMap) => Show(_clip, 0);

    public override void Perform(float time, TweenSequence sequence)
    {
        if (_player == null || _clip == null) return;
        var tween = Tweens.To(() => _player.ClipTime, t => Show(_clip, t), _clip.Length, Step.Duration);
        tween.StartValue = 0;
        sequence.Insert(time, SetStepSettings(tween, Ease));
    }

    void Show(Clip? clip, float time)
    {
        if (_player == null || clip == null) return;
        _player.Current = clip;
        _player.ClipTime = time;
    }

    public override bool ValidateAction(List<ValidationResult> results)
    {
        if (Step.Target == null || Step.Target.Get<ClipPlayer>() == null)
            results.Add(new(
                this, "Missing Animation", "This action requires an Animation component to function.", Severities.Warning, Step.Target,
                Step.Target == null ? null : () => Step.Target.Add<ClipPlayer>()));
        return true;
    }
}
