using System.Numerics;
using System.Text;
using Vantor.Graphics;
using Vantor.UI;

namespace Vantor.Tests.Graphics;

public sealed class TextureTests : DrawingTest
{
    [Fact]
    public void A_png_keeps_its_rows_colours_and_alpha()
    {
        byte[] rgba = [255, 0, 0, 255, 0, 128, 0, 128, 0, 0, 255, 255, 0, 0, 0, 0];
        Assert.Equal(rgba, Texture.Decode(new Texture(2, 2, rgba).EncodePng())!.ReadPixels());
        Assert.False(Texture.Decode("no picture"u8));
    }

    [Fact]
    public void Large_pictures_are_scaled_down_when_decoded_but_huge_ones_are_refused()
    {
        var png = new Texture(300, 30).EncodePng();
        Assert.Equal((100, 10), Texture.Decode(png, 100) is { } small ? (small.Width, small.Height) : default);
        Assert.Equal(300, Texture.Decode(png, 400)!.Width);
        var jpeg = new Texture(1600, 800).EncodeJpeg(50);
        Assert.InRange(Texture.Decode(jpeg, 200)!.Width, 150, 200);

        // The same small file, whose header now claims a hundred million pixels.
        System.Buffers.Binary.BinaryPrimitives.WriteInt32BigEndian(png.AsSpan(16), 10_000);
        System.Buffers.Binary.BinaryPrimitives.WriteInt32BigEndian(png.AsSpan(20), 10_000);
        System.Buffers.Binary.BinaryPrimitives.WriteUInt32BigEndian(
            png.AsSpan(29), System.IO.Hashing.Crc32.HashToUInt32(png.AsSpan(12, 17)));
        Assert.False(Texture.Decode(png, 400));
    }

    [Fact]
    public void Pictures_are_encoded_and_copied_without_large_managed_allocations()
    {
        Texture screen = new(540, 960);
        screen.SetPixels(0, 0, 1, 1, [255, 0, 0, 255]);
        screen.EncodePng();
        var before = GC.GetAllocatedBytesForCurrentThread();
        screen.EncodePng();
        var copy = screen.Copy();
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 200_000);
        Assert.Equal([255, 0, 0, 255, 0, 0, 0, 0], copy.ReadPixels()[..8]);
    }

    [Fact]
    public void Sprites_stay_loaded_after_a_restart_but_not_after_a_shutdown()
    {
        var sprite = Assets.Load<Sprite>("ui/round")!;
        var before = Copy(sprite.Texture);
        Assert.Contains(before, value => value == 255);
        Assets.Provide("note", new TextAsset("note", []));

        Engine.Restart();
        Assert.Same(sprite, Assets.Load<Sprite>("ui/round"));
        Assert.Equal(before, Copy(sprite.Texture));
        Assert.False(Assets.Has<TextAsset>("note"));
        Assert.Empty(SceneObject.FindAll<Camera>());

        var platform = Engine.Platform;
        Engine.Shutdown();
        Engine.Start(platform);
        Assert.NotSame(sprite, Assets.Load<Sprite>("ui/round"));

        static byte[] Copy(Texture texture)
        {
            RenderTexture copy = new(texture.Width, texture.Height);
            Drawing.Blit(texture, copy);
            return copy.ReadPixels();
        }
    }

    [Fact]
    public void Parts_of_a_texture_can_be_changed_after_drawing_and_by_another_thread()
    {
        var texture = new Texture(4, 4) { Smooth = false };
        texture.SetPixels(0, 0, 1, 4, Fill(4, 255, 0, 0));
        AddSquare(default, 40, Color.White, new(Material.Plain) { MainTexture = texture });
        Assert.Equal("FF0000", ColorAt(-15, 0));
        texture.SetPixels(1, 0, 1, 4, Fill(4, 0, 255, 0));
        var other = new Thread(() => texture.SetPixels(3, 0, 1, 4, Fill(4, 0, 0, 255)));
        other.Start();
        other.Join();
        Assert.Equal(["FF0000", "00FF00", "000000", "0000FF"], Colors(new(-15, 0), new(-5, 0), new(5, 0), new(15, 0)));
        Assert.Throws<ArgumentException>(() => texture.SetPixels(3, 0, 2, 1, Fill(2, 0, 0, 0)));
    }

    /// <summary>Waits until the unused texture's pixels are compressed in memory, and then changes half of them.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_unused_texture_is_compressed_in_memory_but_still_looks_the_same(bool isDrawn)
    {
        var texture = new Texture(512, 512, Fill(512 * 512, 255, 0, 0)) { Smooth = false };
        AddSquare(default, 40, Color.White, new(Material.Plain) { MainTexture = texture });
        if (isDrawn) Assert.Equal("FF0000", ColorAt(-15, 0));
        var before = Texture.Memory;
        Eventually.Await(() => Texture.Memory <= before - 1_000_000, static () => Texture.FoldUnused(TimeSpan.Zero));
        texture.SetPixels(256, 0, 256, 512, Fill(256 * 512, 0, 255, 0));
        Assert.Equal(["FF0000", "00FF00"], Colors(new(-15, 0), new(15, 0)));
    }

    static byte[] Fill(int pixels, byte r, byte g, byte b) =>
        [.. Enumerable.Repeat(new[] { r, g, b, (byte)255 }, pixels).SelectMany(p => p)];

    [Fact]
    public void Reduced_texture_detail_applies_to_existing_and_new_textures()
    {
        Add(-16);
        Assert.Equal(["FFFFFF", "000000"], Colors(new(-16, 0), new(-15, 0)));
        Drawing.SetTextureDetail(1, anisotropic: false);
        Add(16);
        var colors = Colors(new(-16, 0), new(-15, 0), new(16, 0), new(17, 0));
        Assert.Single(colors.Distinct());
        Assert.InRange(Convert.ToByte(colors[0][..2], 16), 100, 200);
        Drawing.SetTextureDetail(0, anisotropic: true);
        Assert.Equal(["FFFFFF", "000000"], Colors(new(16, 0), new(17, 0)));

        // The columns are white and black, and each is as wide as one pixel of the screen.
        static void Add(int x)
        {
            byte[] columns = [.. Enumerable.Repeat<byte[]>([255, 255, 255, 255, 0, 0, 0, 255], 16 * 8).SelectMany(static pixels => pixels)];
            AddSquare(new(x, 0, 0), 16, Color.White, new(Material.Plain) { MainTexture = new Texture(16, 16, columns, mipmaps: true) });
        }
    }

    /// <summary>The second size becomes odd after being halved twice.</summary>
    [Theory]
    [InlineData(32, 32)]
    [InlineData(36, 20)]
    public void A_shrunk_texture_shows_the_average_of_its_pixels(int width, int height)
    {
        byte[] even = [200, 0, 0, 255, 0, 100, 0, 255], odd = [0, 0, 40, 255, 0, 0, 0, 255];
        byte[] pixels = [.. Enumerable.Range(0, height).SelectMany(y => Enumerable.Repeat(y % 2 == 0 ? even : odd, width / 2))
            .SelectMany(static pair => pair)];
        AddSquare(default, 4, Color.White, new(Material.Plain) { MainTexture = new Texture(width, height, pixels, mipmaps: true) });
        Assert.Equal("32190A", ColorAt(0, 0));
    }

    [Fact]
    public void A_compressed_copy_looks_the_same()
    {
        Texture texture = new(8, 8, Fill(64, 255, 0, 0));
        var copy = texture.Copy();
        copy.Compress(TextureCompression.Fine);
        texture.Destroy();
        AddSquare(default, 40, Color.White, new(Material.Plain) { MainTexture = copy });
        Assert.Equal("FF0000", ColorAt(0, 0));
        Assert.DoesNotContain(Logged, static entry => entry.Kind >= LogKind.Warning);
    }

    [Fact]
    public void Cameras_can_draw_into_textures()
    {
        var target = new RenderTexture(16, 16);
        var camera = new SceneObject("Other") { LocalPosition = new(100, 0, -10) }.Add<Camera>(
            c => (c.Target, c.ClearColor, c.Order) = (target, new Color(0, 1, 0), -1));
        AddSquare(default, 40, Color.White, new(Material.Plain) { MainTexture = target });
        Assert.Equal("00FF00", ColorAt(0, 0));
        camera.ClearColor = new(0, 0, 1);
        camera.Render();
        Assert.Equal([0, 0, 255, 255], target.ReadPixels()[..4]);
    }

    [Fact]
    public void A_camera_can_draw_everything_with_one_shader_into_a_texture()
    {
        var target = new RenderTexture(16, 16);
        var camera = new SceneObject("Shadows") { LocalPosition = new(0, 0, -10) }.Add<Camera>(c => (c.Target, c.Order) = (target, -1));
        camera.Replacement = new("shadow", """
            #include "common.glsl"
            #ifdef VERTEX
            void main() { gl_Position = _ViewProjection * (_World * vec4(position, 1)); }
            #else
            void main() { result = vec4(0, 0, 1, 1); }
            #endif
            """);
        byte[]? seen = null;
        camera.AfterDrawing += _ => seen = target.ReadPixels();
        AddSquare(default, 40, Color.White);
        Assert.Equal("FFFFFF", ColorAt(0, 0));
        Assert.Equal([0, 0, 255, 255], seen!.AsSpan(8 * 16 * 4 + 32, 4).ToArray());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Vector_art_defines_the_border_and_pivot_of_its_sprite(bool isBaked)
    {
        var sprite = LoadSprite(isBaked, """<?xml version="1.0"?><svg xmlns="http://www.w3.org/2000/svg" width="20" height="10" data-border="4 3 2 1" data-pivot="0 1"><rect width="20" height="5" fill="currentColor"/></svg>""");
        Assert.Equal(
            (new Vector2(20, 10), new Vector2(0, 1), new Vector4(4, 3, 2, 1), 100f),
            (sprite.Area.Size, sprite.Pivot, sprite.Border, sprite.PixelsPerUnit));
        var pixels = sprite.Texture.ReadPixels();
        int At(float x, float y) => pixels[(int)((sprite.Area.Y + y) * sprite.Texture.Width + sprite.Area.X + x) * 4 + 3];
        Assert.Equal((0, 255), (At(5, 2), At(5, 7)));
    }

    [Theory]
    [InlineData("<!-- {0} --><svg width='8' height='8'/>", true)]
    [InlineData("\uFEFF\r\n <svg width='8' height='8'/>", true)]
    [InlineData("RIFF: made of <svg width='8' height='8'/>", false)]
    public void Vector_art_is_recognised_after_comments_and_spaces_but_not_after_text(string file, bool isArt)
    {
        using var art = VectorArt.Read(Encoding.UTF8.GetBytes(string.Format(file, new string('x', 5000))));
        Assert.Equal(isArt, art != null);
    }

    /// <summary>A picture in which every fourth column is white.</summary>
    static readonly string Stripes = $"<svg width='64' height='64'><rect width='64' height='64'/>{string.Concat(Enumerable.Range(0, 16).Select(
        static i => $"<rect x='{i * 4}' width='1' height='64' fill='white'/>"))}</svg>";
    static readonly Vector2[] Row = [new(-4, 0), new(-3, 0), new(-2, 0), new(-1, 0)];

    [Fact]
    public void A_shrunk_image_shows_the_average_of_its_pixels_and_is_sharp_when_it_grows()
    {
        var sprite = LoadSprite(isBaked: false, Stripes);
        var canvas = new SceneObject("Canvas").Add<Canvas>();
        var image = new SceneObject("Picture", canvas.Object).Add<Image>(image => image.Sprite = sprite);

        image.Rect.SizeDelta = new(16);
        Assert.All(Colors(Row), static colour => Assert.InRange(Convert.ToByte(colour[..2], 16), 60, 68));
        image.Rect.SizeDelta = new(64);
        Assert.Equal(["FFFFFF", "000000", "000000", "000000"], Colors(Row));
        image.Rect.SizeDelta = new(16);
        Assert.NotEqual("FFFFFF", Colors(Row)[0]);
        canvas.Object.Add<CanvasScaler>(static scaler => scaler.ReferenceSize = new(16));
        Assert.Equal(["FFFFFF", "000000", "000000", "000000"], Colors(Row));
    }

    /// <summary>Most pictures grow as they appear, but their mesh is built at the beginning.</summary>
    [Fact]
    public void A_picture_is_sharp_after_its_parent_has_grown()
    {
        var canvas = new SceneObject("Canvas").Add<Canvas>();
        var panel = new SceneObject("Panel", canvas.Object).Add<UIRect>().Object;
        var cover = new SceneObject("Cover", panel) { LocalScale = new(-4, 4, 1) };
        new SceneObject("Picture", cover).Add<Image>(image => image.Sprite = LoadSprite(isBaked: false, Stripes)).Rect.SizeDelta = new(16);
        panel.LocalScale = new(0.25f);
        Engine.Frame();
        panel.LocalScale = Vector3.One;
        Assert.Equal(["000000", "000000", "000000", "FFFFFF"], Colors([.. Row.Select(static place => place + new Vector2(4, 0))]));
    }

    static Sprite LoadSprite(bool isBaked, string svg)
    {
        var folder = Directory.CreateTempSubdirectory("kestrine-");
        var before = Assets.ContentFolder;
        try
        {
            Directory.CreateDirectory(Path.Combine(folder.FullName, "art"));
            var file = Encoding.UTF8.GetBytes(svg);
            File.WriteAllBytes(
                Path.Combine(folder.FullName, "art", isBaked ? "test.vector" : "test.svg"), isBaked ? VectorArt.Read(file)!.Bake() : file);
            Assets.ContentFolder = folder.FullName;
            return Assets.Load<Sprite>("test")!;
        }
        finally
        {
            Assets.ContentFolder = before;
            folder.Delete(recursive: true);
        }
    }

    sealed class Pictures(params (string Path, Color Colour)[] pictures) : IAssetFiles
    {
        public bool Has(string path) => Array.Exists(pictures, picture => picture.Path == path);

        public byte[]? Read(string path)
        {
            var picture = Array.Find(pictures, picture => picture.Path == path);
            if (picture.Path == null) return null;
            var side = path.Contains("Alpha") ? 4 : 8;
            var pixels = new byte[side * side * 4];
            for (var i = 0; i < pixels.Length; i++)
                pixels[i] = (byte)((i % 4) switch
                {
                    0 => picture.Colour.R * 255,
                    1 => picture.Colour.G * 255,
                    2 => picture.Colour.B * 255,
                    _ => 255,
                });
            return new Texture(side, side, pixels).EncodeJpeg(100);
        }
    }

    [Fact]
    public void A_jpeg_gets_its_transparency_from_a_second_file()
    {
        Pictures pictures = new(
            ("art/veil.jpg", Color.White), ("art/veilAlpha.jpeg", new(0.5f, 0.5f, 0.5f, 1)), ("art/solid.jpg", Color.White));
        Assets.Add(pictures);
        Assert.Equal([127, 127, 127, 127], Assets.Load<Texture>("veil")!.ReadPixels()[..4]);
        Assert.Equal([255, 255, 255, 255], Assets.Load<Texture>("solid")!.ReadPixels()[..4]);
        Assets.Remove(pictures);
    }
}
