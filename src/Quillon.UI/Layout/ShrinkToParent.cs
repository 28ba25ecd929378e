namespace Quillon.UI.Layout;

/// <summary>Makes what its content has drawn out beyond its parent smaller as a whole: so all texts in it keep one size.</summary>
public sealed class ShrinkToParent : Component
{
    protected override void OnEnabled() => Shrink();
    protected override void OnRectChanged() => Shrink();

    void Shrink()
    {
        if (Object.Parent is not { Rect: { } parent } || Rect.Width <= 0 || Rect.Height <= 0) return;
        Object.LocalScale = new(Math.Min(1, Math.Min(parent.Width / Rect.Width, parent.Height / Rect.Height)));
    }
}
