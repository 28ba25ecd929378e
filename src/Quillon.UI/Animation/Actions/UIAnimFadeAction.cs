/*
 * Fades the target between its original alpha and one worked out from the setting and the mode.
 * The base class calls Find from Cache, which sets the helper used by Value and Animate, and then
 * reads the range through GetSetting. Derived classes can supply another helper and decide when a
 * canvas group is needed.
 */
namespace Quillon.UI.Animation.Actions;

/// <summary>Animates the target's alpha: that of its canvas group if it has one, otherwise that of the component that draws it.</summary>
public class UIAnimFadeAction : UIAnimPropertyAction<float>
{
    /// <summary>Whether the setting replaces the target's alpha, is added to it, or multiplies it.</summary>
    public enum FadeModes { Absolute, Relative, Multiply }

    [Authored] public float Alpha;
    [Authored] public FadeModes FadeMode;
    MaterialHelper helper = null!;

    protected virtual MaterialHelper CreateHelper(SceneObject target) => PropertyHelperFactory.Create(target);

    protected sealed override string Tag => AlphaTag;
    protected sealed override float Value { get => helper.Alpha; set => helper.Alpha = value; }
    protected sealed override bool Find(SceneObject target)
    {
        helper = CreateHelper(target);
        return helper.HasAlpha;
    }

    /// <summary>
    /// Runs in Cache when the step starts from the current value, and overwrites the authored mode.
    /// </summary>
    protected sealed override void MakeAbsolute() => FadeMode = FadeModes.Absolute;

    /// <summary>
    /// From an original alpha of 0.8, a setting of 0.5 gives 1 if relative (1.3 is clamped) and 0.4
    /// if multiplied. An absolute setting isn't clamped.
    /// </summary>
    protected sealed override float GetSetting(float original) => FadeMode switch
    {
        FadeModes.Relative => Math.Clamp(original + Alpha, 0, 1),
        FadeModes.Multiply => Math.Clamp(original * Alpha, 0, 1),
        _ => Alpha,
    };

    protected sealed override ValueTween<float>? Animate(float end, float duration) => helper.DOFade(end, duration);

    protected virtual bool NeedsCanvasGroup(MaterialHelper helper) => helper.FadesWithoutChildren;

    public override bool ValidateAction(List<ValidationResult> results)
    {
        if (!base.ValidateAction(results)) return false;
        var helper = CreateHelper(Step.Target!);
        if (NeedsCanvasGroup(helper))
            results.Add(new(
                this, "Missing Canvas Group", "Without a canvas group, what hangs below the target doesn't fade.", Severities.Warning,
                Step.Target, () => Step.Target!.Add<CanvasGroup>()));
        // A target with alpha but no colour can still fade, so it is spared this warning.
        if (!helper.HasAlpha || helper.HasColor) WarnOfColorlessTarget(helper, results);
        return true;
    }
}
