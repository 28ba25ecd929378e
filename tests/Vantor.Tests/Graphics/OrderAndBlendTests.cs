using System.Numerics;
using Vantor.Graphics;

namespace Vantor.Tests.Graphics;

public sealed class OrderAndBlendTests : DrawingTest
{
    static readonly Color Red = new(1, 0, 0), Green = new(0, 1, 0);

    [Fact]
    public void Distant_objects_are_drawn_first_unless_their_order_or_queue_differs()
    {
        var near = AddSquare(new(0, 0, 0), 20, Red);
        var far = AddSquare(new(0, 0, 5), 20, Green);
        Assert.Equal("FF0000", ColorAt(0, 0));
        far.SortingOrder = 1;
        Assert.Equal("00FF00", ColorAt(0, 0));
        near.Material!.Queue = RenderQueue.Overlay;
        Assert.Equal("FF0000", ColorAt(0, 0));
    }

    [Theory]
    [InlineData(BlendMode.Opaque, "800000")]
    [InlineData(BlendMode.Alpha, "C04040")]
    [InlineData(BlendMode.Additive, "FF8080")]
    [InlineData(BlendMode.Multiply, "804040")]
    public void Half_transparent_red_over_grey_gets_the_right_colour_in_each_blend_mode(BlendMode blend, string expected)
    {
        AddSquare(new(0, 0, 5), 20, new(0.5f, 0.5f, 0.5f));
        AddSquare(default, 20, Red.WithAlpha(0.5f), new(Material.Plain) { Blend = blend });
        var channels = Convert.FromHexString(ColorAt(0, 0));
        Assert.All(channels.Zip(Convert.FromHexString(expected)), pair => Assert.InRange(pair.First, pair.Second - 2, pair.Second + 2));
    }

    [Fact]
    public void A_renderers_shader_values_override_those_of_its_material_and_the_global_ones()
    {
        var shader = new Shader("values", """
            #include "common.glsl"
            uniform vec4 _Glow = vec4(0, 0, 1, 1);
            #ifdef VERTEX
            void main() { gl_Position = _ViewProjection * (_World * vec4(position, 1)); }
            #else
            void main() { result = _Glow; }
            #endif
            """);
        var glow = Shader.Property("_Glow");
        var square = AddSquare(default, 20, Color.White, new(shader));
        Assert.Equal("0000FF", ColorAt(0, 0));
        Shader.SetGlobal(glow, new Vector4(1, 1, 0, 1));
        Assert.Equal("FFFF00", ColorAt(0, 0));
        square.SharedMaterial!.Properties.Set(glow, (Vector4)Red);
        Assert.Equal("FF0000", ColorAt(0, 0));
        square.Overrides = new();
        square.Overrides.Set(glow, (Vector4)Green);
        Assert.Equal("00FF00", ColorAt(0, 0));
    }

    [Fact]
    public void Backs_of_triangles_are_hidden_if_the_material_culls_them()
    {
        var square = AddSquare(default, 20, Red, new(Material.Plain) { Cull = CullMode.Back });
        Assert.Equal("FF0000", ColorAt(0, 0));
        square.Object.LocalAngles = new(0, 180, 0);
        Assert.Equal("000000", ColorAt(0, 0));
    }

    [Fact]
    public void The_smoothed_edge_of_a_picture_is_not_darker_than_the_picture()
    {
        // A white pixel and a transparent black one. Scaled up over a white background, the transition between them must not get darker.
        byte[] rgba = [255, 255, 255, 255, 0, 0, 0, 0];
        AddSquare(new(0, 0, 5), 60, Color.White);
        AddSquare(default, 40, Color.White, new(Material.Plain) { MainTexture = new(2, 1, rgba) });
        Assert.All(Colors([.. Enumerable.Range(-19, 38).Select(x => new Vector2(x, 0))]), c => Assert.Equal("FFFFFF", c));
    }
}
