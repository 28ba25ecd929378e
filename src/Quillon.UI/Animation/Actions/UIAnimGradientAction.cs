namespace Quillon.UI.Animation.Actions;

/// <summary>Takes the target's colour along a gradient.</summary>
public sealed class UIAnimGradientAction : UIAnimAction
{
    [Authored] public Gradient Gradient = new();
    [Authored] public EaseSettings Ease = new(Vantor.Animation.Ease.Linear);
    MaterialHelper? _helper;
    Color _original;

    public override void Cache(ObjectActionMap resetMap)
    {
        _helper = Step.Target == null ? null : PropertyHelperFactory.Create(Step.Target);
        if (_helper is not { HasColor: true }) return;
        _original = _helper.Color;
        Register(resetMap, ColorTag, () => _helper.Color = _original);
    }

    public override void Prepare(ObjectActionMap preparationMap)
    {
        if (_helper is { HasColor: true } && Step.Target != null)
            Register(preparationMap, ColorTag, () => _helper.Color = Gradient.Evaluate(0));
    }

    public override void Perform(float time, TweenSequence sequence)
    {
        if (_helper is not { HasColor: true } || Step.Target == null) return;
        sequence.Insert(time, SetStepSettings(_helper.DOGradient(Gradient, Step.Duration), Ease));
    }

    public override bool ValidateAction(List<ValidationResult> results)
    {
        if (Step.Target != null) WarnOfColorlessTarget(PropertyHelperFactory.Create(Step.Target), results);
        return true;
    }
}
