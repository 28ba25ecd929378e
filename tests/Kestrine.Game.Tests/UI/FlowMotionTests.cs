/*
 * Tests FlowMotion and its custom actions on small templates that are written as text, with A and
 * B as the ends of a path and Star as the object that moves. `Make` instantiates such a template,
 * then the tests run frames or call an action directly, and compare positions, texts or fill
 * amounts. Frames last 1/60 second, so a step of half a second takes 30 of them.
 */
using Kestrine.Game.UI.Animation;
using Kestrine.Game.UI.Texts;
using Quillon.UI.Animation.Actions;
using Quillon.UI.Animation.Custom;
using Vantor;
using Vantor.Platforms;
using Vantor.Templates;
using Vantor.UI;

namespace Kestrine.Game.Tests.UI;

public sealed class FlowMotionTests : IDisposable
{
    readonly HeadlessPlatform platform = new();

    public FlowMotionTests()
    {
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        // The templates name types of this assembly, which must be registered before the first one
        // is parsed.
        TemplateValues.RegisterAssembly(typeof(FlowMotion).Assembly);
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }

    static SceneObject Make(string content) =>
        Template.Parse("test/motion", $"""<Template id="test/motion" at="center" size="100">{content}</Template>""").Instantiate();

    static void Frames(int count)
    {
        for (var i = 0; i < count; i++)
            Engine.Frame();
    }

    [Fact]
    public void Actions_run_in_their_fixed_order_and_only_if_enabled()
    {
        // The actions are written in another order than the expected one, and Scale is disabled.
        // The motion never starts by itself, so the step is initialised by hand.
        var o = Make("""
            <FlowMotion Activation="Never"><Step Target="#."><Colorable/><Scale Enabled="false"/><Custom/><Fade/></Step></FlowMotion><Image/>
            """);
        var step = o.Get<FlowMotion>()!.Steps[0];
        step.Initialise();
        Assert.Equal(
            [typeof(UIAnimFadeAction), typeof(UIAnimCustomAction), typeof(UIAnimColorableAction)],
            step.Actions.Select(action => action.GetType()));
    }

    [Fact]
    public void The_curve_of_a_path_grows_with_the_distance_between_its_ends()
    {
        var o = Make("""
            <FlowMotion><Step Duration="0.5"><Custom ease="Linear" customActions="#Way"/></Step></FlowMotion>
            <MoveCurveCustomAction id="Way" target="#Star" from="#A" to="#B" curve="0,0 0.5,0.3 1,0"/>
            <Object name="A" at="center"/><Object name="B" at="center" offset="100 0"/><Object name="Star" at="center" offset="7 7"/>
            """);
        var star = o.Find("Star")!;
        // About half of the step has passed, so Star is near 50 of 100. The curve has its peak of
        // 0.3 there, which gives a height of 0.3 × 100 = 30. The tolerance of 4 allows for one
        // frame, in which Star moves 3.3.
        Frames(16);
        Assert.Equal(50, star.Position.X - o.Position.X, 4f);
        Assert.Equal(30, star.Position.Y - o.Position.Y, 1f);
        Frames(20);
        Assert.Equal(100, star.Position.X - o.Position.X, 0.1f);
        // Cleaning up returns Star to the place it had before the motion.
        o.Get<FlowMotion>()!.Clean();
        Assert.Equal(new Vector2(7, 7), star.Rect!.AnchoredPosition);
    }

    [Theory]
    [InlineData(0, 30)]
    [InlineData(1, -30)]
    public void The_path_of_an_animation_can_be_chosen_before_it_first_runs(float side, float aside)
    {
        var o = Make("""
            <FlowMotion Activation="Never"><Step Duration="0.5"><Custom ease="Linear" customActions="#Way"/></Step></FlowMotion>
            <MoveCurveCustomAction id="Way" target="#Star" from="#A" to="#B" randomBetween="true"/>
            <Object name="A" at="center"/><Object name="B" at="center" offset="100 0"/><Object name="Star" at="center"/>
            """);
        var way = o.Get<MoveCurveCustomAction>()!;
        // The action is prepared before the side is set. The first run must then keep this side,
        // although the path is otherwise chosen at random.
        way.ForceCache();
        way.SetOffsetLerpValue(side);
        o.Get<FlowMotion>()!.PlayFromStart();
        Frames(15);
        // At half of the way, the values 0 and 1 lead to mirrored paths, 30 above and 30 below the
        // line.
        Assert.Equal(aside, o.Find("Star")!.Position.Y - o.Position.Y, 4f);
    }

    [Theory]
    [InlineData("MoveCurveCustomAction")]
    [InlineData("MoveToTransformCustomAction")]
    public void An_object_with_a_delayed_move_waits_at_the_start_of_its_path(string action)
    {
        var o = Make($"""
            <FlowMotion><Step Delay="1" Duration="0.5"><Custom customActions="#Way"/></Step></FlowMotion>
            <{action} id="Way" target="#Star" from="#A" to="#B"/>
            <Object name="A" at="center"/><Object name="B" at="center" offset="100 0"/><Object name="Star" at="center" offset="7 7"/>
            """);
        // Only 5 of the 60 frames of delay have passed, yet Star must already have left its own
        // place at 7, 7 for A.
        Frames(5);
        Assert.Equal(o.Find("A")!.Position, o.Find("Star")!.Position);
    }

    [Fact]
    public void An_object_with_a_delayed_slide_waits_at_the_start_of_its_slide()
    {
        var o = Make("""
            <FlowMotion><Step Delay="1" Duration="0.5"><Custom customActions="#Way"/></Step></FlowMotion>
            <MoveRelativeCustomAction id="Way" target="#Star" fromRect="#A" toRect="#B"/>
            <Object name="A" at="center"/><Object name="B" at="center" offset="100 0"/><Object name="Star" at="center" offset="7 7"/>
            """);
        Frames(5);
        // The slide is relative to Star's own place: the way from B back to A is -100, so it
        // starts at 7 - 100 = -93. A and B have the same height, so y stays 7.
        Assert.Equal(new(-93, 7), o.Find("Star")!.Rect!.AnchoredPosition);
    }

    [Fact]
    public void A_value_is_shown_relative_to_its_range_as_a_text_and_as_a_bar()
    {
        var o = Make("""
            <SetStyleValueCustomAction text="#Text" fillAction="#Fill"/><ImageFillCustomAction id="Fill" image="#Bar"/>
            <StyleLevelFillCustomAction fill="#Bar" fillFractionPerLevel="0 0.2 0.6 1"/>
            <Object name="Bar"><Image type="Filled"/></Object><Object name="Text"><TamberText/></Object>
            """);
        var value = o.Get<SetStyleValueCustomAction>()!;
        // The arguments are the value, the start and the end of the range: 3 - 1 = 2 out of 5 - 1
        // = 4, so the bar is half full.
        value.Setup(3, 1, 5);
        Assert.Equal(("2/4", 0.5f), (o.Find("Text")!.Get<TamberText>()!.Text, o.Find("Bar")!.Get<Image>()!.FillAmount));
        value.Setup(3, 3, 5);
        // The value lies at the start of its range, so the text must stay the same at each point
        // of the animation.
        for (var i = 0; i <= 100; i++)
        {
            value.PerformAction(i / 100f);
            Assert.Equal("0/2", o.Find("Text")!.Get<TamberText>()!.Text);
        }
        // An empty range would lead to a division of zero by zero, and the bar must show 0
        // instead.
        value.Setup(3, 3, 3);
        Assert.Equal(0, o.Find("Bar")!.Get<Image>()!.FillAmount);
        var levels = o.Get<StyleLevelFillCustomAction>()!;
        // Level 1.5 lies halfway between the fractions 0.2 and 0.6, which gives 0.4. Levels beyond
        // either end take the last or first fraction, so 4 gives 1 and -1 gives 0.
        Assert.Equal([0.4f, 1, 1, 0], new[] { 1.5f, 3, 4, -1 }.Select(level => MathF.Round(levels.ConvertLevelToFillAmount(level), 5)));
    }
}
