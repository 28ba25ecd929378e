namespace Quillon.UI.Animation.Actions;

/// <summary>Takes the target's colour along a gradient.</summary>
public sealed class UIAnimGradientAction : UIAnimAction
{
    [Authored] public Gradient Gradient = new();
    [Authored] public EaseSettings Ease = new(Vantor.Animation.Ease.Linear);
    MaterialHelper? _helper;
    Color _original;
    float _progress;

    public override void Cache(ObjectActionMap resetMap)
    {
        _helper = Step.Target == null ? null : PropertyHelperFactory.Create(Step.Target);
        if (_helper is not { HasColor: true }) return;
        _original = _helper.Color;
        Register(resetMap, ColorTag, () => _helper.Color = _original);
    }

    public override void Prepare(ObjectActionMap preparationMap)
    {
        if (_helper is { HasColor: true } && Step.Target != null) Register(preparationMap, ColorTag, () => Show(0));
    }

    public override void Perform(float time, TweenSequence sequence)
    {
        if (_helper is not { HasColor: true } || Step.Target == null) return;
        var tween = Tweens.To(() => _progress, Show, 1, Step.Duration);
        tween.StartValue = 0;
        sequence.Insert(time, SetStepSettings(tween, Ease));
    }

    void Show(float progress)
    {
        _progress = progress;
        _helper!.Color = Gradient.Evaluate(progress);
    }

    public override bool ValidateAction(List<ValidationResult> results)
    {
        if (Step.Target != null) WarnOfColorlessTarget(PropertyHelperFactory.Create(Step.Target), results);
        return true;
    }
}
