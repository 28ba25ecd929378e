/*
 * Draws a lit cube through a MeshRenderer, and flat quads through the scene itself, which
 * registers as a draw source. Build collects all quads in one mesh, applies it once, and adds the
 * scene to Drawing. From then on Draw hands out the same mesh, while Update only turns the cube.
 */
namespace Gallery.Scenes.Toolkit;

/// <summary>A textured cube that rotates, and a list of quads in front of it, like those that a canvas draws.</summary>
public sealed class Basics : GalleryScene, IDrawSource
{
    readonly Mesh quads = new();
    SceneObject cube = null!;

    public Camera? Camera => null;
    public int Order => 0;
    public int Layer => 0;

    public override void Build()
    {
        AddCamera(new(0, 0, -4));
        cube = new("Cube");
        cube.Add<MeshRenderer>(r =>
        {
            r.Mesh = Shapes.Cube();
            r.Material = new(Assets.Load<Shader>("lit")) { MainTexture = Checks() };
        });
        for (var i = 0; i < 8; i++)
            AddQuad(new(20 + i * 40, 20 + i * 12), new(34, 60), Color.Lerp(Color.FromRgba(0xFF6B5EFF), Color.FromRgba(0x6CF5C2C0), i / 7f));
        quads.Apply();
        Drawing.Add(this);
    }

    public override void Update(float time) => cube.LocalAngles = new(25, time * 90, 0);

    /// <summary>
    /// The clip area cuts the quads at two sides: the first starts at y 20 but shows only from 30,
    /// and the last would reach x 334 but ends at 320.
    /// </summary>
    public void Draw(List<DrawItem> into) => into.Add(new()
    {
        Mesh = quads, IndexCount = quads.Indices.Count, Material = Material.Plain, World = Matrix4x4.Identity,
        Clip = new(0, 30, 320, 400),
    });

    void AddQuad(Vector2 min, Vector2 size, Color color)
    {
        // The indices count from the start of the shared mesh, so the number of vertices is taken
        // before the new ones are added. The fifth quad, for example, starts at 16 and uses 16,
        // 17, 18 and 18, 19, 16.
        var first = quads.Vertices.Count;
        foreach (var corner in (ReadOnlySpan<Vector2>)[new(0, 0), new(0, 1), new(1, 1), new(1, 0)])
            quads.Vertices.Add(new() { Position = new(min + corner * size, 0), UV0 = corner, Color = color });
        quads.Indices.AddRange([first, first + 1, first + 2, first + 2, first + 3, first]);
    }

    static Texture Checks()
    {
        var rgba = new byte[8 * 8 * 4];
        for (var i = 0; i < 64; i++)
        {
            // Column plus row decides the colour: pixel 8 is at column 0, row 1, which is odd, and
            // pixel 9 is at column 1, row 1, which is even.
            ReadOnlySpan<byte> color = (i % 8 + i / 8) % 2 == 0 ? [255, 241, 224, 255] : [255, 107, 94, 255];
            color.CopyTo(rgba.AsSpan(i * 4));
        }
        return new(8, 8, rgba) { Smooth = false };
    }
}
