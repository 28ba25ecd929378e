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

    /// <summary>The room that a line has.</summary>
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
        // The items of a line start at the left, or at the top.
        var corner = new Vector2(0, 1);
        corner[Axis] = StartAnchor;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = corner;
        if (IsCalculated) rect.SetSize(Across, itemSize);
    }

    protected override void PlaceInLine(UIRect rect, int indexInLine)
    {
        var at = rect.AnchoredPosition;
        at[Across] = indexInLine * (rect.Area.Size[Across] + columnSpacing) * (Across == 0 ? 1 : -1);
        rect.AnchoredPosition = at;
    }
}
