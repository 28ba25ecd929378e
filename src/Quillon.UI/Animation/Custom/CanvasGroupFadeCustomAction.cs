/*
 * Fades a canvas group by interpolating its alpha from one value to another, with the clamped
 * progress that the base class passes to Show.
 */
namespace Quillon.UI.Animation.Custom;

public sealed class CanvasGroupFadeCustomAction : LerpCustomAction
{
    [Authored] float from = 0, to = 1;
    [Authored] CanvasGroup? canvasGroup = null;

    public float From { get => from; set => from = value; }
    public float To { get => to; set => to = value; }
    public CanvasGroup? CanvasGroup { set => canvasGroup = value; }

    protected override void Show(float progress)
    {
        if (canvasGroup)
            canvasGroup.Alpha = float.Lerp(from, to, progress);
    }
}
