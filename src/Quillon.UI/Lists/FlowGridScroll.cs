namespace Quillon.UI.Lists;

/// <summary>Several items side by side in each line. A line is as long as its first item.</summary>
public sealed class FlowGridScroll : FlowBaseScroll
{
    /// <summary>Puts as many items of the given size into a line as fit, instead of the given number.</summary>
    [Authored] bool calculateItemsPerColumn;
    [Authored] float itemSize;
    [Authored] int itemsPerColumn;
    [Authored] float columnSpacing;
    int amountOfItemsPerColumn;

    bool IsCalculated => calculateItemsPerColumn && itemSize > 0;
    protected override int ItemsPerLine => amountOfItemsPerColumn;

    protected override void OnCreated()
    {
        base.OnCreated();
        var across = Window.Area.Size[1 - Axis];
        amountOfItemsPerColumn = IsCalculated ? Math.Max(1, (int)((across + columnSpacing) / itemSize)) : itemsPerColumn;
    }

    protected override void SetUpListItemRectTransform(UIRect rect, int indexInLine)
    {
        // From the left, or from the top.
        var across = 1 - Axis;
        var corner = new Vector2(0, 1);
        corner[Axis] = StartAnchor;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = corner;
        if (IsCalculated)
        {
            var size = rect.SizeDelta;
            size[across] = itemSize;
            rect.SizeDelta = size;
        }
        var at = rect.AnchoredPosition;
        at[across] = indexInLine * (rect.Area.Size[across] + columnSpacing) * (across == 0 ? 1 : -1);
        rect.AnchoredPosition = at;
    }
}
