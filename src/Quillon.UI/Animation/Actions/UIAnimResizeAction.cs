/*
 * Animates the size of a UI target, optionally in whole pixels. The base class takes the range
 * from GetRange, which snaps both ends, while Animate snaps the values in between. The original
 * size is kept unrounded, so a reset restores it exactly.
 */
namespace Quillon.UI.Animation.Actions;

public sealed class UIAnimResizeAction : UIAnimPropertyAction<Vector2>
{
    /// <summary>Whether the setting replaces the target's size, is added to it, or multiplies it.</summary>
    public enum ResizeModes { Absolute, Relative, Multiply }

    [Authored] public Vector2 Size;
    [Authored] public ResizeModes ResizeMode;
    /// <summary>Whether the size is rounded to whole pixels, even during the animation.</summary>
    [Authored] public bool PixelPerfect;

    protected override string Tag => SizeDeltaTag;

    protected override Vector2 Value
    {
        get => Step.TargetTransform.RectTransform!.SizeDelta;
        set => Step.TargetTransform.RectTransform!.SizeDelta = value;
    }

    /// <summary>
    /// Value needs a RectTransform, so other targets are turned away before it is read.
    /// </summary>
    protected override bool Find(SceneObject target) => Step.TargetTransform.IsUI;

    protected override void MakeAbsolute() => ResizeMode = ResizeModes.Absolute;

    /// <summary>
    /// From 100 by 40, a size of 2 by 0.5 gives 102 by 40.5 if relative, and 200 by 20 if
    /// multiplied.
    /// </summary>
    protected override Vector2 GetSetting(Vector2 original) => ResizeMode switch
    {
        ResizeModes.Relative => original + Size,
        ResizeModes.Multiply => original * Size,
        _ => Size,
    };

    protected override (Vector2 Start, Vector2 End) GetRange(Vector2 original)
    {
        var (start, end) = base.GetRange(original);
        return (Snap(start), Snap(end));
    }

    protected override ValueTween<Vector2> Animate(Vector2 end, float duration) =>
        Tweens.To(() => Value, size => Value = Snap(size), end, duration);

    Vector2 Snap(Vector2 size) => PixelPerfect ? Vector2.Round(size) : size;
}
