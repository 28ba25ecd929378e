namespace Quillon.UI.Lists;

public static class ScrollRectExt
{
    /// <summary>
    /// Returns the scroll position, from 0 to 1, at which a point of an item is in the middle of the view. The hotspot is 0 at the item's
    /// left edge, and 1 at its right edge.
    /// </summary>
    public static float GetNormalizedHorizontalScrollPositionFor(this ScrollView scrollRect, UIRect itemRect, float itemHotspot) =>
        GetPosition(scrollRect, itemRect, itemHotspot, 0);

    /// <summary>
    /// Returns the scroll position, from 0 at the bottom to 1 at the top, at which a point of an item is in the middle of the view. The
    /// hotspot is 0 at the item's lower edge, and 1 at its upper edge.
    /// </summary>
    public static float GetNormalizedVerticalScrollPositionFor(this ScrollView scrollRect, UIRect itemRect, float itemHotspot) =>
        GetPosition(scrollRect, itemRect, itemHotspot, 1);

    static float GetPosition(ScrollView scrollRect, UIRect itemRect, float itemHotspot, int axis)
    {
        var window = GetExtent(scrollRect.Viewport ? scrollRect.Viewport : scrollRect.Rect, axis);
        var content = GetExtent(scrollRect.Content!, axis);
        var item = GetExtent(itemRect, axis);
        var hidden = content.Max - content.Min - (window.Max - window.Min);
        if (hidden <= 0) return 0.5f;
        var target = float.Lerp(item.Min, item.Max, itemHotspot);
        return Math.Clamp((target - content.Min - (window.Max - window.Min) / 2) / hidden, 0, 1);
    }

    static (float Min, float Max) GetExtent(UIRect rect, int axis)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        rect.GetWorldCorners(corners);
        var min = corners[0][axis];
        var max = corners[0][axis];
        foreach (var corner in corners)
        {
            min = Math.Min(min, corner[axis]);
            max = Math.Max(max, corner[axis]);
        }
        return (min, max);
    }
}
