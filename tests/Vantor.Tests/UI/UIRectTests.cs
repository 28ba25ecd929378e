using System.Numerics;
using Vantor.UI;

namespace Vantor.Tests.UI;

public class UIRectTests : UIFixture
{
    [Fact]
    public void A_rectangle_gets_its_new_size_at_once_when_its_parent_is_resized()
    {
        var panel = Add("Panel", 10, 20, 200, 100);
        var child = Add("Child", 0, 0, 0, 0, panel);
        child.Fill(5, 6, 7, 8);
        Assert.Equal(new(188, 86), child.Area.Size);
        Assert.Equal(new(15, 26, 188, 86), child.ScreenArea);

        panel.SizeDelta = new(300, 100);
        Assert.Equal(288, child.Width);
        child.Pivot = new(0.5f, 0.5f);
        child.Fill(5, 6, 7, 8);
        Assert.Equal(new(15, 26, 288, 86), child.ScreenArea);
    }

    [Fact]
    public void The_offsets_of_a_rectangle_determine_its_position_and_size()
    {
        var rect = Add("Rect", 0, 0, 100, 50);
        rect.Pivot = new(0.25f, 0.5f);
        rect.OffsetMin = new(10, 20);
        rect.OffsetMax = new(70, 60);
        Assert.Equal(new(60, 40), rect.SizeDelta);
        Assert.Equal(new(25, 40), rect.AnchoredPosition);
        Assert.Equal(new(10, 20, 60, 40), rect.ScreenArea);
        Assert.Equal(new(10, 20), rect.OffsetMin);
    }

    [Fact]
    public void Moving_the_object_moves_the_rectangle()
    {
        var rect = Add("Rect", 30, 40, 10, 10);
        rect.Object.Position += new Vector3(5, 6, 0);
        Assert.Equal(new(35, 46), rect.AnchoredPosition);
        // The canvas's pivot is its middle.
        Assert.Equal(new(35 - 360, 46 - 640, 0), rect.Object.LocalPosition);
    }

    [Fact]
    public void Components_are_notified_only_when_their_size_changes()
    {
        var panel = Add("Panel", 0, 0, 200, 100);
        var stretched = Add<Listener>("Stretched", 0, 0, 0, 0, panel);
        stretched.Rect.Fill();
        var anchored = Add<Listener>("Anchored", 0, 0, 10, 10, panel);
        stretched.Heard = anchored.Heard = 0;

        panel.AnchoredPosition = new(50, 50);
        Assert.Equal((0, 0), (stretched.Heard, anchored.Heard));
        panel.Width = 250;
        Assert.Equal((1, 0), (stretched.Heard, anchored.Heard));
    }

    [Fact]
    public void A_copy_has_the_position_and_size_of_the_original()
    {
        var panel = Add("Panel", 10, 20, 200, 100);
        var child = Add("Child", 1, 2, 30, 40, panel);
        var copy = panel.Object.Instantiate(Canvas.Object);
        Assert.Equal(panel.ScreenArea, copy.Rect!.ScreenArea);
        Assert.Equal(child.ScreenArea, copy.Children[0].Rect!.ScreenArea);
    }

    [Theory]
    [InlineData(1080, 1920, 1)]
    [InlineData(540, 1920, 0.5)]
    public void A_canvas_always_has_its_reference_width_if_the_width_determines_the_scale(int width, int height, float scale)
    {
        Canvas.Object.Add<CanvasScaler>();
        Platform.Resize(width, height);
        Frames(1);
        Assert.Equal(scale, Canvas.ScaleFactor, 4);
        Assert.Equal(1080, Canvas.Rect.Width, 2);
        Assert.Equal(height / scale, Canvas.Rect.Height, 1);
        Assert.Equal(width, Canvas.Rect.ScreenArea.Width, 2);
    }

    sealed class Listener : Component
    {
        public int Heard;
        protected override void OnRectChanged() => Heard++;
    }
}
