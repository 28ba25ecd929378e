using Vantor.UI;

namespace Vantor.Tests.UI;

public class EventDispatcherTests : UIFixture
{
    static readonly List<string> Heard = [];

    public EventDispatcherTests() => Heard.Clear();

    /// <summary>Records all events that it gets.</summary>
    class Press : Component, IPointerEnter, IPointerExit, IPointerDown, IPointerUp, IPointerClick
    {
        public void OnPointerEnter(PointerEvent e) => Heard.Add($"{Name} enter");
        public void OnPointerExit(PointerEvent e) => Heard.Add($"{Name} exit");
        public void OnPointerDown(PointerEvent e) => Heard.Add($"{Name} down");
        public void OnPointerUp(PointerEvent e) => Heard.Add(e.Eligible ? $"{Name} up" : $"{Name} up, no click");
        public void OnPointerClick(PointerEvent e) => Heard.Add($"{Name} click {e.ClickCount}");
    }

    sealed class Cross : Press, IPointerClick
    {
        public bool IsExit => true;
    }

    class Price : Press, IPointerClick
    {
        public bool IsPrice => true;
    }

    sealed class Offer : Price, IPointerClick
    {
        public bool MustBeSeen => true;
    }

    sealed class Drag : Component, IPotentialDrag, IBeginDrag, IDrag, IEndDrag
    {
        public void OnPotentialDrag(PointerEvent e) => Heard.Add($"{Name} potential");
        public void OnBeginDrag(PointerEvent e) => Heard.Add($"{Name} begin");
        public void OnDrag(PointerEvent e) => Heard.Add($"{Name} drag");
        public void OnEndDrag(PointerEvent e) => Heard.Add($"{Name} end");
    }

    T AddArea<T>(string name, float x, float y, float size, UIRect? parent = null) where T : Component, new()
    {
        var image = Add<Image>(name, x, y, size, size, parent);
        return image.Object.Add<T>();
    }

    static void Expect(params string[] events)
    {
        Assert.Equal(events, Heard);
        Heard.Clear();
    }

    [Fact]
    public void The_parents_of_a_touched_element_get_only_enter_and_exit_events()
    {
        var panel = AddArea<Press>("panel", 0, 0, 200);
        var button = AddArea<Press>("button", 50, 50, 50, panel.Rect);
        Add<Image>("icon", 0, 0, 20, 20, button.Rect);

        Touch(TouchPhase.Began, 60, 60);
        Expect("button enter", "panel enter", "button down");
        Touch(TouchPhase.Ended, 61, 60);
        Expect("button up", "button click 1", "button exit", "panel exit");
    }

    [Fact]
    public void A_press_is_no_click_if_the_finger_is_lifted_elsewhere()
    {
        AddArea<Press>("a", 0, 0, 50);
        AddArea<Press>("b", 100, 0, 50);
        Touch(TouchPhase.Began, 10, 10);
        Touch(TouchPhase.Moved, 110, 10);
        Expect("a enter", "a down", "a exit", "b enter");
        Touch(TouchPhase.Ended, 110, 10);
        Expect("a up", "b exit");
    }

    [Fact]
    public void A_drag_that_begins_on_a_button_moves_the_list_without_a_click()
    {
        var list = AddArea<Drag>("list", 0, 0, 300);
        AddArea<Press>("button", 0, 0, 300, list.Rect);
        Touch(TouchPhase.Began, 50, 50);
        Touch(TouchPhase.Moved, 55, 50);
        Expect("button enter", "button down", "list potential");
        Touch(TouchPhase.Moved, 70, 50);
        Expect("list begin", "button up, no click", "list drag");
        Touch(TouchPhase.Ended, 70, 50);
        Expect("list end", "button exit");
    }

    [Fact]
    public void A_press_ends_without_a_click_if_input_is_locked()
    {
        AddArea<Press>("button", 0, 0, 50);
        Touch(TouchPhase.Began, 10, 10);
        Heard.Clear();
        Dispatcher.Enabled = false;
        Expect("button exit", "button up, no click");
        Dispatcher.Enabled = true;
        Touch(TouchPhase.Ended, 10, 10);
        Expect();
    }

    /// <summary>Opens a dialog while input is locked, as the game does.</summary>
    void Open<T>(string dialog) where T : Component, new()
    {
        Dispatcher.Enabled = false;
        AddArea<T>(dialog, 0, 0, 100);
        Frames(10);
        Dispatcher.Enabled = true;
    }

    [Fact]
    public void The_second_click_of_a_double_click_does_not_press_a_button_that_has_just_appeared()
    {
        AddArea<Press>("offer", 0, 0, 100);
        AddArea<Press>("elsewhere", 400, 0, 100);
        Tap(10, 10);
        Open<Press>("price");
        Heard.Clear();
        Tap(10, 10);
        Frames(10);
        Tap(60, 10, finger: 2);
        // The button mustn't even look pressed: it gets no down event.
        Expect("price enter", "price exit", "price enter", "price exit");
        Tap(410, 10);
        Expect("elsewhere enter", "elsewhere down", "elsewhere up", "elsewhere click 1", "elsewhere exit");
        Tap(10, 10);
        Expect("price enter", "price down", "price up", "price click 1", "price exit");
    }

    [Theory]
    [InlineData(false, 10, 0.5, 1)]
    [InlineData(true, 10, 1, 1.5)]
    [InlineData(true, 50, 1, 2)]
    public void A_new_button_ignores_continuous_clicking_for_a_while(
        bool isPrice, int framesBetween, double least, double most)
    {
        AddArea<Press>("first", 0, 0, 100);
        Tap(10, 10);
        if (isPrice) Open<Price>("second");
        else Open<Press>("second");
        var came = Time.Unscaled;
        for (Tap(10, 10); !Heard.Contains("second click 1"); Tap(10, 10)) Frames(framesBetween);
        Assert.InRange(Time.Unscaled - came, least, most);
    }

    /// <summary>
    /// The price appears while input is locked, or without a lock, as when a list is refilled. Slow players also hold the button down for a
    /// while.
    /// </summary>
    [Theory]
    [InlineData(true, 0)]
    [InlineData(false, 0)]
    [InlineData(true, 30)]
    public void A_price_button_that_appears_under_a_finger_ignores_clicks_for_a_second(bool isBehindLock, int framesHeld)
    {
        foreach (var (seconds, isHeard) in new[] { (0.3, false), (0.6, false), (0.9, false), (1.1, true) })
        {
            AddArea<Press>("button", 0, 0, 100);
            AddArea<Price>("elsewhere", 400, 0, 100);
            Heard.Clear();
            Touch(TouchPhase.Began, 10, 10);
            Frames(framesHeld);
            var next = Time.Unscaled + seconds;
            Touch(TouchPhase.Ended, 10, 10);
            if (isBehindLock) Open<Price>("price");
            else AddArea<Price>("price", 0, 0, 100);
            while (Time.Unscaled < next) Frames(1);
            Tap(10, 10);
            Tap(410, 10);
            string[] expected = ["button click 1", .. isHeard ? ["price click 1"] : Array.Empty<string>(), "elsewhere click 1"];
            Assert.Equal(expected, Heard.Where(static heard => heard.Contains(" click ")));
            Frames(120);
        }
    }

    [Fact]
    public void A_price_button_that_appears_after_a_scroll_accepts_every_click()
    {
        var list = AddArea<Drag>("list", 0, 0, 300);
        AddArea<Press>("button", 0, 0, 100, list.Rect);
        Touch(TouchPhase.Began, 10, 10);
        Touch(TouchPhase.Moved, 10, 60);
        Touch(TouchPhase.Ended, 10, 60);
        AddArea<Price>("price", 0, 0, 100, list.Rect);
        for (var i = 0; i < 3; i++)
        {
            Tap(10, 10);
            Dispatcher.Enabled = false;
            Frames(10);
            Dispatcher.Enabled = true;
        }
        Assert.Equal(["price click 1", "price click 2", "price click 3"], Heard.Where(static heard => heard.Contains(" click ")));
    }

    [Theory]
    [InlineData(20, false)]
    [InlineData(50, false)]
    [InlineData(50, true)]
    [InlineData(100, true)]
    public void Continued_tapping_does_not_press_an_offer_that_has_just_appeared(int framesBetween, bool withTwoThumbs)
    {
        AddArea<Press>("first", 0, 0, 100);
        Tap(10, 10);
        Open<Offer>("offer");
        Heard.Clear();
        TapOn();
        Frames(60);
        Tap(10, 10);
        Assert.Single(Heard, "offer click 1");
        // The offer also ignores clicks when it appears again, as after a second failed song.
        Dispatcher.Enabled = false;
        Frames(10);
        Dispatcher.Enabled = true;
        Heard.Clear();
        TapOn();

        void TapOn()
        {
            for (var i = 0; i < 8; i++)
            {
                Tap(10, 10);
                Frames(framesBetween / 2);
                if (withTwoThumbs) Tap(410, 10, finger: 2);
                Frames(framesBetween / 2);
            }
            // The button mustn't even look pressed: it gets no down event.
            Assert.DoesNotContain(Heard, static heard => heard.Contains("down") || heard.Contains("click"));
        }
    }

    [Theory]
    [InlineData(10)]
    [InlineData(40)]
    [InlineData(80)]
    public void An_offer_ignores_continued_tapping_for_one_to_two_seconds(int framesBetween)
    {
        Open<Offer>("offer");
        var came = Time.Unscaled;
        for (Tap(10, 10); !Heard.Contains("offer click 1"); Tap(10, 10)) Frames(framesBetween);
        Assert.InRange(Time.Unscaled - came, 1, 2);
    }

    [Fact]
    public void Quick_clicks_are_accepted_by_a_single_button_and_by_successive_close_buttons()
    {
        AddArea<Press>("plus", 0, 0, 100);
        for (var i = 0; i < 3; i++)
        {
            Tap(10, 10);
            Dispatcher.Enabled = false;
            Frames(10);
            Dispatcher.Enabled = true;
        }
        Frames(30);
        Open<Cross>("language");
        Tap(10, 10);
        // The next clicks hit an object that ignores them. The close button that appears after it must still react at once.
        Open<Drag>("shade");
        for (var i = 0; i < 4; i++)
        {
            Frames(10);
            Tap(10, 10);
        }
        Open<Cross>("settings");
        Tap(10, 10);
        Open<Press>("home");
        Tap(10, 10);
        Assert.Equal(
            ["plus click 1", "plus click 2", "plus click 3", "language click 1", "settings click 1"],
            Heard.Where(static heard => heard.Contains(" click ")));
    }

    [Fact]
    public void Each_finger_presses_and_releases_independently()
    {
        AddArea<Press>("a", 0, 0, 50);
        AddArea<Press>("b", 100, 0, 50);
        Touch(TouchPhase.Began, 10, 10, finger: 1);
        Touch(TouchPhase.Began, 110, 10, finger: 2);
        Assert.True(Dispatcher.IsPointerOverUI(2));
        Heard.Clear();
        Touch(TouchPhase.Ended, 10, 10, finger: 1);
        Expect("a up", "a click 1", "a exit");
        Touch(TouchPhase.Canceled, 110, 10, finger: 2);
        Expect("b exit", "b up, no click");
    }

    [Fact]
    public void Two_taps_within_one_frame_are_counted_as_two_clicks()
    {
        AddArea<Press>("a", 0, 0, 50);
        for (var i = 0; i < 2; i++)
        {
            Input.Inject(1, TouchPhase.Began, new(10, 10));
            Input.Inject(1, TouchPhase.Ended, new(10, 10));
        }
        Frames(1);
        Assert.Equal(["a click 1", "a click 2"], Heard.Where(h => h.Contains("click")));
    }

    [Fact]
    public void A_hit_test_returns_the_touchable_elements_from_front_to_back()
    {
        var hits = new List<SceneObject>();
        var back = Add<Image>("back", 0, 0, 100, 100);
        var front = Add<Image>("front", 0, 0, 100, 100);
        var masked = Add<RectMask>("mask", 0, 0, 20, 20);
        var cut = Add<Image>("cut", 0, 0, 100, 100, masked.Rect);
        var group = Add<CanvasGroup>("group", 0, 0, 100, 100);
        group.BlocksTouches = false;
        Add<Image>("ghost", 0, 0, 100, 100, group.Rect);

        Assert.Equal([front.Object, back.Object], Hit(50, 50));
        Assert.Equal([cut.Object, front.Object, back.Object], Hit(10, 10));
        front.Touchable = false;
        Assert.Equal([back.Object], Hit(50, 50));
        back.Object.LocalAngles = new(0, 0, 45);
        Assert.Equal([back.Object], Hit(2, 80));
        Assert.Empty(Hit(60, 10));

        var popup = Add<Canvas>("popup", 0, 0, 100, 100);
        (popup.OverridesOrder, popup.Order) = (true, 5);
        var top = Add<Image>("top", 0, 0, 100, 100, popup.Rect);
        back.Object.LocalAngles = default;
        Assert.Equal([top.Object, back.Object], Hit(50, 50));
        hits.Clear();
        Dispatcher.HitTest(new(50, 50), hits, only: popup);
        Assert.Equal([top.Object], hits);

        List<SceneObject> Hit(float x, float y)
        {
            hits.Clear();
            Dispatcher.HitTest(new(x, y), hits);
            return [.. hits];
        }
    }
}
