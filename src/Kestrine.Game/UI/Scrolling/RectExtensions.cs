namespace Kestrine.Game.UI.Scrolling;

/// <summary>Positions of elements, for lists that scroll to them.</summary>
public static class RectExtensions
{
    /// <summary>Returns the centre of a rect whose pivot is in the middle, in the coordinates of its anchored position.</summary>
    public static Vector2 GetAnchoredCenter(this UIRect? rect) =>
        rect == null ? default : rect.AnchoredPosition + (new Vector2(0.5f) - (rect.AnchorMax - rect.AnchorMin) * 0.5f) * rect.Area.Size;

    /// <summary>The scroll position, from 0 at the bottom to 1, that puts a height of the content into the middle of the window.</summary>
    public static float GetVerticalLerpValForCentredChildPosition(this ScrollView? scrollRect, float targetYPos)
    {
        if (scrollRect == null || scrollRect.Content == null) return 0;
        var content = scrollRect.Content.Area;
        var half = (scrollRect.Viewport ? scrollRect.Viewport : scrollRect.Rect).Height / 2;
        float bottom = content.Min.Y + half, top = content.Min.Y + content.Size.Y - half;
        return top <= bottom ? 1 : Math.Clamp((targetYPos - bottom) / (top - bottom), 0, 1);
    }
}
