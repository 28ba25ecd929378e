using System.Numerics;
using Vantor.Graphics;

namespace Vantor.Tests.Graphics;

public sealed class DrawSourceTests : DrawingTest, IDrawSource
{
    readonly List<DrawItem> items = [];

    public Camera? Camera => null;
    public int Order => 0;
    public int Layer => 0;
    void IDrawSource.Draw(List<DrawItem> into) => into.AddRange(items);

    void Add(Color color, Rect? clip = null, StencilUse? stencil = null, float size = 40)
    {
        var square = AddSquare(default, size, color);
        square.Enabled = false;
        items.Add(new()
        {
            Mesh = square.SharedMesh!, IndexCount = 6, Material = Material.Plain, World = Matrix4x4.CreateTranslation(32, 32, 0),
            Clip = clip, Stencil = stencil,
        });
    }

    [Theory]
    [InlineData(1)]
    [InlineData(0.5f)]
    public void UI_items_are_drawn_over_the_scene_but_only_within_their_clip_area(float renderScale)
    {
        Drawing.Add(this);
        Drawing.RenderScale = renderScale;
        AddSquare(default, 64, Color.White);
        Add(new(1, 0, 0), new Rect(32, 0, 32, 64));
        Engine.Frame();
        var pixels = Drawing.CaptureScreen();
        Assert.Equal((int)(64 * renderScale), pixels.Width);
        var row = pixels.ReadPixels().AsSpan(pixels.Width * pixels.Height / 2 * 4, pixels.Width * 4).ToArray();
        Assert.Equal(255, row[(int)(20 * renderScale) * 4 + 1]);
        Assert.Equal(0, row[(int)(40 * renderScale) * 4 + 1]);
    }

    [Fact]
    public void Masked_items_are_drawn_only_where_the_mask_covers_them()
    {
        Drawing.Add(this);
        Add(Color.Clear, null, new(0, 255, 255, StencilTest.Equal, StencilAction.Increase), size: 10);
        Add(new(1, 0, 0), null, new(1, 255, 0, StencilTest.Equal, StencilAction.Keep));
        Assert.Equal(["FF0000", "000000"], Colors(new(0, 0), new(10, 0)));
    }
}
