using System.Numerics;
using Vantor.Animation;
using Vantor.Templates;
using Vantor.UI;

namespace Vantor.Tests.Core;

public sealed class TemplateTests : EngineTest
{
    [Flags] enum Sides { None, Left, Right }

    interface IPart;

    abstract class AnyPart : Component
    {
        [Authored] public string Family = "";
    }

    // These classes have other names than the engine's, since templates find classes by name.
    class PanelPart : AnyPart, IPart
    {
        [Authored] string title = "";
        [Authored] public Sides Sides;
        [Authored] public Vector3 Offset;
        [Authored] public Color Tint;
        [Authored] public Curve? Shape;
        [Authored] public int Limit
        {
            get;
            set => field = value >= 0 ? value : throw new InvalidOperationException("There is no negative limit.");
        }
        [Authored] public int[] Numbers = [];
        [Authored] public List<PanelPart> Others = [];
        [Authored] public IPart? Part;
        [Authored] public List<MotionStep> Steps = [];
        [Authored(Inline = true)] public MotionSettings Settings = new();
        public readonly EventList Finished = new();
        public event Action<int>? Counted;
        public int Validated, Shown;
        public string Title => title;
        public void Count(int n) => Counted?.Invoke(n);
        void Show(int n) => Shown += n;
        protected override void OnValidate()
        {
            if (Shape?.Keys.Count == 0) throw new InvalidOperationException("The shape is empty.");
            Validated++;
            Numbers = [.. Numbers, Steps.Count];
        }
    }

    sealed class SpecialPanelPart : PanelPart
    {
        [Authored] public SceneObject Needed = null!;
    }

    sealed class CorePart : Component
    {
        [Authored] public HolderPart? Holder;
    }

    sealed class HolderPart : Component
    {
        [Authored] public CorePart? Core;
        [Authored] public MotionAction Single = new MotionFadeAction();
    }

    sealed class MotionSettings
    {
        [Authored] public float Delay;
        [Authored] public MotionLoops Loops = new();
    }

    sealed class MotionLoops
    {
        [Authored] public bool Enabled;
        [Authored] public int Count = 1;
    }

    sealed class MotionStep
    {
        [Authored] public SceneObject? Target;
        [Authored] public float Duration = 1;
        [Authored] public MotionFadeAction Fade = new();
        [Authored] public MotionAction[] Actions = [];
    }

    [ShortName("Motion", "Action")]
    abstract class MotionAction
    {
        [Authored] public bool Enabled;
    }

    sealed class MotionFadeAction : MotionAction { [Authored] public float Alpha = 1; }
    sealed class MotionTurnAction : MotionAction { [Authored] public float Angle; }

    static Template Parse(string id, string content) => Template.Parse(id, content);

    [Fact]
    public void Changes_to_a_copy_do_not_affect_later_copies()
    {
        var template = Parse("panel", """<Template id="panel"><PanelPart title="hello" offset="1 2 3" limit="4" part="#."/></Template>""");
        for (var times = 0; times < 3; times++)
        {
            var copy = template.Instantiate().Get<PanelPart>()!;
            Assert.Equal(("hello", new Vector3(1, 2, 3), 4, "", 0), (copy.Title, copy.Offset, copy.Limit, copy.Family, copy.Others.Count));
            Assert.Same(copy, copy.Part);
            (copy.Offset, copy.Limit, copy.Family) = (default, 0, "changed");
            copy.Others.Add(copy);
        }
    }

    [Fact]
    public void A_dialog_is_built_as_its_template_says()
    {
        Parse("controls/button", """
            <Template id="controls/button" size="400 120">
              <PanelPart title="plain"/>
              <Object name="Label"><PanelPart title="inner" numbers="1 2"/></Object>
            </Template>
            """);
        var template = Parse("dialogs/info", """
            <Template id="dialogs/info" at="fill">
              <PanelPart title="Hello, you" sides="Left Right" Offset="1 2 3" Tint="#FF000080" shape="0,0 1,1" Numbers="4 5" part="#Ok" Others="#Ok #Last" Delay="0.5">
                <Loops Count="3"/>
                <Step Target="#Panel" Duration="0.25"><Fade Alpha="0"/><Turn Angle="90"/></Step>
                <Step/>
                <On event="Finished" call="#Ok.Show" arg="3"/>
                <On event="Counted" call="#Ok.Show"/>
              </PanelPart>
              <Object name="Panel" at="center" size="900 560">
                <HolderPart id="Holder"><CorePart/></HolderPart>
                <Use template="controls/button" name="Ok" at="bottom" inset="0 40">
                  <Set on="Label" PanelPart.title="ok"/>
                  <Set PanelPart.Steps="" PanelPart.sides="Right"/>
                </Use>
                <Object name="Last" at="top" height="90" active="false"><PanelPart Part="#Ok/Label"/></Object>
              </Object>
            </Template>
            """);

        var o = template.Instantiate();
        var main = o.Get<PanelPart>()!;
        var ok = o.Find("Panel/Ok")!.Get<PanelPart>()!;
        var last = o.Find("Panel/Last")!.Get<PanelPart>()!;
        Assert.Equal(("Hello, you", Sides.Left | Sides.Right, new Vector3(1, 2, 3)), (main.Title, main.Sides, main.Offset));
        Assert.Equal(0.502f, main.Tint.A, 0.001f);
        Assert.Equal(1, main.Shape!.Evaluate(1));
        Assert.Equal([4, 5, 2], main.Numbers); // OnValidate has added the last number
        Assert.Same(ok, main.Part);
        Assert.Equal([ok, last], main.Others);
        Assert.Equal((0.5f, 3, true), (main.Settings.Delay, main.Settings.Loops.Count, main.Settings.Loops.Enabled));

        var step = main.Steps[0];
        Assert.Equal(2, main.Steps.Count);
        Assert.Same(o.Find("Panel"), step.Target);
        Assert.Equal((0.25f, 0f, true), (step.Duration, step.Fade.Alpha, step.Fade.Enabled));
        Assert.Equal(90, Assert.IsType<MotionTurnAction>(Assert.Single(step.Actions)).Angle);

        Assert.Equal(("plain", Sides.Right), (ok.Title, ok.Sides));
        Assert.Equal("ok", ok.Object.Children[0].Get<PanelPart>()!.Title);
        Assert.Same(ok.Object.Children[0].Get<PanelPart>(), last.Part);
        var holder = o.GetInChildren<HolderPart>()!;
        Assert.True(holder.Core != null && holder.Core.Holder == holder);

        main.Finished.Invoke();
        main.Count(4);
        Assert.Equal(7, ok.Shown);
        Assert.Equal(0, template.Original.Find("Panel/Ok")!.Get<PanelPart>()!.Shown);
        Assert.Equal(1, template.Get<PanelPart>()!.Validated);

        Assert.Equal(new Vector2(900, 560), o.Find("Panel")!.Rect!.Area.Size);
        Assert.Equal(new Vector2(900, 90), last.Rect.Area.Size);
        Assert.Equal(new Vector2(400, 120), ok.Rect.Area.Size);
        Assert.Equal(-560 / 2 + 40 + 60, ok.Object.LocalPosition.Y);
    }

    [Fact]
    public void A_variant_changes_only_the_objects_that_it_names()
    {
        Parse("base", """<Template at="center" size="100 50"><PanelPart title="a"/><Object name="In" size="10"><PanelPart id="deep" title="b"/></Object></Template>""");
        var o = Parse("variant", """
            <Template extends="base" height="70">
              <Set on="In" size="20 30" active="false"/>
              <Set on="#deep" title="c"><Step Duration="2"/></Set>
              <Object name="More"/>
            </Template>
            """).Instantiate();
        Assert.Equal(new Vector2(100, 70), o.Rect!.Area.Size);
        var inner = o.Find("In")!;
        Assert.Equal((false, new Vector2(20, 30), "c"), (inner.Active, inner.Rect!.Area.Size, inner.Get<PanelPart>()!.Title));
        Assert.Equal(2, inner.Get<PanelPart>()!.Steps[0].Duration);
        Assert.Equal("a", o.Get<PanelPart>()!.Title);
        Assert.NotNull(o.Find("More")!.Rect);
    }

    [Fact]
    public void A_base_template_sets_fields_of_components_that_its_variants_add()
    {
        Parse("family", "<Template><AnyPart family=\"base\"/></Template>");
        Assert.Equal("base", Parse("heir", "<Template extends=\"family\"><PanelPart/></Template>").Get<PanelPart>()!.Family);
        Assert.Equal("own", Parse("other", "<Template extends=\"family\"><PanelPart family=\"own\"/></Template>").Get<PanelPart>()!.Family);
    }

    [Theory]
    [InlineData("<NoSuchPart/>", "no component \"NoSuchPart\"")]
    [InlineData("<PanelPart colour='1'/>", "PanelPart has no \"colour\"")]
    [InlineData("<PanelPart sides='Top'/>", "\"Top\" isn't one of None, Left, Right")]
    [InlineData("<PanelPart part='#Nowhere'/>", "no \"Nowhere\"")]
    [InlineData("<PanelPart offset='1 2'/>", "3 numbers")]
    [InlineData("<PanelPart delay='0,5'/>", "'0,5'")]
    [InlineData("<Object pivot='0,5'/>", "'0,5'")]
    [InlineData("<PanelPart limit='-1'/>", "no negative limit")]
    [InlineData("<PanelPart shape=''/>", "shape is empty")]
    [InlineData("<PanelPart><Stop/></PanelPart>", "no place for <Stop>")]
    [InlineData("<SpecialPanelPart/>", "needs its \"Needed\"")]
    [InlineData("<Use template='none'/>", "no template \"none\"")]
    [InlineData("<Use template='wrong'/>", "contains itself")]
    [InlineData("<Set on='Other' active='true'/>", "no \"Other\"")]
    [InlineData("<PanelPart><On event='Ended' call='#.Show'/></PanelPart>", "no event \"Ended\"")]
    [InlineData("<PanelPart><On event='Finished' call='#.Hide'/></PanelPart>", "nothing called \"Hide\"")]
    [InlineData("<Object at='above'/>", "\"above\" is no place")]
    [InlineData("<Object>", "")]
    public void The_error_for_an_invalid_template_names_its_file_and_line(string line, string message)
    {
        var e = Assert.Throws<TemplateException>(() => Parse("wrong", $"<Template>\n\n  {line}\n</Template>"));
        Assert.Contains(message, e.Message);
        Assert.Equal("templates/wrong.xml", e.File);
        Assert.True(message.Length == 0 || message == "contains itself" || e.Line == 3, e.Message);
    }
}
