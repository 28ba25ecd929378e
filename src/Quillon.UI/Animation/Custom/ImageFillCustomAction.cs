/*
 * Fills an image from one amount to another. While the sequence plays, PerformAction goes through
 * SetFill, which notifies listeners; resetting and preparing only set the image.
 */
namespace Quillon.UI.Animation.Custom;

public sealed class ImageFillCustomAction : UIAnimCustomActionComponent
{
    [Authored] float from = 0, to = 1;
    [Authored] Image? image = null;

    public event Action<float>? OnFractionChanged;
    public float From { get => from; set => from = value; }
    public float To { get => to; set => to = value; }

    public override void ResetToCache() => PrepareState();

    /// <summary>Shows the animation's start without raising <see cref="OnFractionChanged"/>.</summary>
    public override void PrepareState()
    {
        if (image)
            image.FillAmount = from;
    }

    /// <summary>
    /// Clamped because an ease may overshoot: from 0 to 1, an eased value of 1.1 still fills to 1.
    /// </summary>
    public override void PerformAction(float easedValue) => SetFill(float.Lerp(from, to, Math.Clamp(easedValue, 0, 1)));

    public void SetFill(float amount)
    {
        if (image)
            image.FillAmount = amount;
        // Raised even without an image, so listeners can show the fraction on their own.
        OnFractionChanged?.Invoke(amount);
    }
}
