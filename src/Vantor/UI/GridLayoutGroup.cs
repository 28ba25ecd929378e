namespace Vantor.UI;

/// <summary>Children in rows of equal cells, from the top left.</summary>
public sealed class GridLayoutGroup : LayoutGroup
{
    Vector2 _cellSize = new(100), _spacing;
    int _columns;

    [Authored] public Vector2 CellSize { get => _cellSize; set => Set(ref _cellSize, value); }
    [Authored] public Vector2 Spacing { get => _spacing; set => Set(ref _spacing, value); }
    /// <summary>0 fits as many columns as there is room for.</summary>
    [Authored] public int Columns { get => _columns; set => Set(ref _columns, Math.Max(0, value)); }

    float GetLength(int axis, int cells) => cells <= 0 ? 0 : cells * _cellSize[axis] + (cells - 1) * _spacing[axis];

    int GetColumns(int count)
    {
        if (_columns > 0) return _columns;
        var step = _cellSize.X + _spacing.X;
        if (step <= 0) return Math.Max(1, count);
        // A hair more than the room, or a row that fits exactly would break.
        return Math.Max(1, (int)((Rect.Width - PaddingSum(0) + _spacing.X + 0.001f) / step));
    }

    private protected override LayoutSize Measure(int axis, List<UIRect> children)
    {
        var padding = PaddingSum(axis);
        if (axis == 0)
        {
            var most = _columns > 0 ? _columns : (int)MathF.Ceiling(MathF.Sqrt(children.Count));
            return new(GetLength(0, _columns > 0 ? _columns : 1) + padding, GetLength(0, most) + padding, -1);
        }
        var columns = GetColumns(children.Count);
        var height = GetLength(1, (children.Count + columns - 1) / columns) + padding;
        return new(height, height, -1);
    }

    private protected override void Arrange(int axis, List<UIRect> children)
    {
        var columns = GetColumns(children.Count);
        var cells = axis == 0 ? Math.Min(columns, children.Count) : (children.Count + columns - 1) / columns;
        var start = GetStart(axis, GetLength(axis, cells));
        for (var i = 0; i < children.Count; i++)
        {
            var cell = axis == 0 ? i % columns : i / columns;
            children[i].PutInLayout(axis, start + cell * (_cellSize[axis] + _spacing[axis]), _cellSize[axis]);
        }
    }
}
