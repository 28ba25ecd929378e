/*
 * Blends an image's color from one value to another as the base class passes its progress to Show;
 * without an image, it does nothing.
 */
namespace Quillon.UI.Animation.Custom;

public sealed class ChangeColorCustomAction : LerpCustomAction
{
    [Authored] Color from = Color.White, to = Color.White;
    [Authored] Image? image = null;

    public Color From { get => from; set => from = value; }
    public Color To { get => to; set => to = value; }

    protected override void Show(float progress)
    {
        if (image) image.Color = Color.Lerp(from, to, progress);
    }
}
