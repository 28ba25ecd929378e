namespace Quillon.UI.Lists;

/// <summary>A list with one row after another. Rows can have different sizes, which can change while they are shown.</summary>
public sealed class FlowListScroll : FlowBaseScroll
{
    [Authored] bool stretchToFillSideways;

    protected override void SetUpListItemRectTransform(UIRect rect)
    {
        var min = rect.AnchorMin;
        var max = rect.AnchorMax;
        var pivot = rect.Pivot;
        min[Axis] = StartAnchor;
        max[Axis] = StartAnchor;
        pivot[Axis] = StartAnchor;

        var across = 1 - Axis;
        if (stretchToFillSideways)
        {
            min[across] = 0;
            max[across] = 1;
            pivot[across] = 0.5f;
            var size = rect.SizeDelta;
            var position = rect.AnchoredPosition;
            size[across] = 0;
            position[across] = 0;
            rect.SizeDelta = size;
            rect.AnchoredPosition = position;
        }

        rect.AnchorMin = min;
        rect.AnchorMax = max;
        rect.Pivot = pivot;
    }
}
