namespace Kestrine.Screens.Tutorials;

/// <summary>Keeps a speech bubble above or below its target, so that its arrow points at the target.</summary>
public sealed class UiElementVerticalTracker : Component
{
    [Authored] UIRect? contentRect = null;
    [Authored] UIRect arrow = null!;
    /// <summary>How far the bubble may extend beyond the left and right edges of the canvas.</summary>
    [Authored] int edgeSize = 0;
    /// <summary>Whether the arrow is turned if the bubble is above its target. By default, the arrow points up.</summary>
    [Authored] bool flipArrow = false;
    /// <summary>
    /// A height, measured from the middle of the canvas. If the target is lower than this, the bubble is placed above it.
    /// </summary>
    [Authored] int pointDownIfYBelow = -150;
    [Authored] bool continuousTracking = true;

    UIRect? target;

    public Vector2 Offset { get; set; }
    public FtueBubbleArrowDirection ArrowDirection { get; set; }

    /// <param name="widthOverride">The bubble's width. If 0, its width doesn't change.</param>
    public void StartTracking(UIRect targetRect, Vector2 offset, int widthOverride)
    {
        target = targetRect;
        Offset = offset;
        Enabled = true;
        if (widthOverride > 0 && contentRect) contentRect.Width = widthOverride;
    }

    protected override void OnLateUpdate()
    {
        arrow.Object.Active = target;
        if (!contentRect) return;
        var parent = contentRect.Object.Parent;
        if (!target || !parent || parent.Rect is not { } canvas) return;

        var onScreen = target.ScreenArea;
        if (!canvas.ScreenToLocal(onScreen.Min, out var min) || !canvas.ScreenToLocal(onScreen.Max, out var max)) return;
        var middle = (min + max) / 2 + Offset;
        var half = canvas.Width / 2;
        var pointsDown = ArrowDirection == FtueBubbleArrowDirection.Down || ArrowDirection != FtueBubbleArrowDirection.Up
            && middle.Y < pointDownIfYBelow;
        var shift = Math.Clamp(middle.X / half, -1, 1) * edgeSize;

        contentRect.Pivot = new(Math.Clamp(middle.X / canvas.Width + 0.5f, 0, 1), pointsDown ? 0 : 1);
        contentRect.AnchoredPosition = new(middle.X + shift, Offset.Y + (pointsDown ? max.Y : min.Y));

        // The arrow is placed at the edge of the bubble that faces the target, at the horizontal position of the target's middle.
        arrow.AnchorMax = contentRect.Pivot;
        arrow.AnchorMin = contentRect.Pivot;
        arrow.AnchoredPosition = new(-shift, 0);
        if (flipArrow) arrow.Object.LocalAngles = new(0, 0, pointsDown ? 180 : 0);

        if (!continuousTracking) Enabled = false;
    }
}
