/*
 * Checks the mesh that ClipCore builds for a FlowImage of 200 by 100 when a quarter is clipped
 * from its left side, by comparing two opposite corners.
 */
using Quillon.UI.Flow;
using Vantor;
using Vantor.Graphics;
using Vantor.Platforms;
using Vantor.Templates;
using Vantor.UI;

namespace Kestrine.Game.Tests.UI;

public sealed class ClipCoreTests : IDisposable
{
    readonly HeadlessPlatform platform = new(graphics: new NullDevice());

    public ClipCoreTests() => Engine.Start(platform);

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }

    /// <summary>
    /// The image spans -100 to 100, so a quarter of 200 moves its left edge to -50. If the aspect
    /// is preserved, the square sprite covers only 100 by 100, from -50 to 50, and its left edge
    /// moves by 25 to -25.
    /// </summary>
    [Theory]
    [InlineData(ImageType.Simple, false, -50, 100)]
    [InlineData(ImageType.Simple, true, -25, 50)]
    [InlineData(ImageType.Sliced, true, -25, 50)]
    [InlineData(ImageType.Tiled, true, -25, 50)]
    public void The_left_quarter_of_a_sprite_can_be_clipped_whatever_the_type_of_the_image(
        ImageType type, bool preserveAspect, float left, float right)
    {
        var image = Template.Parse("clip", """<Template id="clip" size="200 100"><FlowImage/></Template>""")
            .Instantiate().Get<FlowImage>()!;
        (image.Type, image.PreserveAspect) = (type, preserveAspect);
        // The texture has 40 × 40 pixels of 4 bytes, hence 6400.
        image.Sprite = new(new Texture(40, 40, new byte[6400]), new(0, 0, 40, 40), new(0.5f), 100, new(10));
        var core = image.Object.Add<ClipCore>();
        image.SetCore(core);
        core.ClipLeft = 0.25f;

        var mesh = new MeshBuilder();
        core.OnPopulateMesh(mesh);
        // Vertex 0 is the corner at the lowest x and y, vertex 2 the one opposite.
        Assert.Equal(new Vector3(left, -50, 0), mesh.Vertices[0].Position);
        Assert.Equal(new Vector3(right, 50, 0), mesh.Vertices[2].Position);
    }
}
