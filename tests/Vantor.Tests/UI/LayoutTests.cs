using System.Numerics;
using Vantor.UI;

namespace Vantor.Tests.UI;

public class LayoutTests : UIFixture
{
    LayoutElement AddElement(UIRect parent, Vector2 min, Vector2 preferred, Vector2 flexible)
    {
        var element = Add<LayoutElement>("Element", 0, 0, 50, 20, parent);
        (element.Min, element.Preferred, element.Flexible) = (min, preferred, flexible);
        return element;
    }

    static float[] Widths(UIRect rect) => [.. rect.Object.Children.Select(c => MathF.Round(c.Rect!.Width, 2))];

    [Theory]
    // There is space for less than the minimum sizes, for sizes between minimum and preferred, and for more than the preferred ones.
    [InlineData(50, new float[] { 40, 20 })]
    [InlineData(100, new float[] { 60, 30 })]
    [InlineData(130, new float[] { 80, 40 })]
    [InlineData(230, new float[] { 80, 140 })]
    public void A_row_gives_all_elements_their_minimum_size_before_their_preferred_size(float width, float[] expected)
    {
        var group = Add<HorizontalLayoutGroup>("Row", 0, 0, width, 50);
        (group.ControlWidth, group.Spacing) = (true, 10);
        AddElement(group.Rect, new(40, -1), new(80, -1), new(-1));
        AddElement(group.Rect, new(20, -1), new(40, -1), new(1, -1));
        Frames(1);
        Assert.Equal(expected, Widths(group.Rect));
    }

    [Fact]
    public void Children_that_keep_their_own_size_are_aligned_and_padded()
    {
        var group = Add<VerticalLayoutGroup>("Column", 0, 0, 200, 300);
        group.Padding = new(10, 20, 30, 40);
        group.Alignment = ChildAlignment.UpperRight;
        group.Spacing = 5;
        var a = Add("A", 0, 0, 50, 20, group.Rect);
        var b = Add("B", 0, 0, 60, 30, group.Rect);
        var ignored = Add<LayoutElement>("Ignored", 3, 4, 60, 30, group.Rect);
        ignored.IgnoreLayout = true;
        Frames(1);
        Assert.Equal(new(120, 240, 50, 20), a.ScreenArea);
        Assert.Equal(new(110, 205, 60, 30), b.ScreenArea);
        Assert.Equal(new(3, 4), ignored.Rect.AnchoredPosition);

        a.Object.Active = false;
        Frames(1);
        Assert.Equal(230, b.ScreenArea.Y);
        group.Enabled = false;
        a.Object.Active = true;
        Frames(1);
        Assert.Equal(230, b.ScreenArea.Y);
    }

    [Fact]
    public void A_list_grows_with_its_rows_and_rows_grow_with_their_content()
    {
        var list = Add<VerticalLayoutGroup>("List", 0, 0, 200, 10);
        (list.ControlWidth, list.ControlHeight, list.ExpandWidth) = (true, true, true);
        list.Object.Add<ContentFitter>().Vertical = FitMode.Preferred;
        var row = Add<HorizontalLayoutGroup>("Row", 0, 0, 10, 10, list.Rect);
        (row.ControlWidth, row.ControlHeight) = (true, true);
        row.Padding = new(5);
        var element = AddElement(row.Rect, new(-1), new(30, 40), new(-1));
        AddElement(list.Rect, new(-1), new(10, 100), new(-1));

        Layouts.RebuildNow(list.Rect);
        Assert.Equal(new(200, 150), list.Rect.Area.Size);
        Assert.Equal(new(200, 50), row.Rect.Area.Size);
        element.Preferred = new(30, 60);
        Frames(1);
        Assert.Equal(170, list.Rect.Height);
    }

    [Fact]
    public void A_grid_has_as_many_columns_as_fit_into_its_width()
    {
        var grid = Add<GridLayoutGroup>("Grid", 0, 0, 250, 300);
        (grid.CellSize, grid.Spacing) = (new(75, 40), new(10, 5));
        for (var i = 0; i < 4; i++) Add("Cell", 0, 0, 10, 10, grid.Rect);
        Frames(1);
        Assert.Equal(new(170, 260, 75, 40), grid.Object.Children[2].Rect!.ScreenArea);
        Assert.Equal(new(0, 215, 75, 40), grid.Object.Children[3].Rect!.ScreenArea);
        Assert.Equal(85, grid.PreferredSize(1));
        grid.Rect.Width = 200;
        Frames(1);
        Assert.Equal(new(0, 215, 75, 40), grid.Object.Children[2].Rect!.ScreenArea);
    }

    [Fact]
    public void The_last_row_of_a_grid_is_aligned_like_the_whole_grid()
    {
        var grid = Add<GridLayoutGroup>("Grid", 0, 0, 300, 300);
        (grid.CellSize, grid.Columns, grid.Alignment) = (new(100, 40), 2, ChildAlignment.UpperCenter);
        for (var i = 0; i < 3; i++) Add("Cell", 0, 0, 10, 10, grid.Rect);
        Frames(1);
        Assert.Equal([50, 150, 100], grid.Object.Children.Select(static cell => cell.Rect!.ScreenArea.X));
    }
}
