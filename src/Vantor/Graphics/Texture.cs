namespace Vantor.Graphics;

public enum WrapMode : byte { Clamp, Repeat, Mirror }

public class Texture : Asset
{
    /// <summary>Makes a texture from pixels in RGBA order, rows from the bottom up; null leaves it clear.</summary>
    public Texture(int width, int height, ReadOnlySpan<byte> rgba = default, bool mipmaps = false) => throw null!;

    public int Width => throw null!;
    public int Height => throw null!;
    public WrapMode Wrap { get => throw null!; set => throw null!; }
    public bool Smooth { get => throw null!; set => throw null!; }
    public void SetPixels(ReadOnlySpan<byte> rgba) => throw null!;
    public void SetPixels(int x, int y, int width, int height, ReadOnlySpan<byte> rgba) => throw null!;
    /// <summary>Pixels in RGBA order, rows from the bottom up.</summary>
    public byte[] ReadPixels() => throw null!;

    /// <summary>Reads PNG, JPEG or WebP; null when the bytes hold no picture.</summary>
    public static Texture? Decode(ReadOnlySpan<byte> file) => throw null!;
    public byte[] EncodePng() => throw null!;
    public byte[] EncodeJpeg(int quality = 85) => throw null!;
    public static Texture White => throw null!;
}

/// <summary>A texture that cameras draw into.</summary>
public sealed class RenderTexture(int width, int height, bool depth = true) : Texture(width, height)
{
    public bool HasDepth => depth;
}
