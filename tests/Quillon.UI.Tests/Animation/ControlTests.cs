/*
 * Checks buttons, toggles, transitions and trackers that are built from template text. The tests
 * call the pointer methods of a control or the methods of a transition directly, let frames pass,
 * and then look at scales, active flags, alpha values, positions and events. Make adds the same
 * animation and objects to each control, so a Box of scale 2 means that the animation has been
 * played and a scale of 1 means the normal look. Tests with trackers build their own scenes. Frame
 * counts assume about 60 frames per second.
 */
using System.Numerics;
using Quillon.UI.Animation.Chains;
using Quillon.UI.Animation.Controls;
using Quillon.UI.Animation.Paths;
using Vantor;
using Vantor.Graphics;
using Vantor.Templates;
using Vantor.UI;

namespace Quillon.UI.Tests.Animation;

public sealed class ControlTests : EngineTest
{
    /// <summary>
    /// Move takes 0.2 s, about 12 frames, which is why many tests wait 15 frames for its end and 3
    /// to 5 to be in the middle of it. It is not activated by itself, so Box changes only when the
    /// tested control plays it.
    /// </summary>
    const string Moves = """
        <TestSequencer id="Move" Activation="Never"><Step Target="#Box" Duration="0.2"><Scale Direction="OutTo" Scale="2 2 2"/></Step></TestSequencer>
        <Object name="Box"/><Object name="Shown"/>
        """;

    /// <summary>
    /// The control text sits directly in the root, so Get on the returned object finds the control,
    /// and Find reaches Box and Shown.
    /// </summary>
    static SceneObject Make(string control) =>
        Template.Parse("test/control", $"""<Template id="test/control" at="center" size="100">{control}{Moves}</Template>""").Instantiate();

    /// <summary>
    /// Makes a new event at each access, so a press and its release do not share an instance.
    /// </summary>
    static PointerEvent Touch => new();

    [Fact]
    public void A_buttons_animation_ends_in_the_normal_state_even_if_another_one_changes_the_same_object()
    {
        var o = Make("""
            <FlowButton ClickDisabled="#First" ClickReleased="#Second"/>
            <TestSequencer id="First"><Step Target="#Shown"><Scale Scale="3 3 3"/></Step></TestSequencer>
            <TestSequencer id="Second"><Step Target="#Shown" Duration="0.1"><Scale Scale="2 2 2"/></Step></TestSequencer>
            """);
        // Both animations change the scale of Shown, to 3 and to 2. After the click it has to be
        // back at 1, the scale it had before either.
        o.Get<FlowButton>()!.OnPointerClick(Touch);
        Frames(15);
        Assert.Equal(Vector3.One, o.Find("Shown")!.LocalScale);
    }

    [Fact]
    public void A_disabled_button_still_looks_disabled_after_it_was_hidden_and_shown_again()
    {
        var o = Make("""<FlowButton Disabled="#Move"/>""");
        o.Get<FlowButton>()!.Interactable = false;
        Frames(15);
        o.Active = false;
        Assert.False(o.Active);
        o.Active = true;
        // Checked without letting a frame pass: the disabled look must be there as soon as the
        // object is shown, not be animated again from the normal one.
        Assert.Equal(new(2), o.Find("Box")!.LocalScale);
    }

    [Theory]
    [InlineData("""<FlowButton ClickHeld="#Move"/>""", false)]
    [InlineData("""<FlowButton Disabled="#Move"/>""", true)]
    [InlineData("""<FlowToggle Pressed="#Move"/>""", false)]
    public void A_control_that_was_hidden_while_pressed_or_disabled_looks_normal_when_shown_again(string control, bool isShutOff)
    {
        var o = Make(control);
        var button = o.Get<Control>()!;
        button.Interactable = !isShutOff;
        // In the row that is shut off, the box grows because of the disabled state, and in the
        // others because of this press. No release follows, so hiding the object is what has to
        // end the press.
        button.OnPointerDown(Touch);
        Frames(15);
        Assert.Equal(new(2), o.Find("Box")!.LocalScale);
        o.Active = false;
        // Changed while the object is hidden, so no animation can show it now. The control has to
        // catch up when it is active again.
        button.Interactable = true;
        o.Active = true;
        Frames(15);
        Assert.Equal(Vector3.One, o.Find("Box")!.LocalScale);
    }

    [Fact]
    public void A_call_in_a_template_chooses_the_overload_that_accepts_its_argument()
    {
        var o = Make("""<Button><On event="Clicked" call="#Move.PlayFromStart" arg="4"/></Button>""");
        o.Get<Button>()!.OnSubmit();
        // At normal speed Move would need about 12 frames. Being done after 5 shows that the 4 has
        // reached the animation: as a speed it gives 0.2 / 4 = 0.05 s, or 3 frames.
        Frames(5);
        Assert.Equal(new(2), o.Find("Box")!.LocalScale);
    }

    [Fact]
    public void A_button_reports_a_click_only_after_its_animation_has_ended()
    {
        var heard = new List<string>();
        var o = Make("""<FlowButton ClickReleased="#Move"/>""");
        var button = o.Get<FlowButton>()!;
        button.OnClickImmediate += () => heard.Add("tap");
        button.Clicked += () => heard.Add("click");
        button.OnPointerClick(Touch);
        // This second click falls into the animation of the first and must be ignored, so there is
        // one tap and, later, one click.
        button.OnPointerClick(Touch);
        Assert.Equal(["tap"], heard);
        Frames(15);
        Assert.Equal(["tap", "click"], heard);
        button.OnPointerClick(Touch);
        // Hiding the button drops the click that was still waiting for its animation. The last tap
        // therefore has no click after it, even when the button is shown again at once.
        o.Active = false;
        o.Active = true;
        Frames(20);
        Assert.Equal(["tap", "click", "tap"], heard);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_button_disabled_by_its_own_click_looks_disabled(bool atOnce)
    {
        var clicks = 0;
        var o = Make("""<FlowButton ClickReleased="#Move" ActiveWhileEnabled="#Shown"/>""");
        var button = o.Get<FlowButton>()!;
        // Disables the button before its animation has ended. The click already begun must still
        // be reported, so the count is 1 in both cases.
        if (atOnce) button.OnClickImmediate += () => button.Interactable = false;
        button.Clicked += () => { clicks++; button.Interactable = false; };
        button.OnPointerClick(Touch);
        Frames(15);
        Assert.Equal((1, false), (clicks, o.Find("Shown")!.Active));
    }

    [Theory]
    [InlineData("ClickHeld='#Move' waitForHeldAnim='true'", true)]
    [InlineData("ClickHeld='#Move'", false)]
    [InlineData("clickOnTouchDown='true'", false)]
    public void A_quick_tap_causes_only_one_click(string settings, bool isSeenFirst)
    {
        var clicks = 0;
        var o = Make($"<FlowButton {settings}/>");
        var button = o.Get<FlowButton>()!;
        button.Clicked += () => clicks++;
        button.OnPointerDown(Touch);
        Frames(2);
        button.OnPointerUp(Touch);
        button.OnPointerClick(Touch);
        // Only the first row holds the click back until the press animation has ended. In the last
        // row the click comes with the touch itself, and the release and click calls after it must
        // not add another.
        Assert.Equal(isSeenFirst ? 0 : 1, clicks);
        // If the click waits for the animation of the press, this animation is shown even after a very short press.
        Frames(9);
        // 11 frames have passed since the press, just short of the 12 that Move needs, hence the
        // limit of 1.8 instead of 2. In the second row the release after 2 frames has already sent
        // the box back, and the third has no animation.
        Assert.Equal(isSeenFirst, o.Find("Box")!.LocalScale.X > 1.8f);
        Frames(20);
        Assert.Equal((1, 1), (clicks, o.Find("Box")!.LocalScale.X));
    }

    [Fact]
    public void A_press_continues_when_a_second_finger_is_lifted()
    {
        var clicks = 0;
        var (button, toggle) = (Make("""<FlowButton clickOnTouchHold="true"/>"""), Make("""<FlowToggle Pressed="#Move"/>"""));
        button.Get<FlowButton>()!.Clicked += () => clicks++;
        // Two presses and one release leave one finger down, so the long press must still produce
        // its click and the toggle must keep its pressed look.
        foreach (var control in (Control[])[button.Get<Control>()!, toggle.Get<Control>()!])
        {
            control.OnPointerDown(Touch);
            control.OnPointerDown(Touch);
            control.OnPointerUp(Touch);
        }
        Frames(63);
        Assert.Equal((1, 2), (clicks, toggle.Find("Box")!.LocalScale.X));
    }

    /// <summary>
    /// The long press takes effect somewhere between 48 and 63 frames. A shorter one gives no click
    /// at all, as the normal click does not count in this mode.
    /// </summary>
    [Theory]
    [InlineData(48, 0)]
    [InlineData(63, 1)]
    public void A_button_can_be_clicked_by_a_long_press(int frames, int clicks)
    {
        var count = 0;
        var button = Make("""<FlowButton clickOnTouchHold="true"/>""").Get<FlowButton>()!;
        button.Clicked += () => count++;
        button.OnPointerDown(Touch);
        Frames(frames);
        button.OnPointerUp(Touch);
        button.OnPointerClick(Touch);
        // Waits long enough for a hold that was not cancelled by the release to show up as an
        // extra click.
        Frames(63);
        Assert.Equal(clicks, count);
    }

    [Fact]
    public void A_toggle_hides_the_objects_of_its_off_state_only_after_its_animation()
    {
        var o = Make("""<FlowToggle Selected="#Move" activeWhileOff="#Shown"/>""");
        var (toggle, shown, box) = (o.Get<FlowToggle>()!, o.Find("Shown")!, o.Find("Box")!);
        Frames(2);
        Assert.True(shown.Active);
        toggle.OnPointerClick(Touch);
        Frames(5);
        // IsOn changes with the click, but Shown stays active until Move has ended, about 7 frames
        // from here.
        Assert.True(toggle.IsOn && shown.Active);
        Frames(15);
        Assert.Equal((false, 2), (shown.Active, box.LocalScale.X));
        toggle.IsOn = false;
        Frames(20);
        Assert.Equal((true, 1), (shown.Active, box.LocalScale.X));
    }

    [Fact]
    public void An_object_accepts_no_input_until_it_has_faded_in()
    {
        var o = Make("""<CanvasGroup/><FlowTransition transitionType="Fade" canvasGroup="#." fadeInDuration="0.2" fadeOutDuration="0.2"/>""");
        var (transition, group) = (o.Get<FlowTransition>()!, o.Get<CanvasGroup>()!);
        // True before any frame has passed: creating the object already starts the fade, so it
        // can't be used or seen at full alpha for a moment.
        Assert.True(transition.IsTransitionActive && !group.Interactable && group.Alpha == 0);
        Frames(15);
        Assert.True(!transition.IsTransitionActive && group.Interactable && group.Alpha == 1);
        transition.SetActive(false);
        Frames(15);
        // Hiding through the transition deactivates the object itself, but only once the fade out
        // has ended.
        Assert.False(o.Active);
        transition.SetActive(true);
        Frames(15);
        Assert.Equal((true, 1), (o.Active, group.Alpha));
    }

    [Fact]
    public void An_interrupted_transition_does_not_affect_the_next_one()
    {
        var o = Make("""<CanvasGroup/><FlowTransition transitionType="Fade" canvasGroup="#." fadeInDuration="0.1" fadeOutDuration="0.5"/>""");
        var transition = o.Get<FlowTransition>()!;
        Frames(10);
        transition.SetActive(false);
        Frames(3);
        transition.SetActive(true);
        // The interrupted fade out had about 27 of its 30 frames left. Waiting 40 gives a leftover
        // of it the time to hide the object or change its alpha, which must not happen.
        Frames(40);
        Assert.Equal((true, 1), (o.Active, o.Get<CanvasGroup>()!.Alpha));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_object_deactivated_during_its_transition_can_still_be_shown_or_hidden(bool isBack)
    {
        var o = Make("""<CanvasGroup/><FlowTransition transitionType="Fade" canvasGroup="#." fadeInDuration="0.2" fadeOutDuration="0.1"/>""");
        Frames(3);
        // Sets the flag directly, past the transition, after 3 of the 12 frames of the fade in.
        // The transition must not stay stuck in that state: a later SetActive has to work in both
        // directions.
        o.Active = false;
        Frames(3);
        if (isBack) o.Active = true;
        Frames(30);
        o.Get<FlowTransition>()!.SetActive(!isBack);
        Frames(30);
        Assert.Equal(!isBack, o.Active);
    }

    /// <summary>
    /// Each change comes 3 frames after the one before, so the first two transitions are cut short.
    /// The first row still expects a signal for each of them. The second plays one animation for
    /// both directions and expects no signal for the interrupted hiding.
    /// </summary>
    [Theory]
    [InlineData("""transitionType="FlowMotion" transitionIn="#Move" transitionOut="#Out" """, "in out in")]
    [InlineData("""transitionType="FlowMotionYoyo" transition="#Move" """, "in in")]
    public void A_transition_that_shows_an_object_signals_its_end_even_if_the_object_is_hidden_meanwhile(string settings, string heard)
    {
        var o = Make($"""
            <CanvasGroup/><FlowTransition {settings}/>
            <TestSequencer id="Out" Activation="Never"><Step Target="#Shown" Duration="0.2"><Scale/></Step></TestSequencer>
            """);
        var (transition, ends) = (o.Get<FlowTransition>()!, new List<string>());
        transition.transitionInComplete.Add(() => ends.Add("in"));
        transition.transitionOutComplete.Add(() => ends.Add("out"));
        foreach (var active in (bool[])[false, true])
        {
            Frames(3);
            transition.SetActive(active);
            Assert.True(o.Active && transition.IsTransitionActive && !o.Get<CanvasGroup>()!.Interactable);
        }
        Frames(30);
        Assert.Equal((true, heard), (o.Active, string.Join(' ', ends)));
    }

    [Fact]
    public void A_transition_ends_when_its_chain_is_stopped()
    {
        var o = Make("""
            <FlowTransition transitionType="FlowChain" chainIn="#In" chainOut="#Out"/>
            <Object name="In"><FlowChain steps="#First #Second"/></Object><Object name="Out"><FlowChain steps="#Third"/></Object>
            <Object name="First"><WaitChainStep WaitDuration="0.2"/></Object>
            <Object name="Second"><WaitChainStep DeactivateOnPlay="#Shown"/></Object>
            <Object name="Third"><WaitChainStep WaitDuration="0.2"/></Object>
            """);
        var (transition, chainIn) = (o.Get<FlowTransition>()!, o.Find("In")!.Get<FlowChain>()!);
        var restarts = 0;
        // Added after the chain was started by creating the object, so it counts later starts
        // only. It must stay at 0, although TransitionIn is called on a transition that is already
        // running.
        chainIn.OnStart.Add(() => restarts++);
        Frames(3);
        transition.TransitionIn();
        Assert.True(chainIn.IsPlaying && transition.IsTransitionActive);
        chainIn.Stop();
        Frames(30);
        // Shown is still active because the stop came during the first step, and only the second
        // one would deactivate it.
        Assert.Equal((0, true, false), (restarts, o.Find("Shown")!.Active, transition.IsTransitionActive));
        transition.TransitionOut();
        Frames(3);
        Assert.True(o.Active);
        Frames(30);
        Assert.False(o.Active);
    }

    [Fact]
    public void A_transition_completes_while_its_screen_is_hidden()
    {
        var screen = new SceneObject("Screen");
        var o = Make("""<CanvasGroup/><FlowTransition transitionType="Fade" canvasGroup="#." transitionInOnEnable="false"/>""");
        o.Parent = screen;
        var (transition, group) = (o.Get<FlowTransition>()!, o.Get<CanvasGroup>()!);
        transition.SetActive(true);
        Frames(40);
        transition.SetActive(false);
        Frames(3);
        // The fade out has just begun when the parent disappears. It must still reach its end,
        // with the object inactive and the group ready for input again.
        screen.Active = false;
        Frames(40);
        Assert.Equal((false, true), (o.Active, group.Interactable));
        transition.SetActive(true);
        Frames(40);
        // The fade in ran while the screen was hidden, so the object must be fully visible at
        // once, with no frame in between.
        screen.Active = true;
        Assert.Equal((true, 1, true), (o.ActiveInHierarchy, group.Alpha, transition.IsActive));
    }

    /// <summary>
    /// The sprite is 2 units high with its pivot in the middle, so its top is 1 above the object: y
    /// = 4 + 1 = 5. With the constraint on Z the tracker keeps its own 7 instead of taking the 3 of
    /// the object.
    /// </summary>
    [Theory]
    [InlineData("", 1, 5, 3)]
    [InlineData("axisConstraints.Z=\"true\"", 1, 5, 7)]
    public void A_tracker_follows_a_point_or_the_top_of_an_object(string settings, float x, float y, float z)
    {
        var thing = new SceneObject("Thing") { LocalPosition = new(1, 4, 3) };
        thing.Add<SpriteRenderer>(r => r.Sprite = new Sprite(new Texture(200, 200), new(0, 0, 200, 200), new(0.5f)));
        var tracker = Template.Parse("test/tracker", $"""<Template id="test/tracker"><FlowTransformTracker {settings}/></Template>""")
            .Instantiate();
        tracker.Position = new(0, 0, 7);
        var tracking = tracker.Get<FlowTransformTracker>()!;
        tracking.Track(thing);
        tracking.CalculateWorldOffsetFromBounds();
        Frames(1);
        Assert.Equal(new(x, y, z), tracker.Position);
        // The offset of 1 from the bounds stays in force for a point, so y = 2 + 1 = 3. Track
        // moves the tracker at once, without a frame.
        tracking.Track(new Vector3(2, 2, 7));
        Assert.Equal(new(2, 3, 7), tracker.Position);
    }

    [Theory]
    [InlineData(CanvasMode.Camera)]
    [InlineData(CanvasMode.Overlay)]
    public void A_world_tracker_follows_a_UI_point_in_every_canvas_mode(CanvasMode mode)
    {
        new SceneObject("Eye") { Position = new(0, 0, -10) }.Add<Camera>();
        // Far from the main camera, so a position that was not converted between the two views
        // would miss the expected origin by hundreds of units.
        var uiCamera = new SceneObject("UI's eye") { Position = new(500, 500, 0) }.Add<Camera>(camera => camera.Order = 1);
        var canvas = new SceneObject("Canvas").Add<Canvas>(canvas => (canvas.Camera, canvas.Mode) = (uiCamera, mode));
        var tracker = Template.Parse("test/tracker",
            """<Template id="test/tracker"><FlowTransformTracker transformFinalPositionToMainCameraSpace="true"/></Template>""").Instantiate();
        Frames(1);
        tracker.Get<FlowTransformTracker>()!.Track(canvas.Object.Position, isUI: true);
        Assert.Equal(0, tracker.Position.Length(), 0.01f);
    }

    [Fact]
    public void A_tracker_stays_at_the_edge_of_the_screen_when_its_target_leaves()
    {
        var canvas = new SceneObject("Canvas");
        canvas.Add<Canvas>();
        var target = new SceneObject("Target", canvas).Add<UIRect>();
        var half = canvas.Rect!.Area.Size / 2;
        var heard = new List<bool>();
        var tracker = Template.Parse("test/tracker", """<Template id="test/tracker" at="center"><FlowTransformTracker keepOnScreen="true"/></Template>""").Instantiate(canvas);
        var tracking = tracker.Get<FlowTransformTracker>()!;
        tracking.OnIsOffscreenChanged += heard.Add;
        tracking.Track(target.Object);
        // Pairs the position of the target with that expected of the tracker. It follows up to
        // half the width of the canvas and stops there: 10 beyond the edge still gives half.X.
        foreach (var (x, seen) in new[] { (30, 30), (half.X, half.X), (half.X + 10, half.X), (half.X, half.X), (half.X - 1, half.X - 1) })
        {
            target.AnchoredPosition = new(x, 0);
            Frames(1);
            Assert.Equal(seen, tracker.Rect!.AnchoredPosition.X, 0.01f);
        }
        // Five positions cause just two events, one on leaving and one on coming back, since the
        // event reports changes and not each frame.
        Assert.Equal([true, false], heard);
    }

    [Fact]
    public void A_cleared_tracker_does_not_move_until_it_is_enabled_again()
    {
        var target = new SceneObject("Target");
        target.Add<FlowTransformProxy>().Set("goal");
        var tracker = new SceneObject("Tracker").Add<FlowTransformTracker>();
        tracker.Track("goal");
        // The target is still at the origin here and moves only afterwards, so a tracker at zero
        // proves that it no longer follows.
        tracker.ClearTracking();
        target.Position = new(3, 4, 0);
        Frames(2);
        Assert.Equal(Vector3.Zero, tracker.Object.Position);
        tracker.Enabled = false;
        // Enabling takes up the key given to Track again and moves the tracker at once, so
        // clearing does not forget the key.
        tracker.Enabled = true;
        Assert.Equal(target.Position, tracker.Object.Position);
    }
}
