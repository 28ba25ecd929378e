namespace Vantor.Graphics;

/// <summary>A part of a texture, with the data needed to place and stretch it.</summary>
public sealed class Sprite(Texture texture, Rect area, Vector2 pivot, float pixelsPerUnit = 100, Vector4 border = default) : Asset
{
    static Sprite() => Assets.Register<Sprite>(SpriteLoader.Load, "art", ".vector", ".svg", ".png", ".jpg", ".jpeg", ".webp");

    static Sprite? missing;

    /// <summary>The placeholder for a missing sprite. It is chequered, so that developers notice it.</summary>
    internal static Sprite Missing => missing ? missing : missing = MakeMissing();

    static Sprite MakeMissing()
    {
        byte[] pixels = [255, 107, 94, 255, 18, 11, 46, 255, 18, 11, 46, 255, 255, 107, 94, 255];
        return new(new Texture(2, 2, pixels) { Smooth = false }, new(0, 0, 2, 2), new(0.5f)) { Name = "missing" };
    }

    public Texture Texture => texture;
    /// <summary>The same sprite at half the resolution. Null if that would be too small, or if the sprite has borders.</summary>
    internal Sprite? Smaller { get; init; }
    /// <summary>True for small sprites: they share an atlas, which stays in memory anyway.</summary>
    internal override bool StaysLoaded => area.Size != new Vector2(texture.Width, texture.Height);
    /// <summary>The sprite's area, in pixels of the texture.</summary>
    public Rect Area => area;
    /// <summary>The pivot's position in the sprite, as a fraction of its size.</summary>
    public Vector2 Pivot => pivot;
    public float PixelsPerUnit => pixelsPerUnit;
    /// <summary>The widths of the parts that aren't stretched, in pixels: left, bottom, right, top.</summary>
    public Vector4 Border => border;

    /// <summary>
    /// Returns the sprite's smallest copy that is at least as large as this size on the screen, or the sprite itself if there is none. A
    /// much larger picture would get rough edges. Mipmaps would be slower if the CPU draws.
    /// </summary>
    internal Sprite ForSize(Vector2 pixels)
    {
        var sprite = this;
        while (sprite.Smaller is var next && next && next.Area.Width >= pixels.X && next.Area.Height >= pixels.Y) sprite = next;
        return sprite;
    }

    /// <summary>The sprite's UV coordinates: left, bottom, right and top.</summary>
    public Vector4 OuterUV => new(area.X / texture.Width, area.Y / texture.Height, area.Max.X / texture.Width, area.Max.Y / texture.Height);
    public Vector4 InnerUV =>
        OuterUV + new Vector4(border.X / texture.Width, border.Y / texture.Height, -border.Z / texture.Width, -border.W / texture.Height);
}
