/*
 * Implements the graphics device without a graphics card: calls that draw or set state do nothing,
 * and calls that create something only hand out a new number. Textures are the exception, since
 * their bytes are kept in a dictionary under their handle, where WriteTexture changes them and
 * ReadTexture copies them out until DeleteTexture drops them.
 */
namespace Vantor.Graphics;

/// <summary>A graphics device that draws nothing. Textures keep their pixels, so that they can be read again.</summary>
public sealed class NullDevice : IGraphicsDevice
{
    readonly Dictionary<int, (int Width, Lazy<byte[]> Pixels)> textures = [];
    /// <summary>
    /// The last handle given out. Textures, targets, programs and geometry share this counter, and
    /// the first handle is 1, because RenderTexture takes a target of 0 to mean that it has none.
    /// </summary>
    int last;

    public string Name => "None";

    public int CreateTexture(int width, int height, bool mipmaps, ReadOnlySpan<byte> rgba, TextureCompression compression)
    {
        // The pixels are allocated at their first use. A texture that is only drawn into, such as a dialog's blurred background, never
        // needs them.
        textures[++last] = (width, rgba.IsEmpty ? new(() => new byte[width * height * 4]) : new(rgba.ToArray()));
        return last;
    }

    public void WriteTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<byte> rgba)
    {
        var (stride, pixels) = textures[texture];
        // Copies row by row, because the rows of the part are shorter than those of the texture.
        // In a texture 8 pixels wide, a part at x = 2, y = 1 starts at byte (1 * 8 + 2) * 4 = 40.
        for (var row = 0; row < height; row++)
            rgba.Slice(row * width * 4, width * 4).CopyTo(pixels.Value.AsSpan(((y + row) * stride + x) * 4));
    }

    /// <summary>
    /// Copies the whole texture whatever the width and height, so the span must have room for all
    /// of its bytes, or CopyTo throws.
    /// </summary>
    public void ReadTexture(int texture, int width, int height, Span<byte> rgba) => textures[texture].Pixels.Value.CopyTo(rgba);
    public void SetSampling(int texture, WrapMode wrap, bool smooth) { }
    public void MakeMipmaps(int texture) { }
    public void SetTextureDetail(int skippedLevels, bool anisotropic) { }
    public void DeleteTexture(int texture) => textures.Remove(texture);

    public int CreateTarget(int texture, int width, int height, bool depth, int samples, bool isFine) => ++last;
    public void FinishTarget(int target) { }
    public void DeleteTarget(int target) { }
    public void ShowTarget(int target) { }

    public ShaderProgram? Compile(string vertex, string fragment, out string log)
    {
        log = "";
        return new(++last, []);
    }

    public void DeleteProgram(ShaderProgram program) { }
    public void ReleaseCompiler() { }

    public int CreateGeometry() => ++last;
    public void WriteGeometry(int geometry, ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> indices, bool brief) { }
    public void DeleteGeometry(int geometry) { }
    public void SetTarget(int target, int x, int y, int width, int height) { }
    public void Clear(Color? color) { }
    public void SetProgram(ShaderProgram program) { }
    public void SetUniform(ShaderUniform uniform, ReadOnlySpan<Vector4> value) { }
    public void SetTexture(int unit, int texture) { }
    public void SetState(in DrawState state) { }
    public void DrawTriangles(int geometry, int firstIndex, int count, int baseVertex) { }
}
