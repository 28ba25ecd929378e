using System.Numerics;
using System.Runtime.CompilerServices;
using Vantor.Graphics;
using Vantor.UI;

namespace Vantor.Tests.UI;

public class CanvasRendererTests : UIFixture
{
    readonly List<DrawItem> items = [];

    CanvasRenderer Renderer => Canvas.Renderer!;

    List<DrawItem> Draw()
    {
        Frames(1);
        items.Clear();
        Renderer.Draw(items);
        return items;
    }

    [Fact]
    public void Neighbouring_images_with_the_same_texture_share_a_draw_call()
    {
        var texture = new Texture(4, 4);
        for (var i = 0; i < 10; i++) Add<Image>("Plain", i * 10, 0, 10, 10);
        Assert.Single(Draw());
        Add<RawImage>("Textured", 0, 0, 10, 10).Texture = texture;
        var last = Add<Image>("Last", 0, 0, 10, 10);
        Assert.Equal(3, Draw().Count);

        last.Object.SiblingIndex = 0;
        Assert.Equal(2, Draw().Count);
        Assert.Same(texture, items[1].Texture);
    }

    [Fact]
    public void An_opaque_page_hides_everything_behind_it_except_cameras_that_draw_into_textures()
    {
        var texture = new Texture(4, 4);
        Add<RawImage>("Behind", 0, 0, 10, 10).Texture = texture;
        // The page has its own canvas, so it can be moved without rebuilding meshes.
        var page = Add<Canvas>("Page", 0, 0, 720, 1280).Rect;
        var fade = page.Object.Add<CanvasGroup>();
        var ground = Add<Image>("Ground", -10, -10, 740, 1300, page);
        Add<RawImage>("Before", 0, 0, 10, 10, page).Texture = texture;
        List<Camera> drawn = [];
        var stage = new SceneObject("Stage").Add<Camera>();
        var picture = new SceneObject("Picture").Add<Camera>(static camera => camera.Target = new(4, 4));
        stage.BeforeDrawing += drawn.Add;
        picture.BeforeDrawing += drawn.Add;
        var mask = page.Object.Add<RectMask>(static mask => (mask.Padding, mask.Enabled) = (new(0, 0, 100, 0), false));
        ground.FillAmount = 0.5f;
        Check(2, [picture]);
        foreach (var reveal in (Action<bool>[])
        [
            isSeen => page.AnchoredPosition = new(isSeen ? 11 : 0, 0),
            isSeen => page.Object.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, isSeen ? 0.1f : 0),
            isSeen => fade.Alpha = isSeen ? 0.99f : 1,
            isSeen => ground.Tint = new(1, 1, 1, isSeen ? 0.99f : 1),
            isSeen => ground.Color = new(1, 1, 1, isSeen ? 0.99f : 1),
            isSeen => ground.Type = isSeen ? ImageType.Filled : ImageType.Simple,
            isSeen => mask.Enabled = isSeen,
            static isSeen => Drawing.DrawsHidden = isSeen,
        ])
        {
            reveal(true);
            Check(3, [stage, picture]);
            reveal(false);
            Check(2, [picture]);
        }

        void Check(int items, Camera[] cameras)
        {
            drawn.Clear();
            Assert.Equal(items, Draw().Count);
            Assert.Equal(cameras, drawn);
        }
    }

    [Fact]
    public void Hidden_graphics_have_no_mesh_and_look_the_same_when_shown_again()
    {
        Add<Image>("Seen", 0, 0, 10, 10);
        var hidden = Add<Image>("Hidden", 20, 0, 10, 10);
        var vertices = Draw()[0].Mesh.Vertices.Span.ToArray();
        hidden.Object.Active = false;
        Draw();
        Graphic.ForgetHidden();
        hidden.Object.Active = true;
        Assert.Equal(vertices, Draw()[0].Mesh.Vertices.Span.ToArray());
        Assert.Equal(1, Renderer.PopulatedMeshes);
    }

    [Fact]
    public void Shared_meshes_release_memory_that_they_no_longer_need()
    {
        var seen = Add<Image>("Seen", 0, 0, 10, 10);
        var vertices = DrawVertices();
        var large = DrawManyOnce();
        CanvasRenderer.ForgetSpareRoom();
        Assert.Equal(vertices, DrawVertices());
        GC.Collect();
        Assert.False(large.IsAlive);

        seen.Rect.AnchoredPosition += Vector2.One;
        Assert.Equal(vertices[0].Position + new Vector3(1, 1, 0), DrawVertices()[0].Position);
    }

    // These are separate methods, so that the test itself keeps no reference to a mesh.
    [MethodImpl(MethodImplOptions.NoInlining)]
    Vertex[] DrawVertices() => Draw()[0].Mesh.Vertices.Span.ToArray();

    [MethodImpl(MethodImplOptions.NoInlining)]
    WeakReference DrawManyOnce()
    {
        var all = Add("All", 0, 0, 600, 600);
        for (var i = 0; i < 300; i++) Add<Image>("Image", i, 0, 10, 10, all);
        WeakReference mesh = new(Draw()[0].Mesh);
        all.Object.Active = false;
        Draw();
        return mesh;
    }

    [Fact]
    public void The_meshes_of_a_list_are_not_rebuilt_while_it_is_scrolled()
    {
        var content = Add("Content", 0, 0, 600, 5000);
        content.Object.Add<ScrollView>().Content = content;
        var images = new Image[1500];
        for (var i = 0; i < images.Length; i++) images[i] = Add<Image>("Image", i % 10 * 20, i / 10 * 20, 18, 18, content);
        Draw();
        Assert.Equal(1500, Renderer.PopulatedMeshes);

        Assert.Single(Draw());
        Assert.Equal((0, 0), (Renderer.PopulatedMeshes, Renderer.CopiedRuns));

        var before = items[0].World.Translation;
        content.AnchoredPosition += new Vector2(0, 25);
        Draw();
        Assert.Equal((0, 0), (Renderer.PopulatedMeshes, Renderer.CopiedRuns));
        Assert.Equal(25, items[0].World.Translation.Y - before.Y, 3);

        images[7].Rect.AnchoredPosition += Vector2.One;
        Draw();
        Assert.Equal((0, 1), (Renderer.PopulatedMeshes, Renderer.CopiedRuns));
    }

    [Fact]
    public void Moving_and_fading_an_image_allocates_nothing()
    {
        var image = Add<Image>("Image", 0, 0, 10, 10);
        var group = image.Object.Add<CanvasGroup>();
        for (var i = 0; i < 20; i++) Step(i);
        Assert.Equal(0, AllocatedBytes.Of(() =>
        {
            for (var i = 0; i < 100; i++) Step(i);
        }));

        void Step(int i)
        {
            image.Rect.AnchoredPosition = new(i, 0);
            image.Color = new(1, 1, i / 100f);
            group.Alpha = 0.5f + i / 300f;
            Canvas.ForceUpdate();
            items.Clear();
            Renderer.Draw(items);
        }
    }

    [Fact]
    public void The_alphas_of_nested_groups_are_multiplied_without_rebuilding_meshes()
    {
        var outer = Add<CanvasGroup>("Outer", 0, 0, 100, 100);
        var inner = Add<CanvasGroup>("Inner", 0, 0, 100, 100, outer.Rect);
        Add<Image>("Image", 0, 0, 10, 10, inner.Rect);
        Draw();
        outer.Alpha = inner.Alpha = 0.5f;
        Assert.Equal(0.25f, Draw()[0].Mesh.Vertices[0].Color.A, 4);
        Assert.Equal(0, Renderer.PopulatedMeshes);
        inner.IgnoresParents = true;
        Assert.Equal(0.5f, Draw()[0].Mesh.Vertices[0].Color.A, 4);
        outer.Alpha = 1;
        inner.Alpha = 0;
        Assert.Empty(Draw());
    }

    [Fact]
    public void A_mask_sets_the_stencil_for_its_children_and_clears_it_afterwards()
    {
        var mask = Add<Image>("Mask", 0, 0, 100, 100);
        mask.Object.Add<Mask>().ShowGraphic = false;
        Add<Image>("Child", 0, 0, 10, 10, mask.Rect);
        Add<Image>("After", 0, 0, 10, 10);
        Draw();
        Assert.Equal([StencilAction.Increase, StencilAction.Keep, StencilAction.Decrease, null], items.Select(i => i.Stencil?.Action));
        Assert.Equal([(byte)0, (byte)1, (byte)1], items.Take(3).Select(i => i.Stencil!.Value.Reference));
    }

    [Fact]
    public void Nested_rectangular_masks_clip_to_their_common_area()
    {
        var outer = Add<RectMask>("Outer", 0, 0, 100, 100);
        var inner = Add<RectMask>("Inner", 50, 50, 100, 100, outer.Rect);
        Add<Image>("Image", 0, 0, 500, 500, inner.Rect);
        Assert.Equal(new Rect(50, 50, 50, 50), Draw()[0].Clip);
        inner.Rect.AnchoredPosition = new(200, 0);
        Assert.Empty(Draw());
    }

    [Fact]
    public void Objects_in_a_disabled_nested_canvas_are_hidden_but_stay_active()
    {
        var nested = Add<Canvas>("Screen", 0, 0, 100, 100);
        var image = Add<Image>("Image", 0, 0, 10, 10, nested.Rect);
        Assert.Single(Draw());
        nested.Enabled = false;
        Assert.Empty(Draw());
        Assert.True(image.IsActiveAndEnabled);
        nested.Enabled = true;
        Assert.Single(Draw());
        nested.OverridesOrder = true;
        Assert.Empty(Draw());
        Assert.NotNull(nested.Renderer);
    }

    [Fact]
    public void Removed_and_reordered_objects_are_drawn_correctly()
    {
        var a = Add<Image>("A", 0, 0, 10, 10);
        var b = Add<Image>("B", 0, 0, 10, 10);
        Assert.Equal(8, Draw()[0].Mesh.Vertices.Count);
        a.Object.Destroy();
        Assert.Equal(4, Draw()[0].Mesh.Vertices.Count);
        b.Object.Active = false;
        Assert.Empty(Draw());
        b.Object.Active = true;
        b.Object.LocalScale = new(-2, 1, 1);
        Assert.Equal(
            20,
            Draw()[0].Mesh.Vertices.Span.ToArray().Max(v => v.Position.X) - items[0].Mesh.Vertices.Span.ToArray().Min(v => v.Position.X),
            3);
    }

    [Fact]
    public void A_change_of_a_hidden_image_is_visible_when_the_image_is_shown_again()
    {
        var image = Add<Image>("Image", 0, 0, 10, 10);
        Draw();
        image.Color = Color.Black;
        image.Enabled = false;
        Draw();
        image.Enabled = true;
        Assert.Equal(Color.Black, Draw()[0].Mesh.Vertices[0].Color);
    }

    [Fact]
    public void An_image_keeps_its_new_colour_when_another_image_is_shown_again()
    {
        var (first, last) = (Add<RawImage>("First", 0, 0, 10, 10), Add<RawImage>("Last", 0, 0, 10, 10));
        (first.Texture, last.Texture) = (new Texture(4, 4), new Texture(4, 4));
        Draw();
        first.Enabled = false;
        last.Color = Color.Black;
        Draw();
        first.Enabled = true;
        Assert.Equal(Color.Black, Draw()[1].Mesh.Vertices[0].Color);
    }
}
