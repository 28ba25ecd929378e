/*
 * Tests the actions of animation steps by playing them on objects built from templates and looking
 * at the result. Make builds most of the scenes: a TestSequencer with one step, and the Box that
 * the step changes. Tests start the sequencer themselves, let a number of frames pass and then
 * read the box, either directly or through Look. Where an object changes after the template was
 * built, the sequencer's cache has to be renewed before playing. The path tests call CacheValues
 * and PerformAction directly, without a sequencer.
 */
using System.Numerics;
using Quillon.UI.Animation;
using Quillon.UI.Animation.Actions;
using Quillon.UI.Animation.Paths;
using Vantor;
using Vantor.Animation;
using Vantor.Graphics;
using Vantor.Templates;
using Vantor.UI;

namespace Quillon.UI.Tests.Animation;

/// <summary>
/// Records which callbacks arrive, in what order and at what time, so that a test can compare the
/// whole list at once.
/// </summary>
public sealed class CountingMotion : UIAnimCustomActionComponent, ICustomActionStartAction, ICustomActionCompleteAction
{
    public readonly List<string> Heard = [];
    /// <summary>
    /// Keeps the peak, because an easing that overshoots is back at 1 by the end.
    /// </summary>
    public float Highest;

    public override void CacheValues() => Heard.Add("cache");
    public override void ResetToCache() => Heard.Add("reset");
    public override void PrepareState() => Heard.Add("prepare");
    public override void PerformAction(float easedValue) => Highest = Math.Max(Highest, easedValue);
    public void StartAction() => Heard.Add($"start {Time.Now:0.0}");
    public void CompleteAction() => Heard.Add($"complete {Time.Now:0.0}");
}

public sealed class ActionTests : EngineTest
{
    /// <summary>
    /// Activation is Never, so nothing moves until a test asks for it. The box starts at (10, 20),
    /// turned by 10 degrees, with half its height and a red of alpha 0.8 (CC is 204 of 255). The
    /// expected values in the tests follow from these numbers.
    /// </summary>
    static (TestSequencer, SceneObject) Make(string actions, string more = "", string step = "Duration=\"0.5\"")
    {
        var copy = Template.Parse("test/action", $"""
            <Template id="test/action" at="center" size="1000">
              <TestSequencer Activation="Never"><Step Target="#Box" {step}>{actions}</Step></TestSequencer>
              <Object name="There" at="center" offset="100 50"/>
              <Object name="Box" at="center" offset="10 20" size="50 30" angles="0 0 10" scale="1 0.5 1">
                <Image color="#FF0000CC" type="Filled"/>{more}
              </Object>
            </Template>
            """).Instantiate();
        return (copy.Get<TestSequencer>()!, copy.Find("Box")!);
    }

    /// <summary>
    /// The angle is brought into the range from -180 to 180, so that 280 degrees reads as -80. A
    /// name that isn't listed, such as "active", gives 1 or 0 for the object's active state.
    /// </summary>
    static float Look(SceneObject box, string at) => at switch
    {
        "x" => box.Rect!.AnchoredPosition.X,
        "y" => box.Rect!.AnchoredPosition.Y,
        "width" => box.Rect!.SizeDelta.X,
        "angle" => MathF.IEEERemainder(box.LocalAngles.Z, 360),
        "scale x" => box.LocalScale.X,
        "scale y" => box.LocalScale.Y,
        "alpha" => box.Get<Image>()!.Color.A,
        "green" => box.Get<Image>()!.Color.G,
        "fill" => box.Get<Image>()!.FillAmount,
        _ => box.Active ? 1 : 0,
    };

    /// <summary>
    /// Without a direction, an action starts at the given value and ends at the object's own; with
    /// OutTo it is the other way round. The relative rotation by 90 therefore starts at 10 - 90 =
    /// -80, and the one by 450 ends at 460, which is 100. Multiplying alpha 0.8 by 0.5 gives 0.4,
    /// while adding 0.5 is cut off at 1. Punch and Shake begin and end at rest.
    /// </summary>
    [Theory]
    [InlineData("<Scale/>", "scale y", 0, 0.5)]
    [InlineData("""<Scale Direction="OutTo" Scale="2 2 2" ScaleMode="Multiply"/>""", "scale y", 0.5, 1)]
    [InlineData("""<Scale Direction="FromCurrent" Scale="3 3 3" ScaleMode="Multiply"/>""", "scale y", 0.5, 3)]
    [InlineData("""<Rotate RotationMode="Relative" Rotation="0 0 90"/>""", "angle", -80, 10)]
    [InlineData("""<Rotate Direction="OutTo" RotationMode="Relative" Rotation="0 0 450"/>""", "angle", 10, 100)]
    [InlineData("""<MoveRelative Movement="0 -5 0"/>""", "y", 15, 20)]
    [InlineData("""<MoveBetween from="#There" to="#Box"/>""", "x", 100, 10)]
    [InlineData("""<MoveToObject Direction="OutTo" TargetLocator="#There"/>""", "x", 10, 100)]
    [InlineData("""<Fly Travel="Up"/>""", "y", 2020, 20)]
    [InlineData("""<Fly Direction="OutTo" Travel="Left" from="#There" Distance="30"/>""", "x", 100, 70)]
    [InlineData("""<Resize Size="0.5 0" ResizeMode="Relative" PixelPerfect="true"/>""", "width", 50, 50)]
    [InlineData("""<Fade Alpha="0.5" FadeMode="Multiply"/>""", "alpha", 0.4, 0.8)]
    [InlineData("""<Fade Direction="OutTo" Alpha="0.5" FadeMode="Relative"/>""", "alpha", 0.8, 1)]
    [InlineData("""<Color Direction="OutTo" Color="#00FF00FF"/>""", "green", 0, 1)]
    [InlineData("""<Gradient Gradient="0 #00FF00FF, 1 #000000FF"/>""", "green", 1, 0)]
    [InlineData("<FillAmount/>", "fill", 0, 1)]
    [InlineData("<Show/>", "active", 0, 1)]
    [InlineData("<Hide/>", "active", 1, 0)]
    [InlineData("""<Punch Amount="40 0 0"/>""", "x", 10, 10)]
    [InlineData("""<Shake Strength="40"/>""", "x", 10, 10)]
    public void An_action_animates_its_target_and_restores_it_afterwards(string action, string at, double start, double end)
    {
        var (s, box) = Make(action, step: "Duration=\"0.5\" Delay=\"0.1\"");
        // This has to be read before Create and Prepare, which may already change the box.
        var original = Look(box, at);
        s.Create(false);
        s.Prepare();
        // Preparing alone must show the start value, before the step plays and even though it has
        // a delay.
        Assert.Equal(start, Look(box, at), 0.01);
        s.PlayFromStart();
        // The frames have to outlast the delay and the duration, 0.6 seconds together.
        Frames(45);
        Assert.Equal(end, Look(box, at), 0.01);
        s.Clean();
        Assert.Equal(original, Look(box, at), 0.01);
    }

    [Fact]
    public void A_fade_changes_the_alpha_of_a_canvas_group_instead_of_the_image()
    {
        var (s, box) = Make("""<Fade Direction="OutTo"/><Color Direction="OutTo" Color="#FFFFFFFF"/>""", "<CanvasGroup/>");
        s.PlayFromStart();
        Frames(40);
        // The colour action ends at white with alpha 1. If the fade had also reached the image,
        // its alpha would not be 1.
        Assert.Equal((0, Color.White), (box.Get<CanvasGroup>()!.Alpha, box.Get<Image>()!.Color));
    }

    [Theory]
    [InlineData("", "10 8 6 4")]
    [InlineData("Intensity=\"DefaultReverse\"", "4 6 8 10")]
    [InlineData("Intensity=\"CustomCurve\" IntensityCurve=\"0,0 1,1\"", "0 2 4 6")]
    public void The_strength_of_a_shake_can_rise_or_fall_or_follow_a_curve(string intensity, string expected)
    {
        var lengths = expected.Split(' ').Select(double.Parse).ToArray();
        var (s, box) = Make($"""<Shake Strength="10" Vibrato="5" {intensity}/>""", step: "Duration=\"1\"");
        s.Create(false);
        // A sequence's first step begins a moment after its start.
        var passed = 0.001f;
        for (var i = 0; i < lengths.Length; i++)
        {
            // The swings get longer: they last 1, 2, 3, 4 and 5 fifteenths of the second, so the
            // first four peaks come after about 0.07, 0.2, 0.4 and 0.67 seconds. With a custom
            // curve, the peaks are 0.2 seconds apart.
            passed += intensity.Contains("Curve") ? 0.2f : (i + 1) / 15f;
            s.SetPosition(passed);
            // Only the distance from the resting place is compared, so the direction of the shake
            // doesn't matter.
            Assert.Equal(lengths[i], (box.Rect!.AnchoredPosition - new Vector2(10, 20)).Length(), 0.1);
        }
        s.SetPosition(s.Duration);
        Assert.Equal(new(10, 20), box.Rect!.AnchoredPosition);
    }

    /// <summary>A component that animations can only change with the help of a plugin.</summary>
    sealed class Lamp : Component
    {
        public float Brightness = 1;
    }

    /// <summary>
    /// Passes Alpha on to the lamp's brightness, so the fade works without knowing about lamps.
    /// </summary>
    sealed class LampHelper(SceneObject target, Lamp lamp) : MaterialHelper(target)
    {
        public override float Alpha { get => lamp.Brightness; set => lamp.Brightness = value; }
    }

    sealed class Lamps : IPropertyHelperPlugin
    {
        public int Order => 0;
        /// <summary>
        /// Null tells the caller that this plugin has no helper for the object, as for a box
        /// without a lamp.
        /// </summary>
        public MaterialHelper? TryCreateHelper(SceneObject target) => target.Get<Lamp>() is { } lamp ? new LampHelper(target, lamp) : null;
    }

    [Fact]
    public void A_plugin_can_make_other_kinds_of_components_fade()
    {
        PropertyHelperFactory.AddPlugin(new Lamps());
        var (sequencer, box) = Make("<Fade Direction=\"OutTo\"/>");
        var lamp = box.Add<Lamp>();
        // The lamp was added after the template had been built, so the cached state has to be
        // taken again.
        sequencer.Cache(force: true);
        sequencer.PlayFromStart();
        Frames(40);
        Assert.Equal(0, lamp.Brightness, 0.001);
        // The lamp's helper is used instead of the image's, so the image keeps its alpha.
        Assert.Equal(0.8, box.Get<Image>()!.Color.A, 0.01);
    }

    [Fact]
    public void Custom_animations_are_notified_of_their_start_and_end()
    {
        var (s, box) = Make(
            """<Custom customActions="#Box" ease="OutBack"/>""",
            "<CountingMotion/>",
            "Duration=\"0.2\" Delay=\"0.3\" LoopSettings.Enabled=\"true\" LoopSettings.LoopCount=\"2\"");
        var motion = box.Get<CountingMotion>()!;
        s.PlayFromStart();
        Frames(60);
        // Two loops of 0.2 seconds after a delay of 0.3 end at 0.7. Start and completion are
        // reported once for all loops, while EndTime below is the end of a single one. The numbers
        // are inserted into the text so that they get the same decimal separator as the recorded
        // ones.
        Assert.Equal(["cache", "prepare", $"start {0.3}", $"complete {0.7}"], motion.Heard);
        Assert.Equal((0.3f, 0.5f), (motion.StartTime, motion.EndTime));
        // OutBack goes past 1 before it settles, and the action must receive that value uncut.
        Assert.InRange(motion.Highest, 1.05f, 1.2f);
    }

    [Fact]
    public void A_step_can_notify_the_subscribers_of_an_event_one_after_another()
    {
        var heard = new List<float>();
        // Times are rounded to quarters of a second, because calls happen on frames and not at
        // exact moments. Four subscribers spread over one second are called at 0, 0.25, 0.5 and
        // 0.75.
        for (var i = 0; i < 4; i++) AnimSequencer.Subscribe("beat", e => heard.Add(MathF.Round((float)Time.Now * 4) / 4));
        var (s, box) = Make("""
            <Event CustomEventName="beat" EventStyle="CustomStringEventOverDuration"/><Sequencer eventStyle="CustomTargetSequence" sequencer="#Other"/>
            """, """<TestSequencer id="Other" Activation="Never"><Step Target="#Box" Duration="0.5"><MoveRelative Direction="OutTo" Movement="5 0 0"/></Step></TestSequencer>""",
            "Duration=\"1\"");
        s.PlayFromStart();
        Frames(70);
        Assert.Equal([0, 0.25f, 0.5f, 0.75f], heard);
        // The second action plays the other sequencer, which moves the same box by 5 from 10.
        Assert.Equal(15, box.Rect!.AnchoredPosition.X);
    }

    [Fact]
    public void A_step_can_play_clips_and_particles_and_change_materials()
    {
        // The clip's last key is at 2, but the step lasts only 0.5. The scale must still arrive at
        // 3 within the step.
        Assets.Provide("test/turn", Clip.Parse("test/turn", ". scale.x 0,1 2,3"));
        var box = new SceneObject("Box");
        box.Add<ClipPlayer>();
        var particles = box.Add<ParticleSystem>(p => (p.PlayOnStart, p.Rate) = (false, 100));
        var shared = particles.SharedMaterial = new Material((Shader?)null);
        var clip = new UIAnimAnimationAction { AnimationClip = Assets.Load<Clip>("test/turn") };
        var material = new UIAnimMaterialPropertyAction { Direction = StepDirections.OutTo };
        material.Properties.Add(new() { PropertyName = "_Glow", Type = MaterialPropertyEntry.PropertyType.Float, Float = 2 });
        var step = new TestStep { Target = box, Duration = 0.5f };
        foreach (var action in new UIAnimAction[] { clip, material, new UIAnimParticleAction() }) step.Add(action);
        var s = new SceneObject("Sequencer").Add<TestSequencer>(x =>
        {
            x.Settings.Activation = ActivationTriggers.Never;
            x.Steps.Add(step);
        });
        s.PlayFromStart();
        Frames(40);
        Assert.Equal(3, box.LocalScale.X, 0.01);
        Assert.True(particles.IsPlaying && particles.AliveCount > 0);
        var glow = Shader.Property("_Glow");
        // The glow changes in the material that belongs to these particles. The shared one stays
        // at 0, or everything else that uses it would glow too.
        Assert.Equal((2, 0), (particles.Material!.Properties.GetFloat(glow), shared.Properties.GetFloat(glow)));
        s.Clean();
        Assert.Equal((1, 0, 0), (box.LocalScale.X, particles.AliveCount, particles.Material.Properties.GetFloat(glow)));
    }

    /// <summary>
    /// The nodes are (0, 0), (10, 0) and (10, 10). By default the curve is a Catmull-Rom spline
    /// with its end nodes doubled: halfway along the first part, y is (9·0 + 9·0 - 0 - 10) / 16 =
    /// -0.625, a slight swing away from the corner. With Bezier the corner only attracts the curve:
    /// x is 0.5·10 + 0.25·10 = 7.5.
    /// </summary>
    [Theory]
    [InlineData("", 0.25, 5, -0.625)]
    [InlineData("distanceCalc=\"None\"", 0.75, 10.625, 5)]
    [InlineData("curveType=\"Bezier\"", 0.5, 7.5, 2.5)]
    [InlineData("distanceCalc=\"Expensive\"", 1, 10, 10)]
    public void A_path_passes_through_its_nodes(string settings, float progress, float x, float y)
    {
        // The second node finds this object by its identifier, so it has to exist before the path
        // caches its values.
        new SceneObject("Corner") { LocalPosition = new(10, 0, 0) }.Add<FlowTransformProxy>(p => p.Set("corner"));
        var path = Template.Parse("test/path", $"""
            <Template id="test/path"><FlowCustomTransformPathAction {settings}>
              <PathTarget/><PathTarget useProxyIdentifier="true" proxyIdentifier="corner"/><PathTarget fallbackPosition="10 10 0"/>
            </FlowCustomTransformPathAction></Template>
            """).Instantiate().Get<FlowCustomTransformPathAction>()!;
        path.CacheValues();
        path.PerformAction(progress);
        Assert.Equal(new(x, y, 0), path.Object.Position);
    }

    [Fact]
    public void An_object_on_a_path_with_only_one_node_is_placed_at_that_node()
    {
        var path = Template.Parse("test/path", """
            <Template id="test/path">
              <FlowCustomTransformPathAction target="#Box"><PathTarget targetTransform="#Node"/></FlowCustomTransformPathAction>
              <Object name="Box"/><Object name="Node"/>
            </Template>
            """).Instantiate().Get<FlowCustomTransformPathAction>()!;
        path.CacheValues();
        // The node moves after the values were cached, so the path has to read its position when
        // the action is performed.
        path.Object.Find("Node")!.Position = new(4, 5, 0);
        path.PerformAction(0.5f);
        Assert.Equal(new(4, 5, 0), path.Target.Position);
    }

    [Fact]
    public void An_event_in_a_copied_template_calls_the_objects_of_that_copy()
    {
        var template = Template.Parse("test/calls", """
            <Template id="test/calls">
              <TestSequencer Activation="Never"><Step Target="#Box" Duration="0.1">
                <Event EventStyle="CustomTargetEvent"><On event="Event" call="#Box.Active" arg="false"/></Event>
              </Step></TestSequencer>
              <Object name="Box"/>
            </Template>
            """);
        // Both copies contain a "#Box". Only the one in the copy that plays may be hidden, so the
        // call can't be bound to the template or the first copy.
        var (first, second) = (template.Instantiate(), template.Instantiate());
        second.Get<TestSequencer>()!.PlayFromStart();
        Frames(20);
        Assert.True(first.Find("Box")!.Active);
        Assert.False(second.Find("Box")!.Active);
    }

    [Fact]
    public void Particles_play_even_if_their_object_was_hidden_before_the_step()
    {
        // Show comes before Particle in the step, so the object is active again by the time the
        // particles are told to play.
        var (sequencer, box) = Make("<Show/><Particle/>", """<ParticleSystem PlayOnStart="false"/>""");
        box.Active = false;
        sequencer.Cache(force: true);
        sequencer.PlayFromStart();
        Frames(3);
        Assert.True(box.Get<ParticleSystem>()!.IsPlaying);
    }

    [Fact]
    public void An_image_without_a_material_gets_its_own_when_it_is_animated()
    {
        var (sequencer, box) = Make("""
            <MaterialProperty Direction="OutTo">
              <Properties PropertyName="_MainTex" Type="TexEnv" Tiling="3 2"/>
            </MaterialProperty>
            """);
        sequencer.PlayFromStart();
        Frames(40);
        Assert.Equal(new(3, 2, 0, 0), box.Get<Image>()!.DrawnMaterial.MainTextureScaleOffset);
        // A new image still has the normal tiling, which shows that the animation changed a
        // material of the box's own and not the common default.
        Assert.Equal(new(1, 1, 0, 0), new SceneObject("Other").Add<Image>().DrawnMaterial.MainTextureScaleOffset);
    }

    [Theory]
    [InlineData("""<MoveToObject TargetLocator="#There"/>""")]
    [InlineData("""<MoveBetween from="#There" to="#."/>""")]
    public void An_object_stays_in_place_if_the_object_that_it_should_move_to_is_destroyed(string action)
    {
        var (sequencer, box) = Make(action);
        // The target disappears after the sequencer was built but before it plays, so the action
        // meets a reference to a destroyed object.
        sequencer.Object.Find("There")!.DestroyNow();
        sequencer.PlayFromStart();
        // Two frames are early in the step, when a move from some wrong starting place would still
        // be clearly visible.
        Frames(2);
        Assert.Equal(new(10, 20), box.Rect!.AnchoredPosition);
    }
}
