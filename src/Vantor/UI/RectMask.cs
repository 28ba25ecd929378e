namespace Vantor.UI;

/// <summary>Clips its children at the rectangle, which is cheaper than a <see cref="Mask"/>.</summary>
public sealed class RectMask : Component, ITouchFilter
{
    /// <summary>The padding at the left, bottom, right and top.</summary>
    [Authored] public Vector4 Padding;

    /// <summary>The next mask around this one. Set when the canvas searches its objects.</summary>
    internal RectMask? Outer;

    public bool Accepts(Vector2 screen) => Rect.ScreenToLocal(screen, out var local) && Window.Contains(local);

    internal Rect ScreenArea
    {
        get
        {
            var area = Rect.ToScreen(Window);
            return Outer ? area.Intersect(Outer.ScreenArea) : area;
        }
    }

    Rect Window
    {
        get
        {
            var area = Rect.Area;
            return new(
                area.X + Padding.X, area.Y + Padding.Y, Math.Max(0, area.Width - Padding.X - Padding.Z),
                Math.Max(0, area.Height - Padding.Y - Padding.W));
        }
    }

    protected override void OnEnabled() => Canvas.MarkOrder(Object);
    protected override void OnDisabled() => Canvas.MarkOrder(Object);
}
