/*
 * Tests the blurred pictures that are placed behind dialogs. Each test starts the engine without a
 * real window or graphics device and sets up a canvas with the controller; Open then adds dialogs
 * whose blurrer takes a picture from that controller. Most results are read from Shown, where a
 * picture stands directly before the object it lies behind. Destroyed objects are gone only after
 * the next Engine.Frame, so tests call it before they look.
 */
using Quillon.UI.Blur;
using Vantor;
using Vantor.Graphics;
using Vantor.Platforms;
using Vantor.UI;

namespace Quillon.UI.Tests;

public sealed class BlurTests : IDisposable
{
    readonly HeadlessPlatform platform = new(graphics: new NullDevice());
    readonly SceneObject canvas;

    public BlurTests()
    {
        // The engine has to run before the first scene object is made.
        Engine.Start(platform);
        canvas = new("Canvas");
        canvas.Add<Canvas>();
        canvas.Add<FlowBgController>();
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }

    SceneObject Open(string name, SceneObject? parent = null)
    {
        var dialog = new SceneObject(name, parent ? parent : canvas);
        dialog.Add<UIRect>();
        dialog.Add<FlowBgBlurrer>();
        return dialog;
    }

    /// <summary>
    /// Lists only direct children of the canvas, in their order, so dialogs within a layer do not
    /// appear.
    /// </summary>
    string Shown => string.Join(' ', canvas.Children.Where(c => c.Active).Select(c => c.Name));

    [Fact]
    public void Each_dialog_has_a_blurred_picture_behind_it_until_the_limit_is_reached()
    {
        var first = Open("a");
        var second = Open("b");
        Assert.Equal("BlurredImage a BlurredImage b", Shown);
        second.Destroy();
        Engine.Frame();
        Assert.Equal("BlurredImage a", Shown);
        first.Active = false;
        Assert.Equal("", Shown);
        for (var i = 0; i < 5; i++) Open("c");
        // Four pictures are the limit, so the fifth dialog has none. The hidden dialog "a" no
        // longer counts towards it, or only three would be left.
        Assert.Equal("BlurredImage c BlurredImage c BlurredImage c BlurredImage c c", Shown);
    }

    [Fact]
    public void The_hidden_blurred_picture_of_a_dialog_is_not_used_for_another_dialog()
    {
        var hidden = Open("a").Get<FlowBgBlurrer>()!.GetRawImage()!;
        // Only the picture is hidden, while its dialog stays open. Being inactive must not make
        // the picture count as free.
        hidden.Object.Active = false;
        Assert.NotSame(hidden, Open("b").Get<FlowBgBlurrer>()!.GetRawImage());
    }

    [Fact]
    public void A_shared_picture_is_placed_behind_the_last_object_that_still_uses_it()
    {
        SceneObject a = new("a", canvas), b = new("b", canvas), c = new("c", canvas);
        var blurrer = FlowBgController.GetFree()!;
        foreach (var target in new[] { a, b, c }) blurrer.StartBlur(target);
        Assert.Equal("a b BlurredImage c", Shown);
        // This object is destroyed without a call to EndBlur. When c ends its blur, the picture
        // has to pass over b and move behind a.
        b.Destroy();
        Engine.Frame();
        blurrer.EndBlur(c);
        Assert.Equal(("BlurredImage a c", true), (Shown, blurrer.Active));
        blurrer.EndBlur(a);
        Assert.Equal(("a c", false), (Shown, blurrer.Active));
    }

    [Fact]
    public void Dialogs_have_no_blurred_picture_if_the_shader_is_missing()
    {
        var settings = canvas.Get<FlowBgController>()!.Settings;
        Open("a");
        (var known, settings.BlurShaderName) = (settings.BlurShaderName, "none_such");
        // While the shader cannot be found, the dialog opens without a picture. That must not
        // last: "c" gets one again once the name is restored.
        Open("b");
        settings.BlurShaderName = known;
        Open("c");
        Assert.Equal("BlurredImage a b BlurredImage c", Shown);
    }

    [Fact]
    public void A_reused_picture_fits_the_new_size_of_the_window()
    {
        var dialog = Open("a");
        dialog.Active = false;
        platform.Resize(1200, 800);
        // The window changes while the picture is unused, so its texture has to be replaced when
        // the dialog is shown again. It has a quarter of the window's width and height: 1200 / 4 =
        // 300 and 800 / 4 = 200.
        Engine.Frame();
        dialog.Active = true;
        var texture = dialog.Get<FlowBgBlurrer>()!.GetRawImage()!.Texture!;
        Assert.Equal((300, 200), (texture.Width, texture.Height));
    }

    [Fact]
    public void Pictures_are_freed_even_while_the_window_is_minimised()
    {
        platform.Minimise();
        Engine.Frame();
        var before = GC.GetTotalMemory(true);
        for (var i = 0; i < 40; i++)
        {
            Open("a").Destroy();
            Engine.Frame();
        }
        // Memory may shrink by any amount but grow by no more than 20 MiB, which 40 pictures left
        // behind would exceed.
        Assert.InRange(GC.GetTotalMemory(true) - before, long.MinValue, 20 << 20);
    }

    [Fact]
    public void A_blurred_picture_kept_for_reuse_is_moved_out_of_the_layer_of_its_dialog()
    {
        var layer = new SceneObject("Layer", canvas);
        layer.Add<UIRect>();
        var dialog = Open("a", layer);
        var image = dialog.Get<FlowBgBlurrer>()!.GetRawImage()!;
        dialog.Destroy();
        Engine.Frame();
        // If the unused picture stayed in the layer, it would be destroyed along with it.
        Assert.Same(canvas, image.Object.Parent);
    }

    [Fact]
    public void A_picture_destroyed_with_its_layer_is_created_again()
    {
        var layer = new SceneObject("Layer", canvas);
        layer.Add<UIRect>();
        Open("a", layer);
        // The dialog is still open, so its picture goes down with the layer. The controller must
        // notice this and not hand out the destroyed picture.
        layer.Destroy();
        Engine.Frame();
        Open("b");
        Assert.Equal("BlurredImage b", Shown);
    }
}
