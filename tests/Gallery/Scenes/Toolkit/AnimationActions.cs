/*
 * Shows what each animation action does, by applying it to a box of its own in a labelled row. The
 * table Rows holds the markup for each action, and Build inserts it into one common template,
 * which it parses and instantiates per row. There is no Update, because the motions run by
 * themselves once they are created.
 */
using Vantor.Animation;
using Vantor.Text;

namespace Gallery.Scenes.Toolkit;

/// <summary>A row for each kind of action that an animation step can have. All of them start together.</summary>
public sealed class AnimationActions : GalleryScene
{
    /// <summary>
    /// Two small marks for the actions that need places. A lies where the box starts, at 480, and B
    /// lies 480 further right.
    /// </summary>
    const string Marks = """<Object name="A" at="left" offset="480 0" size="6 6"/><Object name="B" at="left" offset="960 0" size="6 6"/>""";

    /// <summary>
    /// The name serves as label, object name and template id. Actions goes into the step that moves
    /// the box, and More stands beside the box, for objects that an action refers to by name or id.
    /// </summary>
    static readonly (string Name, string Actions, string More)[] Rows =
    [
        ("Fade", """<Fade Alpha="0"/>""", ""),
        ("Scale", """<Scale Ease="OutBack"/>""", ""),
        ("Rotate", """<Rotate Direction="OutTo" RotationMode="Relative" Rotation="0 0 -360"/>""", ""),
        ("MoveRelative", """<MoveRelative Movement="400 0 0" Ease="OutBack"/>""", ""),
        ("MoveBetween", """<MoveBetween from="#A" to="#B"/>""", Marks),
        ("MoveToObject", """<MoveToObject Direction="OutTo" TargetLocator="#B"/>""", Marks),
        ("Fly", """<Fly Travel="Right" Distance="600" Ease="OutCubic"/>""", ""),
        ("Resize", """<Resize Direction="OutTo" Size="500 20" PixelPerfect="true"/>""", ""),
        ("Punch", """<Punch Control="Scale" Amount="0.6 0.6 0" Vibrato="4"/>""", ""),
        ("Shake", """<Shake Strength="30"/>""", ""),
        ("Color", """<Color Direction="OutTo" Color="#6CF5C2FF"/>""", ""),
        ("Gradient", """<Gradient Gradient="0 #FF6B5EFF, 0.5 #FFC14DFF, 1 #6CF5C2FF"/>""", ""),
        ("FillAmount", """<FillAmount/>""", ""),
        ("Hide", """<Hide/>""", ""),
        ("Show", """<Show/>""", ""),
        ("Animation", """<Animation AnimationClip="@motions/swell"/>""", ""),
        ("Sequencer", """<Sequencer eventStyle="CustomTargetSequence" sequencer="#Other"/>""",
            """<FlowMotion id="Other" Activation="Never"><Step Target="#Box" Duration="0.5"><Scale Direction="OutTo" Scale="2 0.5 1"/></Step></FlowMotion>"""),
        ("CurveMoveAction", """<CurveMoveAction from="#A" to="#B" curve="0,0 0.5,0.15 1,0"/>""", Marks),
        ("Colorable", """<Colorable Color="#6CF5C2FF"/>""", ""),
        ("Fadeable", """<Fadeable Direction="OutTo" Alpha="0.5" FadeMode="Multiply"/>""", ""),
        ("Custom", """<Custom customActions="#Turn"/>""", """<RotateCustomAction id="Turn" target="#Box" offset="0 0 90"/>"""),
    ];

    /// <summary>
    /// Leaves a short rest after the steps, which end at 1.1 seconds: 0.1 of delay and 1 of
    /// movement.
    /// </summary>
    public override float Duration => 1.2f;

    public override void Build()
    {
        AddCamera(default);
        TemplateValues.RegisterAssembly(typeof(FlowMotion).Assembly);
        // The "Animation" row refers to this clip by the same path, so it is provided before the
        // rows are created. The box becomes twice as wide and 0.3 times as high at half a second,
        // and is back to normal at one second.
        Assets.Provide("motions/swell", Clip.Parse("motions/swell", ". scale.x 0,1 0.5,2 1,1\n. scale.y 0,1 0.5,0.3 1,1"));
        var canvas = Interface.AddCanvas(new(1080, 1920));
        for (var i = 0; i < Rows.Length; i++)
        {
            var (name, actions, more) = Rows[i];
            // The 21 rows just fit the canvas height of 1920: the last one starts at 20 + 20 * 89
            // = 1800 and ends at 1880.
            var row = Interface.Add(canvas, name, 0, 20 + i * 89, 1080, 80);
            var label = Interface.AddLabel(row, name, 36, Interface.Porcelain, 40);
            label.Align = TextAlign.Left;
            // One kind of box serves all actions, so it carries what single ones need: a filled
            // image for FillAmount and a ClipPlayer for Animation.
            Template.Parse("motions/" + name, $"""
                <Template id="motions/{name}" at="fill">
                  {more}
                  <FlowMotion><Step Target="#Box" Delay="0.1" Duration="1">{actions}</Step></FlowMotion>
                  <Object name="Box" at="left" offset="480 0" size="120 60"><Image color="#FF6B5EFF" type="Filled" fillMethod="Horizontal"/><ClipPlayer/></Object>
                </Template>
                """).Instantiate(row.Object);
        }
    }
}
