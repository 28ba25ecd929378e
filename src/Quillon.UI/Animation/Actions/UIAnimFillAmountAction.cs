/*
 * Animates the fill amount through a helper that Find creates when the base class caches the step.
 * Without a fill amount, Find returns false and the step does nothing.
 */
namespace Quillon.UI.Animation.Actions;

/// <summary>Fills an image, or empties it.</summary>
public sealed class UIAnimFillAmountAction : UIAnimPropertyAction<float>
{
    /// <summary>
    /// With the default of 0, the image is emptied, or filled up from empty if the direction is
    /// InFrom.
    /// </summary>
    [Authored] float fillAmount = 0;
    MaterialHelper helper = null!;

    protected override string Tag => FillAmountTag;
    protected override float Value { get => helper.FillAmount; set => helper.FillAmount = value; }

    protected override bool Find(SceneObject target)
    {
        helper = PropertyHelperFactory.Create(target);
        return helper.HasFillAmount;
    }

    protected override float GetSetting(float original) => fillAmount;
    protected override ValueTween<float>? Animate(float end, float duration) => helper.DOFillAmount(end, duration);

    public override bool ValidateAction(List<ValidationResult> results)
    {
        if (!base.ValidateAction(results)) return false;
        // Only a warning, so the result stays true; the last argument adds the missing image.
        if (!PropertyHelperFactory.Create(Step.Target!).HasFillAmount)
            results.Add(new(
                this, "No Image!", "This action requires an Image Component.", Severities.Warning, Step.Target,
                () => Step.Target!.Add<Image>()));
        return true;
    }
}
