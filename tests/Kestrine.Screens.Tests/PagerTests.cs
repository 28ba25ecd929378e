/*
 * Turns the pages of a horizontal pager by buttons, calls and injected fingers, and checks which
 * page is current and when it is reported. The constructor builds three pages of 1080 each,
 * collects the reported pages in a list and lets some frames pass. Swipe moves one finger, a frame
 * for each step, and returns when that pager rests. Tests that need another layout put it on the
 * same layer with Add, and have to wait for the pager in it themselves.
 */
using Kestrine.Game.UI.Scrolling;

namespace Kestrine.Screens.Tests;

public sealed class PagerTests : IDisposable
{
    readonly Stage stage = new();
    readonly HorizontalScrollSnap pager;
    /// <summary>
    /// Holds repeated reports too. Tests that compare the whole list clear it first, because
    /// opening the pager has already reported page 0.
    /// </summary>
    readonly List<int> centred = [];

    public PagerTests()
    {
        // Names count from 1 but page numbers from 0, so the object "3" with offset 2160 is page
        // 2.
        var template = Template.Parse("test/pager", """
            <Template id="test/pager" at="fill">
              <Image/>
              <ScrollView content="#Pages" vertical="false"/>
              <HorizontalScrollSnap NextButton="#Next" PrevButton="#Back"/>
              <Object name="Next"><Button/></Object><Object name="Back"><UIButton/></Object>
              <Object name="Pages" at="left" width="3240" pivot="0 0.5">
                <Object name="1" at="left" width="1080"/><Object name="2" at="left" width="1080" offset="1080 0"/><Object name="3" at="left" width="1080" offset="2160 0"/>
              </Object>
            </Template>
            """);
        pager = stage.Factory.InstantiateFromPrefab<HorizontalScrollSnap>(template.Original, stage.Canvas.TopLayer.Object)!;
        // Subscribed before the first frames run, so that the report of the opening page isn't
        // missed.
        pager.OnScreenCentered += centred.Add;
        stage.Frames(3);
    }

    public void Dispose() => stage.Dispose();

    SceneObject Add(string content)
    {
        var made = Template.Parse("test/pages", $"""<Template id="test/pages" at="fill">{content}</Template>""")
            .Instantiate(stage.Canvas.TopLayer.Object);
        // Gives the new objects time to be laid out before a test measures or touches them.
        stage.Frames(5);
        return made;
    }

    void Swipe(float by, int frames) => Swipe(new Vector2(by, 0), frames);

    /// <summary>
    /// The number of frames sets the speed: 300 in 5 frames is 60 a frame, in 60 frames just 5.
    /// </summary>
    void Swipe(Vector2 by, int frames)
    {
        var at = new Vector2(540, 900);
        Input.Inject(1, TouchPhase.Began, at);
        for (var i = 1; i <= frames; i++)
        {
            stage.Frames();
            // Step i lies at i/frames of the way, so the last step is where the finger is lifted
            // and the end adds no movement.
            Input.Inject(1, TouchPhase.Moved, at + by * i / frames);
        }
        stage.Frames();
        Input.Inject(1, TouchPhase.Ended, at + by);
        stage.Frames();
        Assert.True(stage.Until(() => !pager.Scrolling));
    }

    [Fact]
    public void The_page_can_be_turned_with_a_Button_or_a_UIButton()
    {
        pager.Object.Find("Next")!.Get<Button>()!.OnSubmit();
        Assert.True(stage.Until(() => pager.CurrentScreen == 1));
        pager.Object.Find("Back")!.Get<UIButton>()!.OnTapped();
        Assert.True(stage.Until(() => pager.CurrentScreen == 0));
    }

    [Fact]
    public void A_quick_swipe_turns_one_page_and_a_slow_swipe_ends_at_the_nearest_page()
    {
        // The opening page may be reported more than once, so repeats are ignored here.
        Assert.Equal([0], centred.Distinct());
        centred.Clear();
        // 300 is less than half of the width of 1080, so page 0 is still the nearest. Only the
        // speed turns the page, and the same distance in 60 frames below leaves the pager where it
        // is.
        Swipe(-300, 5);
        Assert.Equal(1, pager.CurrentScreen);
        Swipe(-300, 60);
        Assert.Equal(1, pager.CurrentScreen);
        // 700 is more than half a page, so even a slow swipe ends at the next one.
        Swipe(-700, 60);
        Assert.Equal(2, pager.CurrentScreen);
        // There is no page after this one, so even a quick swipe stays. The four swipes give the
        // pairs 0 and 1, 1 and 1, 1 and 2, 2 and 2 in the list below.
        Swipe(-300, 5);
        // The pager reports a page when a finger starts to drag, and when scrolling stops.
        Assert.Equal([0, 1, 1, 1, 1, 2, 2, 2], centred);
        // A number below the range leads to the first page, and without a frame in between.
        pager.SetScreen(-4);
        Assert.Equal(0, pager.CurrentScreen);
    }

    [Fact]
    public void The_current_page_changes_only_when_scrolling_has_finished()
    {
        centred.Clear();
        // On the first page this does nothing: it neither scrolls nor reports a page.
        pager.PreviousScreen();
        Assert.False(pager.Scrolling);
        pager.NextScreen();
        Assert.Equal((0, true), (pager.CurrentScreen, pager.Scrolling));
        Assert.True(stage.Until(() => !pager.Scrolling));
        Assert.Equal([1], centred);
    }

    /// <summary>The last case hides the pager itself, with all its pages.</summary>
    [Theory]
    [InlineData(1, "Pages/3"), InlineData(0, "Pages/3", "Pages/2", "Pages/1"), InlineData(2, "")]
    public void The_pager_stops_scrolling_even_if_the_requested_page_is_hidden_meanwhile(int page, params string[] gone)
    {
        // Two frames later the pager is still on its way to page 2. Without page 3 it ends at page
        // 1, without any page at 0, and if the pager itself is hidden it keeps the requested page
        // 2.
        var turn = Routine.Start(pager.ScrollToCoroutine(2));
        stage.Frames(2);
        foreach (var path in gone) (path == "" ? pager.Object : pager.Object.Find(path)!).Active = false;
        // The routine has to end as well, or whoever waits for it would hang.
        Assert.True(stage.Until(() => turn.IsDone));
        Assert.Equal(page, pager.CurrentScreen);
    }

    /// <summary>
    /// Sits on the pager's own object and asks for a page while the end of the drag is being
    /// handled, just when the pager picks a page itself.
    /// </summary>
    sealed class Jumper : Component, IEndDrag
    {
        public int Page;

        public void OnEndDrag(PointerEvent e) => Get<HorizontalScrollSnap>()!.SetScreen(Page);
    }

    /// <summary>The requested page may even be the one that the finger was leaving.</summary>
    [Theory]
    [InlineData(0), InlineData(1), InlineData(2)]
    public void The_pager_opens_the_requested_page_even_if_the_request_comes_at_the_end_of_a_swipe(int page)
    {
        pager.Object.Add<Jumper>().Page = page;
        Swipe(-300, 5);
        stage.Frames(60);
        // Three pages leave two pages of way to scroll, so page 1 lies at 0.5 and page 2 at 1. The
        // 60 frames before would reveal a later move elsewhere.
        Assert.Equal((page, page / 2f), (pager.CurrentScreen, pager.Get<ScrollView>()!.NormalizedPosition.X));
    }

    [Fact]
    public void The_pager_opens_at_its_starting_page_even_if_a_layout_places_the_pages()
    {
        // Here the strip has no width and the pages no offsets of their own. Both come from the
        // layout, so the place of page 2 isn't known until that has run.
        var view = Add("""
            <ScrollView content="#Pages" vertical="false"/><HorizontalScrollSnap startingScreen="2"/>
            <Object name="Pages" at="left" pivot="0 0.5">
              <HorizontalLayoutGroup controlWidth="true"/><ContentFitter horizontal="Preferred"/>
              <Object name="1"><LayoutElement preferred="1080 100"/></Object><Object name="2"><LayoutElement preferred="1080 100"/></Object>
              <Object name="3"><LayoutElement preferred="1080 100"/></Object>
            </Object>
            """).Get<ScrollView>()!;
        Assert.Equal(1, view.NormalizedPosition.X, 1e-3f);
    }

    /// <summary>
    /// The list is 5000 high and lies on the first of two pages. It is given the outer view and
    /// pager by id, so that it can hand sideways swipes to them.
    /// </summary>
    SceneObject AddListOnPage() => Add("""
        <Image/><ScrollView id="View" content="#Pages" vertical="false"/><HorizontalScrollSnap id="Pager"/>
        <Object name="Pages" at="left" width="2160" pivot="0 0.5">
          <Object name="1" at="left" width="1080">
            <Image/><ScrollRectExtended content="#Rows" horizontal="false" parentScrollRect="#View" horizontalScrollSnap="#Pager"/>
            <Object name="Rows" at="top" height="5000" pivot="0.5 1"/>
          </Object>
          <Object name="2" at="left" width="1080" offset="1080 0"/>
        </Object>
        """);

    [Fact]
    public void A_list_on_a_page_scrolls_vertically_and_leaves_horizontal_swipes_to_the_pages()
    {
        var view = AddListOnPage();
        var (list, pages) = (view.GetInChildren<ScrollRectExtended>()!, view.Get<HorizontalScrollSnap>()!);
        Swipe(new Vector2(60, 400), 20);
        Assert.True(list.NormalizedPosition.Y < 0.95f);
        Assert.Equal(0, view.Get<ScrollView>()!.NormalizedPosition.X, 1e-3f);
        // A list that is still gliding would change its position during the next swipe and spoil
        // the exact comparison at the end.
        list.StopMoving();
        var scrolled = list.NormalizedPosition.Y;
        Swipe(new Vector2(-400, 60), 5);
        // Swipe has waited for the constructor's pager, not for this one.
        Assert.True(stage.Until(() => !pages.Scrolling));
        Assert.Equal((1, scrolled), (pages.CurrentScreen, list.NormalizedPosition.Y));
    }

    [Fact]
    public void One_finger_can_scroll_a_list_while_another_finger_turns_the_pages()
    {
        var view = AddListOnPage();
        var rows = view.GetInChildren<ScrollRectExtended>()!.Content!;
        void Move(int finger, TouchPhase phase, float x, float y)
        {
            // A frame follows each event, so the moves of the two fingers are handled one by one.
            Input.Inject(finger, phase, new(x, y));
            stage.Frames();
        }

        Move(1, TouchPhase.Began, 300, 300);
        Move(1, TouchPhase.Moved, 300, 400);
        Move(2, TouchPhase.Began, 700, 900);
        Move(2, TouchPhase.Moved, 600, 900);
        Move(2, TouchPhase.Moved, 500, 900);
        Assert.True(view.Get<ScrollView>()!.NormalizedPosition.X > 0.05f);
        Move(1, TouchPhase.Moved, 300, 600);
        // The first finger has moved 300 along y in all, but the list follows by 200, the part
        // from 400 to 600. The second finger's moves must not add to it.
        Assert.Equal(200, rows.AnchoredPosition.Y, 1e-2f);
        Move(1, TouchPhase.Ended, 300, 600);
        Move(2, TouchPhase.Ended, 500, 900);
        stage.Frames(60);
        // The list keeps gliding after the finger has been lifted.
        Assert.True(rows.AnchoredPosition.Y > 250);
    }

    [Fact]
    public void A_reopened_pager_does_not_return_to_a_page_that_was_hidden_meanwhile()
    {
        // Both the current page and the starting page are now 2, so neither may lead back to that
        // page once it is hidden.
        pager.SetScreen(2);
        pager.SetStartingScreen(2);
        pager.Object.Active = false;
        pager.Object.Find("Pages/3")!.Active = false;
        pager.Object.Active = true;
        Assert.Equal(1, pager.CurrentScreen);
        pager.SetStartingScreen(1, scrollFromIndex: 0);
        pager.Refresh();
        // Refresh makes page 1 current at once and scrolls there from page 0, whereas after
        // NextScreen the page changes only at the end.
        Assert.Equal((1, true), (pager.CurrentScreen, pager.Scrolling));
    }
}
