namespace Quillon.UI.Lists;

/// <summary>A list with several items side by side in each line. The length of a line is that of its first item.</summary>
public sealed class FlowGridScroll : FlowBaseScroll
{
    /// <summary>Whether the number of items per line is calculated from their given size, so that as many as possible fit.</summary>
    [Authored] bool calculateItemsPerColumn;
    [Authored] float itemSize;
    [Authored] int itemsPerColumn;
    [Authored] float columnSpacing;
    int amountOfItemsPerColumn;

    /// <summary>The length of a line, in which several items are side by side.</summary>
    public float ColumnsSize => Window.Area.Size[Across];
    int Across => 1 - Axis;
    bool IsCalculated => calculateItemsPerColumn && itemSize > 0;
    protected override int ItemsPerLine => amountOfItemsPerColumn;

    protected override void OnCreated()
    {
        base.OnCreated();
        amountOfItemsPerColumn = IsCalculated ? Math.Max(1, (int)((ColumnsSize + columnSpacing) / itemSize)) : itemsPerColumn;
    }

    protected override void SetUpListItemRectTransform(UIRect rect)
    {
        // If the list scrolls vertically, the first item of a line is at the left. Otherwise, it is at the top.
        var corner = new Vector2(0, 1);
        corner[Axis] = StartAnchor;
        rect.Pivot = corner;
        rect.AnchorMax = corner;
        rect.AnchorMin = corner;
        if (IsCalculated) rect.SetSize(Across, itemSize);
    }

    protected override void PlaceInLine(UIRect rect, int indexInLine)
    {
        var at = rect.AnchoredPosition;
        at[Across] = indexInLine * (rect.Area.Size[Across] + columnSpacing) * (Across == 0 ? 1 : -1);
        rect.AnchoredPosition = at;
    }
}
