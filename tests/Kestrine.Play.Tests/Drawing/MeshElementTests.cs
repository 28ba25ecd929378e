/*
 * Checks how a mesh is laid out along a track when its length changes, with fixed bands that keep
 * their proportions and other bands that stretch. Element builds a small mesh and a template with
 * the given bands, and each test then calls the layout methods and compares the results.
 * Lengthwise reduces the mesh to one position for each of its six rows of vertices.
 */
namespace Kestrine.Play.Tests.Drawing;

/// <summary>Tests a mesh that is 10 long and 2 wide, with vertices at 0, 2, 4, 6, 8 and 10, which are the ends of its bands.</summary>
public sealed class MeshElementTests : PlayTest
{
    /// <summary>
    /// Bands are written as pairs of fractions, such as "0-0.2 0.8-1" for the first and last fifth.
    /// An empty string gives a mesh that stretches everywhere. The mesh is assigned and the copy
    /// injected before Initialise is called.
    /// </summary>
    RhythmGameMeshElement Element(string bands, float widthScale = 1)
    {
        Mesh mesh = new();
        foreach (var x in (ReadOnlySpan<float>)[0, 2, 4, 6, 8, 10])
            foreach (var z in (ReadOnlySpan<float>)[-1, 1]) mesh.Vertices.Add(new() { Position = new(x, z > 0 ? 1 : 0, z) });
        var areas = string.Concat(bands.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(band => band.Split('-'))
            .Select(band => $"<DontStretchArea StartFraction=\"{band[0]}\" EndFraction=\"{band[1]}\"/>"));
        var template = Template.Parse("element", FormattableString.Invariant($"""<Template id="element"><MeshRenderer/><RhythmGameMeshElement widthScale="{widthScale}">{areas}</RhythmGameMeshElement></Template>"""));
        Container.Bind<RhythmGameMeshElementCache>().Lazy();
        var element = template.Instantiate(prepare: copy =>
        {
            copy.Get<MeshRenderer>()!.SharedMesh = mesh;
            Container.Inject(copy);
        }).Get<RhythmGameMeshElement>()!;
        element.Initialise();
        return element;
    }

    /// <summary>
    /// Each row has two vertices at the same place along the track, so the first of each pair is
    /// enough.
    /// </summary>
    static float[] Lengthwise(RhythmGameMeshElement element) =>
        [.. Enumerable.Range(0, 6).Select(i => MathF.Round(element.MeshRenderer.Mesh.Vertices[i * 2].Position.Z, 3))];

    [Theory]
    // At width 1, the mesh is 5 long, so each fifth of it has the length 1.
    [InlineData("0-0.2 0.8-1", 8, new float[] { -4, -3, -1, 1, 3, 4 })]
    [InlineData("0-0.2 0.4-0.6 0.8-1", 8, new[] { -4, -3, -0.5f, 0.5f, 3, 4 })]
    // At length 2, there is no room for the stretched bands, and at length 1 not even for the fixed ones.
    [InlineData("0-0.2 0.8-1", 2, new float[] { -1, 0, 0, 0, 0, 1 })]
    [InlineData("0-0.2 0.8-1", 1, new[] { -0.5f, 0, 0, 0, 0, 0.5f })]
    [InlineData("", 10, new float[] { -5, -3, -1, 1, 3, 5 })]
    public void A_mesh_stretches_only_between_its_fixed_bands(string bands, float length, float[] expected)
    {
        var element = Element(bands);
        // For length 8 and fixed ends of length 1, the three bands between them share the
        // remaining 6. They get 2 each, which puts the vertices at -3, -1, 1 and 3.
        element.CreateMesh(1, length, 0.25f);
        Assert.Equal(expected, Lengthwise(element));
        // The mesh's length turns into Z and its width into X, mirrored and halved. The last
        // argument raises the mesh, so heights 0 and 1 become 0.25 and 0.25 + 0.5 = 0.75.
        Assert.Equal(new Vector3(0.5f, 0.25f, expected[0]), element.MeshRenderer.Mesh.Vertices[0].Position);
        Assert.Equal(new Vector3(-0.5f, 0.75f, expected[0]), element.MeshRenderer.Mesh.Vertices[1].Position);
    }

    [Fact]
    public void The_fixed_point_of_a_mesh_stays_in_place_when_the_lengths_around_it_change()
    {
        var element = Element("0-0.2 0.4-0.6 0.8-1", widthScale: 2);
        // Width 0.5 with a scale of 2 acts like width 1. The centre of the middle band stays at 0,
        // with 2 before it and 6 after it.
        element.CreateMeshWithFractionOfMeshCentered(element.GetCenterProgressFractionOfFixedArea(1), 0.5f, 2, 6, 0);
        Assert.Equal([-2, -1, -0.5f, 0.5f, 5, 6], Lengthwise(element));
        // Half of the middle band and the whole last band need 0.5 + 1 = 1.5 after the fixed
        // point.
        Assert.Equal(1.5f, element.MFData!.nonStretchProgressAfterFullSize, 0.0001f);
        element.AdjustMeshWithFractionOfMeshCentered(2, 3);
        Assert.Equal([-2, -1, -0.5f, 0.5f, 2, 3], Lengthwise(element));
        // If one side is too short, the fixed bands shrink on both sides.
        element.AdjustMeshWithFractionOfMeshCentered(2, 0.75f);
        Assert.Equal([-2, -1.5f, -0.25f, 0.25f, 0.25f, 0.75f], Lengthwise(element));
    }

    [Fact]
    public void The_colour_and_alpha_of_an_element_reach_its_shader()
    {
        var element = Element("");
        element.OverrideColor = false;
        // Setting a colour switches the override on again, so the shader gets 1. The alpha set
        // afterwards replaces the colour's 0.5 and isn't multiplied with it.
        element.Color = new(1, 0, 0, 0.5f);
        element.Alpha = 0.25f;
        var shown = element.MeshRenderer.Overrides!;
        Assert.Equal(
            (new Color(1, 0, 0, 0.25f), 1),
            (shown.GetColor(Shader.Property("_SolidColor")), shown.GetFloat(Shader.Property("_SolidColorOverride"))));
    }
}
