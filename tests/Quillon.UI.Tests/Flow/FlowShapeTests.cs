/*
 * Checks the geometry that shape components give a FlowImage, by examining mesh vertices instead
 * of rendered pixels. Many tests pass a snippet of template markup to Build, which instantiates
 * the image, sets its fill and sprite and then has the image write into a MeshBuilder. GetCorners,
 * Extent and Area reduce that mesh to numbers that can be compared with hand-calculated ones. A
 * test that changes the image afterwards builds a second mesh to see the effect. The engine runs
 * on a headless platform for the length of one test case.
 */
using System.Numerics;
using Quillon.UI.Flow;
using Vantor;
using Vantor.Graphics;
using Vantor.Platforms;
using Vantor.Templates;
using Vantor.UI;

namespace Quillon.UI.Tests.Flow;

public sealed class FlowShapeTests : IDisposable
{
    readonly HeadlessPlatform platform = new(graphics: new NullDevice());

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so the engine is started and
    /// shut down around every single one.
    /// </summary>
    public FlowShapeTests() => Engine.Start(platform);

    public void Dispose()
    {
        // The engine was started with the platform, so it has to stop before the platform is
        // disposed.
        Engine.Shutdown();
        platform.Dispose();
    }

    /// <summary>
    /// Builds a shape on an image of 200 by 100 around the origin, with a sprite whose borders are 10 wide when it is sliced.
    /// </summary>
    static (MeshBuilder Mesh, FlowImage Image) Build(string shape, float fill = 1, bool isSliced = false)
    {
        var image = Template.Parse("shape", $"""<Template id="shape" size="200 100"><FlowImage>{shape}</FlowImage></Template>""")
            .Instantiate().Get<FlowImage>()!;
        image.FillAmount = fill;
        // The texture needs 40 * 40 pixels of 4 bytes, hence the 6400. The last argument puts the
        // same border of 10 on all four sides.
        if (isSliced)
            (image.Type, image.Sprite) =
                (ImageType.Sliced, new(new Texture(40, 40, new byte[6400]), new(0, 0, 40, 40), new(0.5f), 100, new(10)));
        return (Build(image), image);
    }

    static MeshBuilder Build(FlowImage image)
    {
        var mesh = new MeshBuilder();
        // The method isn't public, so it is looked up by name. Renaming it still compiles, but
        // GetMethod then returns null and the tests that build an image's mesh fail here.
        typeof(FlowImage).GetMethod(
            "Populate", System.Reflection.BindingFlags.NonPublic | System.Reflection.BindingFlags.Instance)!.Invoke(image, [mesh]);
        return mesh;
    }

    /// <summary>Returns the left, bottom, right and top end of the visible triangles.</summary>
    static Vector4 Extent(MeshBuilder mesh)
    {
        // Min and Max throw on an empty sequence, so a mesh without visible triangles is reported
        // as all zeros instead.
        var corners = GetCorners(mesh).ToArray();
        return corners.Length == 0
            ? Vector4.Zero : new(corners.Min(p => p.X), corners.Min(p => p.Y), corners.Max(p => p.X), corners.Max(p => p.Y));
    }

    /// <summary>
    /// Walks the index list in steps of three and skips triangles that have collapsed to a line or
    /// point, so invisible leftovers of a cut shape don't widen its extent. The length of the cross
    /// product is twice the triangle's area.
    /// </summary>
    static IEnumerable<Vector3> GetCorners(MeshBuilder mesh)
    {
        for (var i = 0; i < mesh.Indices.Count; i += 3)
        {
            var corners = Enumerable.Range(i, 3).Select(k => mesh.Vertices[mesh.Indices[k]].Position).ToArray();
            if (Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]).Length() < 0.001f) continue;
            foreach (var corner in corners) yield return corner;
        }
    }

    /// <summary>
    /// The tolerance of 0.2 applies to all four ends together, as they are compared as one vector.
    /// </summary>
    static void AssertExtent(float left, float bottom, float right, float top, MeshBuilder mesh) =>
        Assert.True(Vector4.Distance(new(left, bottom, right, top), Extent(mesh)) < 0.2f, $"{Extent(mesh)}");

    /// <summary>
    /// Overlapping triangles count twice and gaps not at all, so a matching area argues against
    /// both.
    /// </summary>
    static float Area(MeshBuilder mesh)
    {
        var corners = GetCorners(mesh).ToArray();
        return corners.Chunk(3).Sum(t => Vector3.Cross(t[1] - t[0], t[2] - t[0]).Length() / 2);
    }

    /// <summary>
    /// The image spans -100 to 100 and -50 to 50, which gives the expected ends. A bar filled to
    /// 0.75 ends at -100 + 0.75 * 200 = 50, and a flipped one at 0.3 starts at 100 - 60 = 40. The
    /// vertical bar with a fill of 0 keeps its minimum of 0.2, so it ends at -50 + 20 = -30. A soft
    /// edge of 8 lies half outside, hence 104 and 54.
    /// </summary>
    [Theory]
    [InlineData("""<CircleCore segments="100"/>""", 1, -100, -50, 100, 50)]
    [InlineData("""<CircleCore segments="100" observeFillAmount="true"/>""", 0.25f, 0, 0, 100, 50)]
    [InlineData("""<CircleCore segments="100" segmentSize="90" anticlockwise="true"/>""", 1, 0, -50, 100, 0)]
    [InlineData("""<ProgressBarCore/>""", 0.75f, -100, -50, 50, 50)]
    [InlineData("""<ProgressBarCore flip="true"/>""", 0.3f, 40, -50, 100, 50)]
    [InlineData("""<ProgressBarCore direction="Vertical" minPercent="0.2" maxPercent="0.8"/>""", 0, -100, -50, 100, -30)]
    [InlineData("""<ProgressBarCore minPixelSize="10"/>""", 0, -100, -50, -90, 50)]
    [InlineData("""<ProgressBarCore minSize="10"/>""", 0, -100, -50, -90, 50)]
    [InlineData("""<SpotlightCore extrusionLength="50"/>""", 1, -150, -100, 150, 100)]
    [InlineData("""<WonkyExtension topRightOffset="10 20"/>""", 1, -100, -50, 110, 70)]
    [InlineData("""<SoftEdgeExtension width="8"/>""", 1, -104, -54, 104, 54)]
    public void The_settings_of_a_shape_determine_its_extent(string shape, float fill, float left, float bottom, float right, float top) =>
        AssertExtent(left, bottom, right, top, Build(shape, fill).Mesh);

    [Theory]
    [InlineData("<SpotlightCore/>"), InlineData("<StarburstCore/>"), InlineData("<BendCore uvSet='Rotate90'/>")]
    public void Shapes_never_show_neighbouring_sprites_of_the_atlas(string shape)
    {
        var image = Build(shape).Image;
        // The sprite starts at pixel 20 of 40 horizontally and ends at pixel 10 of 40 vertically,
        // so its UVs begin at 0.5 and stop at 0.25. Anything beyond would show another part of the
        // texture.
        image.Sprite = new(new Texture(40, 40, new byte[6400]), new(20, 0, 20, 10), new(0.5f));
        Assert.All(Build(image).Vertices.Span.ToArray(), static v => Assert.True(v.UV0 is { X: >= 0.5f, Y: <= 0.25f }, $"{v.UV0}"));
    }

    [Fact]
    public void A_frame_is_filled_even_if_the_borders_of_its_sprite_meet()
    {
        var image = Build("<FrameCore/>").Image;
        // Two borders of 20 use up the whole 40 pixels of the sprite, which leaves no middle part
        // to stretch.
        image.Sprite = new(new Texture(40, 40, new byte[6400]), new(0, 0, 40, 40), new(0.5f), 100, new(20));
        AssertExtent(-100, -50, 100, 50, Build(image));
    }

    /// <summary>
    /// A percentile marker of 0.2 is 40 wide and centred on the fill. At 0.05 the centre is -90, so
    /// it would reach from -110 to -70 and is limited to the image at -100.
    /// </summary>
    [Theory]
    [InlineData("""<ProgressBarCore cutOff="false"/>""", 0.5f, -100, 0)]
    [InlineData("""<ProgressBarCore cutOff="false" flip="true"/>""", 0.25f, 50, 100)]
    [InlineData("""<ProgressBarCore cutOff="false"/>""", 0.05f, -100, -90)]
    [InlineData("""<PercentileCore sizePercent="0.2"/>""", 0.05f, -100, -70)]
    [InlineData("""<PercentileCore sizePercent="0.2"/>""", 0.95f, 70, 100)]
    [InlineData("""<BendCore/>""", 1, -100, 100)]
    public void The_ends_of_a_sliced_sprite_are_always_shown_completely(string shape, float fill, float left, float right) =>
        AssertExtent(left, -50, right, 50, Build(shape, fill, isSliced: true).Mesh);

    /// <summary>
    /// At half fill the moving edge of the bar is at 0, and the offset shifts it from there to 20
    /// or -20 rather than shifting the corner of the full image.
    /// </summary>
    [Theory]
    [InlineData("""<ProgressBarCore/><WonkyExtension topRightOffset="20 0"/>""", -100, 20)]
    [InlineData("""<ProgressBarCore flip="true"/><WonkyExtension topLeftOffset="-20 0"/>""", -20, 100)]
    public void A_corner_offset_applies_to_the_filled_part_of_a_progress_bar(string shape, float left, float right) =>
        AssertExtent(left, -50, right, 50, Build(shape, 0.5f, isSliced: true).Mesh);

    /// <summary>
    /// The sprite has borders on one pair of sides, on the other or on both, so that slices without
    /// any width or height occur too.
    /// </summary>
    [Theory]
    [InlineData("Vertical", 0, 10), InlineData("Horizontal", 0, 10), InlineData("Vertical", 10, 0), InlineData("Vertical", 10, 10)]
    public void A_gradient_fills_the_whole_image_whichever_borders_its_sprite_has(string direction, float sides, float ends)
    {
        var image = Build($"""<GradientCore gradientDirection="{direction}"/>""").Image;
        (image.Type, image.Sprite) = (ImageType.Sliced, new(
            new Texture(40, 40, new byte[6400]), new(0, 0, 40, 40), new(0.5f), 100, new(sides, ends, sides, ends)));
        Assert.Equal(200 * 100, Area(Build(image)), 1f);
    }

    [Fact]
    public void A_ring_has_a_hole()
    {
        // An ellipse with radii of 100 and 50 loses a quarter of its area to a hole of half the
        // radius. The 100 straight segments cover about 8 less than the true curve, which the
        // tolerance of 20 allows for.
        Assert.Equal(MathF.PI * 100 * 50 * 0.75f, Area(Build("""<CircleCore innerRadius="0.5" segments="100"/>""").Mesh), 20f);
        Assert.Equal(
            MathF.PI * 100 * 50 * 0.75f, Area(Build("""<CircleCore innerRadius="0.5" segments="100"/>""", isSliced: true).Mesh), 20f);
    }

    [Fact]
    public void A_soft_edge_fades_outwards_and_leaves_no_gap_inside()
    {
        var vertices = Build("""<SoftEdgeExtension width="8"/>""").Mesh.Vertices.Span.ToArray();
        // Both transparent and opaque vertices must exist, or the loop below could pass without
        // checking one of the two rings.
        Assert.Equal([false, true], vertices.Select(static vertex => vertex.Color.A == 0).Distinct().Order());
        foreach (var vertex in vertices)
            Assert.Equal(vertex.Color.A == 0 ? new Vector3(104, 54, 0) : new(96, 46, 0), Vector3.Abs(vertex.Position));
    }

    [Fact]
    public void Rounded_corners_cut_off_parts_of_the_picture_without_distorting_it()
    {
        MeshBuilder mesh = new();
        // 200 units of width map to 0.5 of the texture and 100 units of height to 0.25, so both
        // axes advance by 1/400 per unit. The UV check below relies on that.
        mesh.AddQuad(new(-100, -50), new(100, 50), Color.White, new(0.5f, 0, 1, 0.25f));
        Template.Parse("round", """<Template id="round"><RoundCorners radius="40"/></Template>""").Instantiate()
            .Get<RoundCorners>()!.Modify(mesh);
        // The fading rim reaches one unit beyond the quad on each side.
        AssertExtent(-101, -51, 101, 51, mesh);
        foreach (var vertex in mesh.Vertices.Span)
        {
            // Vertices of the rim outside the quad must repeat the UV of its edge, so the position
            // is clamped before the UV is calculated.
            var at = Vector2.Clamp(new(vertex.Position.X, vertex.Position.Y), new(-100, -50), new(100, 50));
            Assert.True(Vector2.Distance(new(0.75f + at.X / 400, 0.125f + at.Y / 400), vertex.UV0) < 1e-5f, $"{at}: {vertex.UV0}");
            // With a radius of 40 the corner circles are centred at (60, 10) from the middle. A
            // distance of 40 from there is the outline, where vertices have to be transparent, and
            // those further in must not be.
            var beyond = Vector2.Max(Vector2.Abs(at) - new Vector2(60, 10), Vector2.Zero);
            Assert.Equal(vertex.Color.A == 0, beyond.Length() > 39.5f);
        }
    }

    [Fact]
    public void Equaliser_bars_fill_the_width_of_their_image()
    {
        var image = Build("""<AudioEqualizerCore gapFraction="0.2" shape="Line"/>""").Image;
        image.GetImageComponent<AudioEqualizerCore>()!.SetSamples([1, 0.5f, 1, 1]);
        var mesh = Build(image);
        // Gaps take 0.2 of the width, so four bars share 160 and the first ends at -100 + 40 =
        // -60. Each bar has four vertices, so the second starts at index 4, and its sample of 0.5
        // makes it 50 high around the middle.
        Assert.Equal((-100, -60), (mesh.Vertices[0].Position.X, mesh.Vertices[2].Position.X), Near);
        Assert.Equal((-25, 25), (mesh.Vertices[4].Position.Y, mesh.Vertices[5].Position.Y), Near);
        AssertExtent(-100, -50, 100, 50, mesh);
    }

    static bool Near((float, float) a, (float, float) b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 0.01f;

    /// <summary>
    /// At a fill of 0.25 the line stops before its corner at x = 100, so its height is just the
    /// line width, from 90 to 110.
    /// </summary>
    [Theory]
    [InlineData("", 1, 0, 90, 110, 200)]
    [InlineData("observeFillAmount='true'", 0.25f, 0, 90, 47.5f, 110)]
    [InlineData("lineType='CatmullRom' curveInterval='1'", 1, 10, 90, 110, 200)]
    public void A_line_with_corners_is_drawn_only_up_to_its_fill_amount(
        string fields, float fill, float left, float bottom, float right, float top)
    {
        var image = Build($"<LineCore width='20' cornerResolution='90' {fields}/>", fill).Image;
        image.GetImageComponent<LineCore>()!.SetNodeLocations([new(10, 100, 0), new(100, 100, 0), new(100, 200, 0)]);
        AssertExtent(left, bottom, right, top, Build(image));
    }

    [Theory]
    [InlineData(200)]
    [InlineData(0)]
    public void A_line_faces_the_viewer_whether_it_turns_up_or_down(float y)
    {
        var image = Build("<LineCore width='20'/>").Image;
        image.GetImageComponent<LineCore>()!.SetNodeLocations([new(10, 100, 0), new(100, 100, 0), new(100, y, 0)]);
        var triangles = GetCorners(Build(image)).Chunk(3).ToList();
        // The exact count also keeps the next check from passing on an empty list.
        Assert.Equal(7, triangles.Count);
        // A negative Z means that the corners run clockwise with Y pointing up, and this must hold
        // for both turns.
        Assert.All(triangles, static t => Assert.True(Vector3.Cross(t[1] - t[0], t[2] - t[0]).Z < 0));
    }

    [Fact]
    public void A_tint_group_colours_its_child_images()
    {
        var image = Build("<TintExtension/>").Image;
        var group = new SceneObject("Group").Add<TintGroup>();
        group.SetTint(new(1, 0, 0, 0.5f));
        image.Object.SetParent(group.Object);
        // Colour channels are stored as bytes, so an alpha of 0.5 comes back as 128 / 255.
        Assert.Equal(new Color(1, 0, 0, 128 / 255f), Build(image).Vertices[0].Color);
        var other = new SceneObject("Other").Add<TintGroup>();
        image.Object.SetParent(other.Object);
        // The image has left this group, so the black tint must not reach it. Its new group has no
        // tint set, which leaves the image white.
        group.SetTint(Color.Black);
        Assert.Equal(Color.White, Build(image).Vertices[0].Color);
    }

    [Fact]
    public void A_full_buffer_drops_its_oldest_item()
    {
        CircularBuffer<int> buffer = new(3);
        for (var i = 1; i <= 5; i++) buffer.Add(i);
        // Of the five items 3, 4 and 5 remain. Reverse runs from newest to oldest, while index 0
        // is the oldest.
        Assert.Equal([5, 4, 3], buffer.Reverse());
        Assert.Equal((3, 5), (buffer[0], buffer[2]));
    }
}
