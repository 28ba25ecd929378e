namespace Kestrine.Game.UI.Animation.Custom;

public sealed class ChangeColorCustomAction : LerpCustomAction
{
    [Authored] Color from = Color.White, to = Color.White;
    [Authored] Image? image = null;

    public Color From { get => from; set => from = value; }
    public Color To { get => to; set => to = value; }

    protected override void Show(float progress) => image.TrySetColor(Color.Lerp(from, to, progress));
}
