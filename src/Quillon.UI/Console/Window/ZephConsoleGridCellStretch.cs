namespace Quillon.UI.Console.Window;

/// <summary>Fills the width of a grid with as many columns as fit.</summary>
public sealed class ZephConsoleGridCellStretch : Component
{
    [Authored] GridLayoutGroup? grid;
    [Authored] float minWidth;
    [Authored] int minColumns = 1, maxColumns = 3;

    float drawnWidth;

    protected override void OnStarted() => Stretch();
    protected override void OnRectChanged() => Stretch();

    void Stretch()
    {
        var width = Rect.Width;
        if (!grid || width == drawnWidth) return;
        drawnWidth = width;
        if (minWidth < 1) minWidth = Math.Max(1, grid.CellSize.X);
        var room = width - grid.Padding.X - grid.Padding.Z;
        var gap = grid.Spacing.X;
        var most = (int)MathF.Floor(room / (gap + minWidth));
        var columns = Math.Max(Math.Min(most, Math.Max(1, maxColumns)), Math.Max(1, minColumns));
        var cell = (room - gap * (columns - 1)) / columns;
        if (cell <= 0) return;
        grid.Columns = columns;
        grid.CellSize = grid.CellSize with { X = cell };
    }
}
