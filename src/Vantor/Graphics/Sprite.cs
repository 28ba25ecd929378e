namespace Vantor.Graphics;

/// <summary>A part of a texture with what is needed to place and stretch it.</summary>
public sealed class Sprite(Texture texture, Rect area, Vector2 pivot, float pixelsPerUnit = 100, Vector4 border = default) : Asset
{
    static Sprite() => Assets.Register<Sprite>(SpriteLoader.Load, "art", ".vector", ".svg", ".png", ".jpg", ".jpeg", ".webp");

    static Sprite? missing;

    /// <summary>The placeholder for a missing sprite, chequered so that it's noticed.</summary>
    internal static Sprite Missing => missing ? missing : missing = MakeMissing();

    static Sprite MakeMissing()
    {
        byte[] pixels = [255, 107, 94, 255, 18, 11, 46, 255, 18, 11, 46, 255, 255, 107, 94, 255];
        return new(new Texture(2, 2, pixels) { Smooth = false }, new(0, 0, 2, 2), new(0.5f)) { Name = "missing" };
    }

    public Texture Texture => texture;
    /// <summary>The same sprite at half the resolution. Null if that would be too small, or if the sprite has borders.</summary>
    internal Sprite? Smaller { get; init; }
    /// <summary>Small sprites share an atlas, which stays in memory anyway.</summary>
    internal override bool StaysLoaded => area.Size != new Vector2(texture.Width, texture.Height);
    /// <summary>In the texture's pixels.</summary>
    public Rect Area => area;
    /// <summary>0 to 1 within the area.</summary>
    public Vector2 Pivot => pivot;
    public float PixelsPerUnit => pixelsPerUnit;
    /// <summary>Left, bottom, right, top in pixels: what doesn't stretch.</summary>
    public Vector4 Border => border;

    /// <summary>
    /// Returns the sprite, or its smallest copy that still has a pixel for each of the screen's. A picture that is drawn much smaller than
    /// it is skips pixels, and gets ragged edges. Mipmaps would avoid that too, but take a sixth of a frame more where the CPU draws.
    /// </summary>
    internal Sprite ForSize(Vector2 pixels)
    {
        var sprite = this;
        while (sprite.Smaller is var next && next && next.Area.Width >= pixels.X && next.Area.Height >= pixels.Y) sprite = next;
        return sprite;
    }

    /// <summary>Left, bottom, right, top.</summary>
    public Vector4 OuterUV => new(area.X / texture.Width, area.Y / texture.Height, area.Max.X / texture.Width, area.Max.Y / texture.Height);
    public Vector4 InnerUV =>
        OuterUV + new Vector4(border.X / texture.Width, border.Y / texture.Height, -border.Z / texture.Width, -border.W / texture.Height);
}
