/*
 * Runs the target's colour through a whole gradient, so the original colour serves only the reset
 * and not the animation. Cache has to come first: it sets the helper and the original colour, and
 * without a coloured target Prepare and Perform do nothing.
 */
namespace Quillon.UI.Animation.Actions;

/// <summary>Animates the target's colour along a gradient.</summary>
public sealed class UIAnimGradientAction : UIAnimAction
{
    [Authored] public Gradient Gradient = new();
    [Authored] public EaseSettings Ease = new(Vantor.Animation.Ease.Linear);
    MaterialHelper? helper;
    Color original;

    public override void Cache(ObjectActionMap resetMap)
    {
        // A missing target also clears the helper of an earlier call.
        helper = Step.Target == null ? null : PropertyHelperFactory.Create(Step.Target);
        if (helper is not { HasColor: true }) return;
        original = helper.Color;
        Register(resetMap, ColorTag, () => helper.Color = original);
    }

    public override void Prepare(ObjectActionMap preparationMap)
    {
        if (helper is { HasColor: true } && Step.Target != null)
            Register(preparationMap, ColorTag, () => helper.Color = Gradient.Evaluate(0));
    }

    public override void Perform(float time, TweenSequence sequence)
    {
        // The target is checked again, as it may be gone since Cache.
        if (helper is not { HasColor: true } || Step.Target == null) return;
        sequence.Insert(time, SetStepSettings(helper.DOGradient(Gradient, Step.Duration), Ease));
    }

    public override bool ValidateAction(List<ValidationResult> results)
    {
        if (Step.Target != null) WarnOfColorlessTarget(PropertyHelperFactory.Create(Step.Target), results);
        return true;
    }
}
