/*
 * Builds a small landscape in Build from meshes and templates: sky, ground, ball, figures, a
 * source of light rays, a baked cube and a screen with its own camera. Four lighting presets are
 * scheduled with At, one second apart. Update swings the ball, which the figures were told to look
 * at. Some steps depend on earlier ones: the ball comes before the figures, and materials are
 * provided before the templates that name them.
 */
using Quillon.UI.Scenery;

namespace Gallery.Scenes.Toolkit;

/// <summary>
/// A landscape at noon, in the afternoon, at dusk and at night, with light rays, a screen, baked light, and heads that turn to a moving
/// ball.
/// </summary>
public sealed class Scenery : GalleryScene
{
    SceneObject ball = null!;

    /// <summary>
    /// Gives each of the four presets, which start at 0, 1, 2 and 3, one second.
    /// </summary>
    public override float Duration => 4;

    public override void Build()
    {
        var lit = new Material(Assets.Load<Shader>("lit")) { Name = "lit" };
        var camera = Template.Parse("camera", """
            <Template id="camera">
              <Camera/><MainCamera/><GodRaysImageEffect effectShader="@god_rays" threshold="0.9" intensity="0.02"/>
            </Template>
            """).Instantiate();
        (camera.LocalPosition, camera.LocalAngles) = (new(0, 3, -8), new(12, 0, 0));

        var sky = new SceneObject("Sky") { LocalScale = new(400) };
        // This same material goes to the gradient setter further down, so it must stay one shared
        // instance.
        var blue = new Material(Assets.Load<Shader>("sky"));
        blue.Properties.Set(Shader.Property("ENABLE_SUN"), 1);
        sky.Add<MeshRenderer>(r => (r.Mesh, r.SharedMaterial) = (Shapes.Cube(), blue));

        new SceneObject("Ground").Add<MeshRenderer>(
            r => (r.Mesh, r.SharedMaterial) = (Shapes.Strip(40, 60, 1, Color.FromRgba(0x7B5CC8FF)), lit));
        // AddFigure reads this field, so the ball has to exist before the loop below.
        ball = Add("Ball", Shapes.Cube(), new(lit) { Color = Color.FromRgba(0xFF6B5EFF) }, new(0, 1, -3), 0.4f);
        // The figures look at the left eye of a character, and find that eye by this name.
        _ = new SceneObject("bn_l_eye", ball);
        // The figures stand at x -2, 0 and 2, with the middle one a unit further from the camera.
        for (var i = 0; i < 3; i++) AddFigure(new(i * 2 - 2, 0, i == 1 ? 0 : -1), lit);

        // The light rays fall through a window, which only the rays' own camera draws.
        var window = Add("Window", Shapes.Cube(), new Material(Material.Plain), new(0, 6, 14), 1);
        window.Layer = 1;
        Assets.Provide("rays", new Material(Assets.Load<Shader>("god_extrusion")) { Color = Color.FromRgba(0xFFC14DFF) });
        Template.Parse("rays_source", "<Template id=\"rays_source\"><GodLightSource imageEffect=\"@rays\"/></Template>")
            .Instantiate().LocalPosition = new(0, 6, 14);

        // One cube is lit by a light probe, whose light is baked into the cube's vertices.
        Template.Parse("probe", """
            <Template id="probe"><LightProbe ambient="#303060" lightColor="#FFB060" towardsLight="-1 1 -1"/></Template>
            """).Instantiate();
        // Makes the plain material behave like a solid one: it draws with the geometry, writes
        // depth and leaves out back faces.
        Material unlit = new(Material.Plain) { Queue = RenderQueue.Geometry, WritesDepth = true, Cull = CullMode.Back };
        var baked = Add("Baked", Shapes.Cube(), unlit, new(-3.4f, 1, 3), 2);
        baked.LocalAngles = new(0, 30, 0);
        // Baking comes last, once the probe exists and the cube has its mesh, place and angle. The
        // result stays in the vertices, so a cube turned later would keep the light of this pose.
        baked.Add<LightProbesToVertColour>().Bake();

        // A screen that shows the landscape from above.
        Assets.Provide("screen", new Material(Material.Plain));
        var screen = Template.Parse("mirror", """
            <Template id="mirror">
              <RenderToTexture captureType="EveryFrame" disableOnCapture="false" receivers="#Screen"/>
              <Object name="Eye"><Camera fieldOfView="50"/></Object>
              <Object name="Screen"><MeshRenderer sharedMaterial="@screen"/></Object>
            </Template>
            """).Instantiate();
        // The camera hangs 14 units up and is pitched by 90 degrees, so it looks straight down.
        var eye = screen.Find("Eye")!;
        (eye.LocalPosition, eye.LocalAngles) = (new(0, 14, 0), new(90, 0, 0));
        var shown = screen.Find("Screen")!;
        (shown.LocalPosition, shown.LocalScale) = (new(2, 1.2f, 3), new(2.6f));
        // The template gives the screen its material, and the mesh is added here.
        shown.Get<MeshRenderer>()!.Mesh = Shapes.Square();

        var times = new SceneObject("Times").Add<LightingPresetController>();
        var setter = Template.Parse("gradient", """
            <Template id="gradient"><SkyGradientSetter getGradientFromThis="true" updatePerFrame="true"/></Template>
            """).Instantiate();
        // This renderer has no mesh and draws nothing itself. It holds the sky's material, so that
        // a gradient set on it shows in the sky.
        setter.Add<MeshRenderer>(r => r.SharedMaterial = blue);
        At(0, times.LightingPresetMidDay);
        At(1, times.LightingPresetAfternoon);
        At(2, times.LightingPresetDusk);
        At(3, times.LightingPresetNight);
    }

    /// <summary>
    /// Makes an object without a parent, so place is in world space, and scales it evenly. The
    /// object is returned for callers that change it further.
    /// </summary>
    static SceneObject Add(string name, Mesh mesh, Material material, Vector3 place, float size)
    {
        var made = new SceneObject(name) { LocalPosition = place, LocalScale = new(size) };
        made.Add<MeshRenderer>(r => (r.Mesh, r.SharedMaterial) = (mesh, material));
        return made;
    }

    /// <summary>
    /// Builds a figure from a LookAt root with a head and eyes, and a separate body. The bone names
    /// in the template are the ones looked up below.
    /// </summary>
    void AddFigure(Vector3 place, Material lit)
    {
        var figure = Template.Parse("figure", """
            <Template id="figure">
              <LookAt headInfluence="0.8" headLimit="60 80 10"/>
              <Object name="bn_head"><Object name="bn_l_eye"/><Object name="bn_r_eye"/></Object>
            </Template>
            """).Instantiate();
        figure.LocalPosition = place;
        // Half a turn makes the figure face the camera and the ball, since its eyes lie on the
        // positive z side of the head.
        figure.LocalAngles = new(0, 180, 0);
        figure.Get<LookAt>()!.LookAtCharacter(ball);
        // The body is not a child of the figure, so it needs the full world position and does not
        // follow if the figure is moved later.
        Add("Body", Shapes.Cube(), lit, place + new Vector3(0, 0.5f, 0), 1);
        var head = figure.Find("bn_head")!;
        head.LocalPosition = new(0, 1.5f, 0);
        // The size is set on the skull and not on the head, because a scaled head would also scale
        // the offsets of the eyes.
        Put(head, "Skull", new(0, 0, 0), new(0.8f), Color.White);
        foreach (var (name, side) in (ReadOnlySpan<(string, float)>)[("bn_l_eye", -0.2f), ("bn_r_eye", 0.2f)])
        {
            var eye = head.Find(name)!;
            // The 0.4 is half the skull's size of 0.8, which brings the eye forward to the front
            // of the face.
            eye.LocalPosition = new(side, 0.1f, 0.4f);
            Put(eye, "Pupil", new(0, 0, 0.02f), new(0.14f), Color.Black);
        }

        // Unlike Add, this hangs the part under a parent, so it turns along with the head. Each
        // part gets its own material made from lit, so its colour does not spread to the ground or
        // the bodies.
        void Put(SceneObject parent, string name, Vector3 at, Vector3 size, Color color)
        {
            var part = new SceneObject(name, parent) { LocalPosition = at, LocalScale = size };
            part.Add<MeshRenderer>(r => (r.Mesh, r.SharedMaterial) = (Shapes.Cube(), new(lit) { Color = color }));
        }
    }

    public override void Update(float time)
    {
        // The ball swings between x -4 and 4 and needs about 2.9 seconds for a full swing. At time
        // 0 this is the place that Build gave it.
        ball.LocalPosition = new(4 * MathF.Sin(time * 2.2f), 1, -3);
        base.Update(time);
    }
}
