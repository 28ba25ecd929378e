namespace Quillon.UI.Layout;

/// <summary>Gives a grid as many columns as fit, and stretches their cells over the grid's whole width.</summary>
public sealed class LayoutGridCellStretch : Component
{
    /// <summary>The minimum width of a cell. If it is 0, the grid's own cell width is used.</summary>
    [Authored] float minWidth = 0;
    [Authored] int minColumns = 1, maxColumns = 3;

    GridLayoutGroup? grid;
    float drawnWidth;

    protected override void OnStarted() => Stretch();
    protected override void OnRectChanged() => Stretch();

    void Stretch()
    {
        if (!grid)
            grid = Object.Get<GridLayoutGroup>();
        if (!grid || Rect.Width == drawnWidth) return;
        drawnWidth = Rect.Width;
        if (minWidth < 1)
            minWidth = Math.Max(1, grid.CellSize.X);
        var space = drawnWidth - grid.Padding.X - grid.Padding.Z;
        var spacing = grid.Spacing.X;
        var columns = Math.Clamp(
            (int)(space / (spacing + minWidth)), Math.Max(1, minColumns), Math.Max(1, Math.Max(minColumns, maxColumns)));
        var width = (space - spacing * (columns - 1)) / columns;
        if (width <= 0) return;
        grid.Columns = columns;
        grid.CellSize = new(width, width * grid.CellSize.Y / grid.CellSize.X);
    }
}
