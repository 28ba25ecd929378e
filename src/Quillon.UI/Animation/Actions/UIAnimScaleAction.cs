/*
 * Scales the target between its original local scale and one that GetSetting derives from it, with
 * the base class running the steps.
 */
namespace Quillon.UI.Animation.Actions;

public sealed class UIAnimScaleAction : UIAnimPropertyAction<Vector3>
{
    /// <summary>Whether the setting replaces the target's scale, is added to it, or multiplies it.</summary>
    public enum ScaleModes { Absolute, Relative, Multiply }

    [Authored] public Vector3 Scale;
    [Authored] public ScaleModes ScaleMode;

    protected override string Tag => LocalScaleTag;
    protected override Vector3 Value { get => Step.TargetTransform.LocalScale; set => Step.TargetTransform.LocalScale = value; }

    protected override void MakeAbsolute() => ScaleMode = ScaleModes.Absolute;

    /// <summary>
    /// On an axis with an original scale of 2, a setting of 0.5 gives 2.5 if relative, 1 if
    /// multiplied and 0.5 if absolute.
    /// </summary>
    protected override Vector3 GetSetting(Vector3 original) => ScaleMode switch
    {
        ScaleModes.Relative => original + Scale,
        ScaleModes.Multiply => original * Scale,
        _ => Scale,
    };

    protected override ValueTween<Vector3> Animate(Vector3 end, float duration) => Step.TargetTransform.DOLocalScale(end, duration);
}
