namespace Vantor.UI;

/// <summary>Places children in rows of equal cells, from the top left. An incomplete last row is aligned like the whole grid.</summary>
public sealed class GridLayoutGroup : LayoutGroup
{
    Vector2 cellSize = new(100), spacing;
    int columns;

    [Authored] public Vector2 CellSize { get => cellSize; set => Set(ref cellSize, value); }
    [Authored] public Vector2 Spacing { get => spacing; set => Set(ref spacing, value); }
    /// <summary>The number of columns. If it is 0, there are as many as fit.</summary>
    [Authored] public int Columns { get => columns; set => Set(ref columns, Math.Max(0, value)); }

    float GetLength(int axis, int cells) => cells <= 0 ? 0 : cells * cellSize[axis] + (cells - 1) * spacing[axis];

    int GetColumns(int count)
    {
        if (columns > 0) return columns;
        var step = cellSize.X + spacing.X;
        if (step <= 0) return Math.Max(1, count);
        // This allows for rounding errors: otherwise, the last cell of a row that fits exactly could be moved to the next row.
        return Math.Max(1, (int)((Rect.Width - PaddingSum(0) + spacing.X + 0.001f) / step));
    }

    private protected override LayoutSize Measure(int axis, List<UIRect> children)
    {
        var padding = PaddingSum(axis);
        if (axis == 0)
        {
            var most = columns > 0 ? columns : (int)MathF.Ceiling(MathF.Sqrt(children.Count));
            return new(GetLength(0, columns > 0 ? columns : 1) + padding, GetLength(0, most) + padding, -1);
        }
        var columnCount = GetColumns(children.Count);
        var height = GetLength(1, (children.Count + columnCount - 1) / columnCount) + padding;
        return new(height, height, -1);
    }

    private protected override void Arrange(int axis, List<UIRect> children)
    {
        var columnCount = GetColumns(children.Count);
        var rows = (children.Count + columnCount - 1) / columnCount;
        for (var i = 0; i < children.Count; i++)
        {
            var cell = axis == 0 ? i % columnCount : i / columnCount;
            var cells = axis == 0 ? Math.Min(columnCount, children.Count - i + cell) : rows;
            children[i].PutInLayout(axis, GetStart(axis, GetLength(axis, cells)) + cell * (cellSize[axis] + spacing[axis]), cellSize[axis]);
        }
    }
}
