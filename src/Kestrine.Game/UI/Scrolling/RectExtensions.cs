namespace Kestrine.Game.UI.Scrolling;

/// <summary>Positions of elements, for lists that scroll to them.</summary>
public static class RectExtensions
{
    /// <summary>Returns the centre of a rect relative to its anchor point. The rect's pivot must be in its lower left corner.</summary>
    public static Vector2 GetAnchoredCenter(this UIRect? rect) =>
        rect == null ? default : rect.AnchoredPosition + (new Vector2(0.5f) - (rect.AnchorMax - rect.AnchorMin) * 0.5f) * rect.Area.Size;

    /// <summary>
    /// Returns the scroll position, from 0 at the bottom to 1 at the top, at which the given position in the content is in the middle of
    /// the visible part.
    /// </summary>
    public static float GetVerticalLerpValForCentredChildPosition(this ScrollView? scrollRect, float targetYPos)
    {
        if (scrollRect == null || scrollRect.Content == null) return 0;
        var content = scrollRect.Content.Area;
        var half = (scrollRect.Viewport ? scrollRect.Viewport : scrollRect.Rect).Height / 2;
        float bottom = content.Min.Y + half, top = content.Min.Y + content.Size.Y - half;
        return top <= bottom ? 1 : Math.Clamp((targetYPos - bottom) / (top - bottom), 0, 1);
    }
}
