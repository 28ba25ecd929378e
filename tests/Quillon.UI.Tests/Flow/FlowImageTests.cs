/*
 * Tests images whose mesh is built by an optional core component and then changed by mutators. The
 * constructor starts the engine without a window and makes an image of 200 by 100 around its
 * centre, so x runs from -100 to 100. Tests attach a core with AddGradient or add mutators, call
 * Build for the mesh, and compare positions and colours of its vertices. The last test checks
 * which touches a sprite accepts.
 */
using System.Numerics;
using Quillon.UI.Flow;
using Vantor;
using Vantor.Animation;
using Vantor.Graphics;
using Vantor.Platforms;
using Vantor.Templates;
using Vantor.UI;

namespace Quillon.UI.Tests.Flow;

public sealed class FlowImageTests : IDisposable
{
    readonly HeadlessPlatform platform = new(graphics: new NullDevice());
    readonly TestImage image;

    public FlowImageTests()
    {
        Engine.Start(platform);
        image = new SceneObject("Image").Add<TestImage>();
        image.Rect.SizeDelta = new(200, 100);
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }

    sealed class TestImage : FlowImage
    {
        /// <summary>
        /// Fills a new mesh at once, so a test can look at it without drawing a frame.
        /// </summary>
        public MeshBuilder Build()
        {
            var mesh = new MeshBuilder();
            Populate(mesh);
            return mesh;
        }
    }

    /// <summary>Scales or moves all vertices, so that their positions show in which order mutators were applied.</summary>
    sealed class Mover : FlowImageMutator
    {
        public float Factor = 1, By;
        public override void OnPopulateMesh(MeshBuilder toFill)
        {
            // The vertex is taken by reference, since changing a copy would leave the mesh as it
            // was.
            foreach (ref var vertex in toFill.Vertices.Span) vertex.Position.X = vertex.Position.X * Factor + By;
        }
    }

    [Fact]
    public void An_image_can_have_its_core_component_on_another_object()
    {
        var template = Template.Parse("image", """
            <Template id="image"><FlowImage flowImageCore="#Core"/><Object name="Core"><GradientCore/></Object></Template>
            """);
        var image = template.Instantiate().Get<FlowImage>()!;
        // The core has to know its image even though it sits on another object.
        Assert.Same(image, image.GetImageComponent<GradientCore>()!.Image);
    }

    /// <summary>
    /// Black to white, opaque throughout. The arguments move the two stops, so that tests can leave
    /// part of the range outside them.
    /// </summary>
    static Gradient TwoColors(float from = 0, float to = 1) =>
        new([new(Color.Black, from), new(Color.White, to)], [new(1, from), new(1, to)]);

    GradientCore AddGradient(Gradient gradient)
    {
        var core = image.Object.Add<GradientCore>();
        image.SetCore(core);
        core.Gradient = gradient;
        return core;
    }

    static float[] Xs(MeshBuilder mesh) => [.. mesh.Vertices.Span.ToArray().Select(v => v.Position.X)];

    [Fact]
    public void An_image_is_built_by_its_core_component_and_then_by_its_mutators_in_order()
    {
        Assert.Equal([-100, -100, 100, 100], Xs(image.Build()));
        var twice = image.Object.Add<Mover>(m => m.Factor = 2);
        var on = image.Object.Add<Mover>(m => m.By = 10);
        image.AddMutator(twice);
        image.AddMutator(on);
        on.Enabled = false;
        // Doubling comes first: -100 * 2 + 10 = -190. The other order would give (-100 + 10) * 2 =
        // -180. The second mutator is applied although it is disabled.
        Assert.Equal([-190, -190, 210, 210], Xs(image.Build()));

        var core = AddGradient(TwoColors());
        // The core is listed first although it was added last, because it builds the mesh that the
        // mutators change.
        Assert.Equal([core, twice, on], image.FlowImageComponents);
        Assert.Same(twice, image.GetImageComponent<Mover>());
        core.Destroy();
        twice.Destroy();
        Engine.Frame();
        Assert.False(image.HasCoreComponent);
        // Without its core the image builds its own rectangle again, and only the remaining
        // mutator moves it: -100 + 10 = -90.
        Assert.Equal([-90, -90, 110, 110], Xs(image.Build()));
    }

    [Fact]
    public void A_component_without_an_image_returns_default_values()
    {
        var core = image.Object.Add<GradientCore>();
        Assert.Equal((Color.White, Vector2.Zero, null), (core.Color, core.Size, core.Sprite));
        // Channels are limited to the range 0 to 1 and rounded to steps of 1/255: 0.5 * 255 =
        // 127.5 becomes 128.
        Assert.Equal(new(1, 128 / 255f, 0, 1), new Color(1.002f, 0.5f, -0.1f).ToVertexColor());
    }

    [Theory]
    // The expected numbers are the x positions of two rectangles. The first one reaches from the image's left side to the first stop, and
    // the second one from there to the last stop.
    [InlineData(0, 1, new float[] { -100, -100, -100, -100, -100, 100, 100, -100 })]
    [InlineData(0.25f, 0.75f, new float[] { -100, -50, -50, -100, -50, 50, 50, -50 })]
    public void The_mesh_of_a_linear_gradient_has_an_edge_at_each_stop(float from, float to, float[] expected)
    {
        AddGradient(TwoColors(from, to));
        var mesh = image.Build();
        Assert.Equal(expected, Xs(mesh));
        // The first rectangle has white on its outer side and black at the first stop. Vertices 0
        // and 3 are the outer ones.
        Assert.Equal([Color.White, Color.Black, Color.Black, Color.White], mesh.Vertices.Span[..4].ToArray().Select(v => v.Color));
    }

    [Fact]
    public void A_radial_gradient_reaches_the_farthest_corner()
    {
        var mesh = new MeshBuilder();
        GradientCore.PopuplateRadialMesh(mesh, null, new(200, 100), new(0.5f), 5, null, TwoColors());
        // The mesh has a hub and 16 points around the edge.
        Assert.Equal((17, 16 * 3), (mesh.Vertices.Count, mesh.Indices.Count));
        Assert.Equal((Color.Black, Color.White), (mesh.Vertices[0].Color, mesh.Vertices[1].Color));
        // The first point on the edge is a corner, so the last colour is reached there and not at
        // the nearer sides.
        Assert.Equal(new(-100, 50, 0), mesh.Vertices[1].Position);

        // A gradient that ends before the edge leaves the corners empty.
        GradientCore.PopuplateRadialMesh(mesh, null, new(200, 100), new(0.5f), 5, null, TwoColors(0, 0.5f));
        // The corner is about 111.8 from the centre, and the gradient ends halfway, at 55.9. The
        // call also replaces the mesh of the first one, or vertex 1 would still be the corner.
        Assert.Equal(MathF.Sqrt(100 * 100 + 50 * 50) / 2, mesh.Vertices.Span[1].Position.Length(), 3);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_nine_slice_is_shaded_across_its_cells_without_gaps_or_overlaps(bool reversed)
    {
        var image = Template.Parse("gradient", $"""
            <Template id="gradient" size="200 100">
              <TestImage Type="Sliced"><GradientCore gradient="0 #000000, 0.25 #FFFFFF, 1 #000000" gradientReversed="{reversed}"/></TestImage>
            </Template>
            """).Instantiate().Get<TestImage>()!;
        // Without a sprite there are no borders to slice by, and the mesh is empty.
        Assert.Empty(Xs(image.Build()));
        // The borders are 10 of 40 pixels wide, a quarter of the sprite, which is just where the
        // gradient has its middle stop.
        image.Sprite = new(new Texture(40, 40), new(0, 0, 40, 40), new(0.5f), 100, new(10));

        var mesh = image.Build();
        var area = 0f;
        for (var i = 0; i < mesh.Vertices.Count; i += 4)
        {
            // Vertices 0 and 2 of each quad are opposite corners. Gaps would make the sum smaller
            // than the image and overlaps larger.
            var size = mesh.Vertices[i + 2].Position - mesh.Vertices[i].Position;
            area += size.X * size.Y;
        }
        Assert.Equal(200 * 100, area, 1);
        // The gradient is white at 0.25. This is where the sprite's left border ends, or its right border if the gradient is reversed.
        var brightest = mesh.Vertices.Span.ToArray().Where(v => v.Color == Color.White).Select(v => v.Position.X).Distinct();
        // The gradient follows the sprite and is stretched with its cells: the border is 10 wide,
        // so white is at -100 + 10 = -90. Spread evenly over the image, it would be at -50.
        Assert.Equal([reversed ? 90 : -90], brightest);
    }

    [Fact]
    public void A_four_corner_gradient_is_multiplied_with_the_colour_of_the_image()
    {
        image.Color = new(1, 1, 0);
        var extension = image.Object.Add<GradientExtension>();
        image.AddMutator(extension);
        extension.SetColours(Color.White, Color.Black, Color.Black, Color.White);
        // Vertices run round the rectangle, so 0 and 2 are opposite corners, whereas the colours
        // are given with the second and third opposite each other. White times yellow is yellow,
        // and black stays black.
        Assert.Equal([Color.Black, new(1, 1, 0), Color.Black, new(1, 1, 0)], image.Build().Vertices.Span.ToArray().Select(v => v.Color));
        // The asset takes the place of the four colours. A new one has no effect on the image's
        // own colour.
        extension.GradientAsset = new();
        Assert.All(image.Build().Vertices.Span.ToArray(), v => Assert.Equal(new(1, 1, 0), v.Color));
    }

    [Fact]
    public void Touches_on_transparent_parts_of_a_sprite_are_ignored()
    {
        // A sprite of two by two pixels within a larger texture. All but its lower left pixel are transparent.
        var rgba = new byte[4 * 4 * 4];
        // Sets the alpha of pixel (1, 1), the lower left one of the sprite: (1 * 4 + 1) * 4 + 3 =
        // 23.
        rgba[(1 * 4 + 1) * 4 + 3] = 255;
        image.Sprite = new(new(4, 4, rgba), new(1, 1, 2, 2), new(0.5f));
        var filter = image.Object.Add<SpriteMeshRaycastFilter>();
        var area = image.Rect.ScreenArea;
        // A quarter of the way across is the middle of the lower left pixel, and three quarters
        // the middle of the upper right one.
        Assert.True(filter.Accepts(area.Min + area.Size * 0.25f));
        Assert.False(filter.Accepts(area.Min + area.Size * 0.75f));
        image.Sprite = null;
        // With no sprite there is nothing to hit, so the same point is refused.
        Assert.False(filter.Accepts(area.Min + area.Size * 0.25f));
    }
}
