namespace Quillon.UI.Layout;

/// <summary>Scales its object down if its content has made it larger than the parent. All texts in it are scaled equally.</summary>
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
