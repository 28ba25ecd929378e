namespace Quillon.UI.Lists;

/// <summary>One row after another. They may differ in size, and change it while they are shown.</summary>
public sealed class FlowListScroll : FlowBaseScroll
{
    [Authored] bool stretchToFillSideways;

    protected override void SetUpListItemRectTransform(UIRect rect)
    {
        var (min, max, pivot) = (rect.AnchorMin, rect.AnchorMax, rect.Pivot);
        min[Axis] = max[Axis] = pivot[Axis] = StartAnchor;
        var across = 1 - Axis;
        if (stretchToFillSideways)
        {
            (min[across], max[across], pivot[across]) = (0, 1, 0.5f);
            var (size, position) = (rect.SizeDelta, rect.AnchoredPosition);
            size[across] = position[across] = 0;
            (rect.SizeDelta, rect.AnchoredPosition) = (size, position);
        }
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (min, max, pivot);
    }
}
