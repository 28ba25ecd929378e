using System.Numerics;
using Quillon.UI.Lists;
using Vantor;
using Vantor.Templates;
using Vantor.Tests.UI;
using Vantor.UI;

namespace Quillon.UI.Tests.Lists;

public sealed class ScrollViewTests : UIFixture
{
    SceneObject Add(string content)
    {
        var made = Template.Parse("test/view", $"""<Template id="test/view" at="fill">{content}</Template>""").Instantiate(Canvas.Object);
        Frames(20);
        return made;
    }

    static void Swipe(Vector2 by, int frames)
    {
        var at = new Vector2(360, 600);
        Input.Inject(1, TouchPhase.Began, at);
        for (var i = 1; i <= frames; i++)
        {
            Frames();
            Input.Inject(1, TouchPhase.Moved, at + by * i / frames);
        }
        Frames();
        Input.Inject(1, TouchPhase.Ended, at + by);
        Frames();
    }

    [Theory]
    [InlineData(false, -300, 5, 1)] // a flick
    [InlineData(false, -300, 60, 0)]
    [InlineData(false, -700, 60, 1)]
    [InlineData(true, -900, 5, 2)] // with so much speed it would have come this far
    public void A_snapping_view_stops_only_at_pages(bool projects, float by, int frames, int page)
    {
        var list = Add($"""
            <Image/>
            <ScrollView content="#Pages" vertical="false"/>
            <ScrollRectSnap startScreen="0" numScreens="3" projectEnd="{(projects ? "true" : "false")}"/>
            <Object name="Pages" at="left" width="2160" pivot="0 0.5"/>
            """);
        var pages = list.Get<ScrollRectSnap>()!;
        Assert.Equal(0, pages.CurrentPage);
        Swipe(new Vector2(by, 0), frames);
        FramesUntil(() => !pages.IsTransitioning);
        Frames(2);
        Assert.Equal(page, pages.CurrentPage);
        Assert.Equal(page / 2f, list.Get<ScrollView>()!.NormalizedPosition.X, 1e-3f);
    }

    [Fact]
    public void A_view_with_pages_side_by_side_still_glides_up_and_down()
    {
        var list = Add("""
            <Image/>
            <ScrollView content="#Pages"/>
            <ScrollRectSnap startScreen="0" numScreens="3" snapInV="false"/>
            <Object name="Pages" at="top-left" size="2160 9000" pivot="0 1"/>
            """);
        Swipe(new Vector2(-300, 300), 5);
        var (pages, view) = (list.Get<ScrollRectSnap>()!, list.Get<ScrollView>()!);
        var released = view.NormalizedPosition.Y;
        FramesUntil(() => !pages.IsTransitioning && view.Velocity == Vector2.Zero);
        Assert.Equal(0.5f, view.NormalizedPosition.X, 1e-3f);
        Assert.True(view.NormalizedPosition.Y < released - 0.01f);
    }

    [Fact]
    public void A_horizontal_snap_continues_when_a_vertical_snap_starts()
    {
        var list = Add("""
            <ScrollView content="#Pages"/>
            <ScrollRectSnap startScreen="0" numScreens="3"/>
            <Object name="Pages" at="top-left" size="2160 9000" pivot="0 1"/>
            """);
        var (pages, view) = (list.Get<ScrollRectSnap>()!, list.Get<ScrollView>()!);
        pages.SnapTo(1, immediate: false);
        pages.LerpH = false;
        (pages.LerpH, pages.LerpV) = (true, true);
        FramesUntil(() => !pages.IsTransitioning);
        Assert.Equal(0, Vector2.Distance(new(0.5f), view.NormalizedPosition), 1e-3f);
    }

    [Fact]
    public void A_horizontal_snap_leaves_the_vertical_target_unchanged()
    {
        var list = Add("""
            <ScrollView content="#Pages"/>
            <ScrollRectSnap startScreen="1" numScreens="3" snapInV="false"/>
            <Object name="Pages" at="top-left" size="2160 9000" pivot="0 1"/>
            """);
        var pages = list.Get<ScrollRectSnap>()!;
        pages.LerpV = true;
        FramesUntil(() => !pages.IsTransitioning);
        Assert.Equal(0, Vector2.Distance(new(0.5f, 0), list.Get<ScrollView>()!.NormalizedPosition), 1e-3f);
    }

    [Fact]
    public void A_list_follows_the_finger_even_if_its_rows_grow_under_it()
    {
        var list = Add("""
            <Image/><MomentumListScrollRect content="#Rows" horizontal="false"/><MomentumListElement elementPrefab="#Row" gapPrefab="#Gap" scrollRect="#."/>
            <Object name="Rows" at="top" pivot="0.5 1"><VerticalLayoutGroup controlHeight="true"/><ContentFitter vertical="Preferred"/>
              <Object name="Row"><MomentumListItemElement/><LayoutElement preferred="-1 100"/></Object>
              <Object name="Gap"><MomentumListGapElement layoutElement="#."/><LayoutElement preferred="-1 20"/></Object>
            </Object>
            """);
        var rows = list.Get<MomentumListElement>()!;
        var content = rows.ScrollRect.Content!;
        Assert.Equal(MomentumListElement.NumTestElements * 120, content.Height, 1e-2f);
        List<MomentumListScrollRect.DragUpdate> updates = [];
        rows.ScrollRect.OnDragUpdate += updates.Add;

        Vector2 finger = new(540, 900);
        Input.Inject(1, TouchPhase.Began, finger);
        Frames(2);
        Move(60);
        rows.Gaps[0].Height = 220;
        Frames(2);
        var before = content.AnchoredPosition.Y;
        Move(30);
        Assert.Equal(before + 30, content.AnchoredPosition.Y, 1f);
        Input.Inject(1, TouchPhase.Ended, finger);
        Frames(1);
        Assert.Equal(30, updates.Max(static update => Math.Min(update.DragDelta, 30)));
        Assert.Single(updates.Select(static update => update.DragStart).Distinct());

        void Move(float by)
        {
            finger.Y += by;
            Input.Inject(1, TouchPhase.Moved, finger);
            Frames(2);
        }
    }
}
