/*
 * Runs scrolling lists, grids and a list builder frame by frame and checks which rows exist, what
 * they show and where they are. AddList instantiates a list in a viewport of 400 by 600, attaches
 * a Filler that supplies strings as data, and lets a first frame pass so that rows appear. It also
 * stores the filler and the content rectangle in fields, which the tests then use to change data
 * or to scroll. Shown and PlaceOf read the result back. Data changes reach the list only after a
 * call such as SetDirty or RebuildContent, while a changed scroll position needs a frame.
 */
using System.Numerics;
using Quillon.UI.Lists;
using Quillon.UI.Pools;
using Vantor;
using Vantor.UI;

namespace Quillon.UI.Tests.Lists;

public sealed class FlowListTests : EngineTest
{
    /// <summary>
    /// Listeners goes up when the row subscribes and down when it unsubscribes, so it is 1 for a
    /// row in use and 0 for a released one. A 2 would reveal a double subscription.
    /// </summary>
    sealed class Row : BaseListItem<string>
    {
        public int Refreshes, Listeners;
        public override void Refresh() => Refreshes++;
        protected override void AddListeners() => Listeners++;
        protected override void RemoveListeners() => Listeners--;
    }

    sealed class Filler : BaseListFiller<Row>
    {
        public List<string> Data = [];
        /// <summary>
        /// Rows are 100 long unless a test says otherwise, which keeps the expected positions
        /// simple: row i starts at i * 100.
        /// </summary>
        public Func<int, float> Size = _ => 100;
        /// <summary>
        /// Axis selects the dimension that Size sets, 0 for width and 1 for height. Delta is how
        /// many places the items have moved in the data since the last update, and a test has to
        /// set it before SetDirty.
        /// </summary>
        public int Axis = 1, Delta;
        public Row Template { set => prefab = value; }
        public GameObjectPool Pool { set => pool = value; }
        public int CopiesPerFrame { set => copiesPerFrame = value; }
        protected override int GetItemCount() => Data.Count;
        public override int GetIndexDeltaAfterUpdate(int index) => Delta;
        /// <summary>
        /// The texts "broken" and "hidden" trigger special cases. Both come after the config and
        /// size are set, so a failing row is already half filled when the exception leaves the
        /// method.
        /// </summary>
        protected override void FillItem(int index, Row item)
        {
            item.Config = Data[index];
            item.Rect.SetSize(Axis, Size(index));
            if (Data[index] == "broken") throw new InvalidOperationException("broken");
            if (Data[index] == "hidden") item.Object.Active = false;
        }
    }

    /// <summary>
    /// Both fields belong to the list that AddList created last.
    /// </summary>
    Filler filler = null!;
    UIRect content = null!;

    /// <summary>Adds a list with a viewport of 400 by 600.</summary>
    T AddList<T>(int count, string fields = "", Func<int, float>? size = null, GameObjectPool? pool = null,
        int copiesPerFrame = 0) where T : Component
    {
        var template = Vantor.Templates.Template.Parse("list", $"""
            <Template id="list" size="400 600">
              <{typeof(T).Name} content="#Content" {fields}/>
              <Object name="Content" at="fill"><Object name="Row" size="100 100"/></Object>
            </Template>
            """);
        var list = template.Instantiate(null, o =>
        {
            this.content = o.Find("Content")!.Rect!;
            // The template row lives inside the list's own content, so each list has a different
            // prefab.
            var row = this.content.Object.Find("Row")!.Add<Row>();
            filler = o.Add<Filler>(f =>
            {
                f.Template = row;
                f.Data = [.. Enumerable.Range(0, count).Select(i => $"{i}")];
                if (size is not null) f.Size = size;
                if (pool is not null) f.Pool = pool;
                f.CopiesPerFrame = copiesPerFrame;
            });
        }).Get<T>()!;
        // The first rows appear in this frame. With copiesPerFrame set to 2, a list therefore has
        // two rows when it is returned, and with 0 it has all visible ones.
        Frames();
        return list;
    }

    [Fact]
    public void The_other_rows_still_appear_after_a_row_could_not_be_filled()
    {
        var list = AddList<FlowListScroll>(20);
        Scroll(150);
        filler.Data[7] = "broken";
        // At position 150 rows 1 to 7 are visible, so the refresh reaches the broken one. The
        // later scroll to 300 must then show 3 to 8 without a gap or a duplicate.
        Assert.Throws<InvalidOperationException>(() => list.RefreshContent());
        filler.Data[7] = "7";
        Scroll(150);
        Assert.Equal("3 4 5 6 7 8", Shown(list));
    }

    static string Shown(FlowBaseScroll list) =>
        string.Join(' ', Enumerable.Range(0, list.GetVisibleListItemCount()).Select(i => ((Row)list.GetVisibleItemAtIndex(i)!).Config));

    /// <summary>Returns a row's distance from the viewport's start.</summary>
    static float PlaceOf(FlowBaseScroll list, int index)
    {
        // Rows lie below the content's origin at negative Y, so row 3 at -300 with a content
        // position of 150 is 150 from the top. This works for vertical lists that aren't flipped.
        // A row that isn't visible gives NaN, which matches no expected number.
        for (var i = 0; i < list.GetVisibleListItemCount(); i++)
        {
            if (list.GetVisibleItemAtIndex(i) is { } item && item.Index == index)
                return -item.RectTransform.AnchoredPosition.Y - list.ContentPosition;
        }
        return float.NaN;
    }

    void Scroll(float by)
    {
        // Moves the content directly, as a drag would, and then gives the list a frame to react.
        // Positive values lead to later rows.
        content.AnchoredPosition += new Vector2(0, by);
        Frames();
    }

    [Fact]
    public void A_list_creates_objects_only_for_visible_rows_and_reuses_them()
    {
        var list = AddList<FlowListScroll>(10_000, """spacing="10" padding="0 0 20 30" """);
        Assert.Equal("0 1 2 3 4 5", Shown(list));
        // Each row takes 100 plus a spacing of 10, except that no spacing follows the last one,
        // and the padding adds 20 + 30.
        Assert.Equal(10_000 * 110 - 10 + 50, list.ContentSize);
        Scroll(500_000);
        Scroll(55);
        var rows = content.Object.Children.Count;
        // Every third step goes back, so rows are recycled at both ends. The viewport touches six
        // or seven rows at a time, and the number of objects must stay near that however far the
        // list scrolls.
        for (var i = 0; i < 100; i++) Scroll(i % 3 == 0 ? -70 : 130);
        Assert.InRange(content.Object.Children.Count, 7, Math.Max(rows, 9));
        Assert.Equal(
            20 + list.CalculateLowestVisibleIndex() * 110 - list.ContentPosition, PlaceOf(list, list.CalculateLowestVisibleIndex()), 1f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void A_hidden_row_leaves_no_gap(int hidden)
    {
        var list = AddList<FlowListScroll>(100);
        filler.Data[hidden] = "hidden";
        list.RebuildContent();
        Frames();
        // Row 3 would start at 300, but one of the rows before it takes no space. For the same
        // reason seven indices, 0 to 6, fit into the 600 of the viewport.
        Assert.Equal(200, PlaceOf(list, 3));
        Assert.Equal(6, list.CalculateHighestVisibleIndex());
        Assert.Equal(9_900, list.ContentSize);
    }

    [Fact]
    public void A_list_can_be_filled_over_several_frames_but_is_refreshed_within_one_frame()
    {
        var list = AddList<FlowListScroll>(100, copiesPerFrame: 2);
        Assert.Equal("0 1", Shown(list));
        Frames();
        Assert.Equal("0 1 2 3", Shown(list));
        Frames();
        Assert.Equal("0 1 2 3 4 5", Shown(list));
        list.GoToListItem(50);
        // No frame passes after the jump, so all six rows must come from the call itself despite
        // the limit of two copies per frame. The same goes for the sorting below.
        Assert.Equal("50 51 52 53 54 55", Shown(list));
        filler.Sort(static (a, b) => b.CompareTo(a));
        Assert.Equal(6, list.GetVisibleListItemCount());
    }

    [Fact]
    public void All_items_of_a_grid_appear_even_if_they_are_created_over_several_frames()
    {
        var grid = AddList<FlowGridScroll>(10, """itemsPerColumn="4" """, copiesPerFrame: 1);
        // One item is created per frame, so ten items need ten frames.
        Frames(10);
        Assert.Equal("0 1 2 3 4 5 6 7 8 9", Shown(grid));
    }

    [Fact]
    public void A_short_list_gets_all_its_rows_even_if_that_takes_several_frames()
    {
        var list = AddList<ListBuilder>(5, copiesPerFrame: 2);
        // Two rows came with the first frame, and two more frames add the remaining three.
        Frames(2);
        Assert.Equal(5, list.Items.Count);
        filler.Data.RemoveRange(3, 2);
        filler.SetDirty();
        Assert.Equal(["0", "1", "2"], list.Items.Select(row => ((Row)row).Config));
    }

    [Fact]
    public void Rows_of_different_sizes_have_no_gaps_and_visible_rows_never_jump()
    {
        // The sizes vary from 40 to 129. Multiplication and remainder have equal precedence and
        // run from left to right, so this is 40 + (i * 37) % 90.
        var list = AddList<FlowListScroll>(200, """spacing="10" """, i => 40 + i * 37 % 90);
        list.GoToListItem(100);
        Assert.Equal(0, PlaceOf(list, 100), 0.1f);
        // Scrolls up, over rows that haven't been shown yet.
        for (var i = 0; i < 60; i++)
        {
            var index = list.CalculateLowestVisibleIndex();
            var before = PlaceOf(list, index);
            Scroll(-35);
            // Scrolling up by 35 must move the row down by exactly 35, even if rows of unexpected
            // sizes were added before it.
            Assert.Equal(before + 35, PlaceOf(list, index), 0.1f);
            // The next row starts after this one's size and the spacing, and the 50 combines the
            // base size of 40 with the spacing of 10.
            for (var k = index; k < list.CalculateHighestVisibleIndex(); k++)
                Assert.Equal(PlaceOf(list, k) + 50 + k * 37 % 90, PlaceOf(list, k + 1), 0.1f);
        }
        list.GoToStart();
        Assert.Equal((0, 0), (list.ContentPosition, PlaceOf(list, 0)));
        list.GoToEnd();
        // The last row is 40 + 73 = 113 high, so it starts at 487 when its end meets the end of
        // the viewport.
        Assert.Equal(600 - (40 + 199 * 37 % 90), PlaceOf(list, 199), 0.1f);
        Assert.True(list.IsAtEnd());
    }

    [Theory]
    [InlineData("Vertical")]
    [InlineData("Horizontal")]
    public void A_short_list_with_a_flipped_direction_returns_to_its_start_after_a_fling(string direction)
    {
        var list = AddList<FlowListScroll>(3, $"""scrollDir="{direction}" flipFillDirection="true" """);
        Frames(60);
        Assert.Equal(Vector2.Zero, content.AnchoredPosition);
        // Three rows take only 300 of the viewport, so there is nowhere to scroll to. The velocity
        // has both components so that it acts on either direction.
        list.Velocity = new(300, -300);
        Frames(120);
        Assert.Equal(0, list.ContentPosition, 0.1f);
    }

    /// <summary>A list's rows are copies of a row within the list, so no other list can use them.</summary>
    [Fact]
    public void A_destroyed_list_removes_its_rows_from_a_shared_pool()
    {
        GameObjectPool shared = new();
        for (var i = 0; i < 3; i++)
        {
            var list = AddList<FlowListScroll>(50, pool: shared);
            Scroll(500);
            // A pool left over from the previous round would make this fail, which is why the
            // steps are repeated.
            Assert.Single(shared.PrefabPools);
            list.Object.Destroy();
            Frames(2);
            Assert.Empty(shared.PrefabPools);
            Assert.Empty(shared.SleptContainer.Children);
        }
    }

    [Fact]
    public void Rows_inserted_before_the_visible_ones_do_not_move_them()
    {
        var list = AddList<FlowListScroll>(50);
        Scroll(1030);
        Assert.Equal(-30, PlaceOf(list, 10));
        filler.Data.InsertRange(0, ["new", "newer"]);
        // Tells the list that its items moved by two places. Row 10 at -30 thus becomes row 12 at
        // the same place and still shows the text "10".
        filler.Delta = 2;
        filler.SetDirty();
        Assert.Equal(-30, PlaceOf(list, 12));
        Assert.StartsWith("10 11", Shown(list));
        filler.Delta = 0;
        // Of the 52 items only the first three remain, so the old scroll position lies far beyond
        // the new end.
        filler.Data.RemoveRange(3, 49);
        filler.SetDirty();
        Assert.Equal("new newer 0", Shown(list));
        filler.Data.Clear();
        filler.SetDirty();
        Assert.Equal(("", 0), (Shown(list), list.ContentSize));
    }

    [Fact]
    public void A_list_that_jumps_away_and_back_in_one_frame_keeps_its_rows()
    {
        var list = AddList<FlowListScroll>(50);
        Scroll(1030);
        list.GoToListItem(14);
        // No frame passes between the jump to 1400 and this return to 1030, so the list has to
        // cope with both moves at once.
        Scroll(1030 - list.ContentPosition);
        Assert.Equal("10 11 12 13 14 15 16", Shown(list));
    }

    [Fact]
    public void A_list_stays_at_its_end_when_it_is_refilled()
    {
        // The list guesses the size of all rows from the first visible one, but the last one is larger.
        var list = AddList<FlowListScroll>(20, size: index => index == 19 ? 180 : 100);
        list.GoToEnd();
        filler.SetDirty();
        Assert.Equal(0, list.SpaceAfterEnd);
        // The end of the last row must meet the end of the viewport, with its real size of 180
        // rather than the guessed 100.
        Assert.Equal(600 - 180, PlaceOf(list, 19));
    }

    [Fact]
    public void A_row_that_grows_moves_the_rows_after_it()
    {
        var list = AddList<FlowListScroll>(50);
        list.GetVisibleItemAtIndex(2)!.RectTransform.Height = 130;
        // The new height takes effect without a frame: row 3 moves from 300 to 330, and the
        // content grows from 5000 to 5030.
        Assert.Equal((200, 330, 5030), (PlaceOf(list, 2), PlaceOf(list, 3), list.ContentSize));
        list.GetVisibleItemAtIndex(2)!.RectTransform.Height = 10;
        // With row 2 only 10 high, row 6 now starts at 510 and is visible, but it is created in
        // the next frame.
        Frames();
        Assert.Equal("0 1 2 3 4 5 6", Shown(list));
    }

    [Fact]
    public void An_automatic_scroll_ends_at_the_given_row_and_blocks_touches_until_then()
    {
        var list = AddList<FlowListScroll>(1000);
        list.ScrollToListItem(500, FlowBaseScroll.ListAnchor.Middle, FlowBaseScroll.ItemAnchor.Middle, scrollDelta: 500);
        Frames(10);
        Assert.True(list.IsAutoScrolling);
        Assert.False(list.CanScroll);
        Frames(25);
        Assert.False(list.IsAutoScrolling);
        // A row of 100 centred in a viewport of 600 has 250 before it.
        Assert.Equal(250, PlaceOf(list, 500), 0.1f);
    }

    /// <summary>
    /// Padding and rows add up to 20 + 2000 + 30, so the last possible position is 2050 - 600 =
    /// 1450. At 1420 the last row ends exactly at the end of the viewport and the padding after it
    /// stays hidden. Likewise, 20 hides the padding before the first row and 0 shows it.
    /// </summary>
    [Theory]
    [InlineData(false, 0, 0, 0, 20), InlineData(true, 0, 0, 0, 0), InlineData(false, 0, 0, 2, 20)]
    [InlineData(false, 19, 2, 2, 1420), InlineData(true, 19, 2, 2, 1450), InlineData(false, 19, 2, 0, 1450)]
    public void A_jump_to_the_first_or_last_row_shows_that_row_completely(
        bool withPadding, int index, int listAnchor, int itemAnchor, float position)
    {
        var list = AddList<FlowListScroll>(20, $"""padding="0 0 20 30" lineUpSnapWithPadding="{(withPadding ? "true" : "false")}" """);
        // Starts away from both ends, so that the second jump really has to move the list.
        list.GoToListItem(10);
        list.GoToListItem(index, (FlowBaseScroll.ListAnchor)listAnchor, (FlowBaseScroll.ItemAnchor)itemAnchor);
        Assert.Equal(position, list.ContentPosition);
    }

    [Fact]
    public void A_jump_to_the_first_row_stops_at_the_start_even_if_jumps_may_go_beyond_the_ends()
    {
        var list = AddList<FlowListScroll>(20, "adjustScrollTargetsAtBoundaries=\"false\"");
        list.GoToListItem(10);
        // Centring the first row would need a position of -250, which the list must not take even
        // with this setting.
        list.GoToListItem(0, FlowBaseScroll.ListAnchor.Middle, FlowBaseScroll.ItemAnchor.Middle);
        Assert.Equal(0, list.ContentPosition);
    }

    [Fact]
    public void A_list_that_was_flung_stops_exactly_at_a_row()
    {
        var list = AddList<FlowListScroll>(100, """snapType="SnapToStart" """);
        list.Velocity = new(0, 900);
        Frames(300);
        Assert.Equal(Vector2.Zero, list.Velocity);
        // Rules out that the list never moved, since 0 is also a multiple of the row size.
        Assert.NotEqual(0, list.ContentPosition);
        Assert.Equal(0, list.ContentPosition % 100, 0.1f);
    }

    [Fact]
    public void The_last_line_of_a_grid_may_have_fewer_items_than_the_others()
    {
        var grid = AddList<FlowGridScroll>(10, """itemsPerColumn="4" columnSpacing="5" spacing="20" """);
        Assert.Equal("0 1 2 3 4 5 6 7 8 9", Shown(grid));
        // Ten items in lines of four make three lines of 100 with a spacing of 20 between them.
        // Item 9 is the second in the third line, so it is at x = 100 + 5 and y = -2 * 120.
        Assert.Equal(3 * 120 - 20, grid.ContentSize);
        Assert.Equal(new Vector2(105, -240), grid.GetVisibleItemAtIndex(9)!.RectTransform.AnchoredPosition);
    }

    [Fact]
    public void A_grid_places_its_items_by_the_widths_that_they_get_when_filled()
    {
        // The grid starts empty so that the axis can be changed before an item is filled. The
        // third item is then at 2 * (60 + 5) = 130, whereas the template's width of 100 would put
        // it at 210.
        var grid = AddList<FlowGridScroll>(0, """itemsPerColumn="3" columnSpacing="5" """, _ => 60);
        (filler.Axis, filler.Data) = (0, ["a", "b", "c"]);
        filler.SetDirty();
        Assert.Equal(130, grid.GetVisibleItemAtIndex(2)!.RectTransform.AnchoredPosition.X);
    }

    [Fact]
    public void A_list_is_rebuilt_after_all_rows_were_removed_but_not_while_it_shows_only_a_gap()
    {
        var list = AddList<FlowListScroll>(50, """spacing="1000" """);
        // Rows are 1100 apart, so the viewport from 1300 to 1900 lies between row 1, which ends at
        // 1200, and row 2 at 2200. Having no visible row is normal here and must not reset the
        // list, unlike after ReturnAllToPool.
        Scroll(1300);
        Scroll(10);
        Assert.Equal(1310, list.ContentPosition);
        list.ReturnAllToPool();
        Scroll(10);
        Assert.Equal(("0", 0), (Shown(list), list.ContentPosition));
    }

    [Theory]
    [InlineData("""scrollDir="Vertical" """, 0, -100)]
    [InlineData("""scrollDir="Vertical" flipFillDirection="true" """, 0, 100)]
    [InlineData("""scrollDir="Horizontal" """, 100, 0)]
    [InlineData("""scrollDir="Horizontal" flipFillDirection="true" """, -100, 0)]
    public void Rows_are_placed_in_order_in_every_direction(string fields, float x, float y)
    {
        var list = AddList<FlowListScroll>(40, fields);
        Assert.Equal(new Vector2(x, y), list.GetVisibleItemAtIndex(1)!.RectTransform.AnchoredPosition);
        list.GoToListItem(20);
        // The content position counts along the fill direction, so it is 20 * 100 in all four
        // cases, whatever the sign of the row coordinates.
        Assert.Equal((20, 2000), (list.CalculateLowestVisibleIndex(), list.ContentPosition));
    }

    [Fact]
    public void Filters_and_sorting_determine_which_items_the_rows_show()
    {
        var list = AddList<FlowListScroll>(10);
        Func<int, bool> isEven = i => i % 2 == 0;
        filler.Filter(true, isEven);
        // Each text equals its index in the data, so the rows reveal which data index they were
        // filled with.
        Assert.Equal("0 2 4 6 8", Shown(list));
        filler.Sort((a, b) => b.CompareTo(a));
        // Sorting keeps the filter in place, so the odd items don't return.
        Assert.Equal("8 6 4 2 0", Shown(list));
        var row = (Row)list.GetVisibleItemAtIndex(0)!;
        // The row has been filled several times by now but must still be subscribed only once.
        Assert.Equal(1, row.Listeners);
        filler.Filter(true, _ => false);
        // A row that is no longer needed loses its config and listeners and is deactivated.
        Assert.Equal((null, 0, false), (row.Config, row.Listeners, row.Object.Active));
    }
}
