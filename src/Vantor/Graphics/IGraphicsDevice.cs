namespace Vantor.Graphics;

/// <summary>
/// The interface of the graphics library. Everything that is created gets a number as its handle. 0 means none, but the target 0 is the
/// window. Called only on the game's thread.
/// </summary>
public interface IGraphicsDevice
{
    string Name { get; }

    /// <summary>Creates a texture. If no pixels are given, its content is undefined.</summary>
    int CreateTexture(int width, int height, bool mipmaps, ReadOnlySpan<byte> rgba, TextureCompression compression);
    void WriteTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<byte> rgba);
    void ReadTexture(int texture, int width, int height, Span<byte> rgba);
    void SetSampling(int texture, WrapMode wrap, bool smooth);
    void MakeMipmaps(int texture);
    /// <summary>
    /// Sets how many of the finest mipmap levels are skipped, and whether filtering is anisotropic. This affects all textures with mipmaps.
    /// </summary>
    void SetTextureDetail(int skippedLevels, bool anisotropic);
    void DeleteTexture(int texture);

    /// <summary>
    /// Creates a target that draws into a texture, with this many antialiasing samples per pixel. Each colour channel has 16 bits if
    /// <paramref name="isFine"/> is true, otherwise 8.
    /// </summary>
    int CreateTarget(int texture, int width, int height, bool depth, int samples, bool isFine);
    /// <summary>Completes the target's texture when drawing into it is done.</summary>
    void FinishTarget(int target);
    void DeleteTarget(int target);
    /// <summary>Stretches a finished target over the game's part of the window.</summary>
    void ShowTarget(int target);

    /// <summary>Compiles a program. Null if the text contains mistakes: then the log names them.</summary>
    ShaderProgram? Compile(string vertex, string fragment, out string log);
    void DeleteProgram(ShaderProgram program);
    /// <summary>
    /// Frees the shader compiler's tables, which take several megabytes. They are rebuilt within milliseconds when the next shader is
    /// compiled.
    /// </summary>
    void ReleaseCompiler();

    int CreateGeometry();
    /// <summary>Replaces all vertices and indices. <paramref name="brief"/> is true if they are used in only one frame.</summary>
    void WriteGeometry(int geometry, ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> indices, bool brief);
    void DeleteGeometry(int geometry);

    // Drawing
    void SetTarget(int target, int x, int y, int width, int height);
    /// <summary>
    /// Clears depth and stencil in the area given to <see cref="SetTarget"/>. If a colour is given, also fills the area with it.
    /// </summary>
    void Clear(Color? color);
    void SetProgram(ShaderProgram program);
    void SetUniform(ShaderUniform uniform, ReadOnlySpan<Vector4> value);
    void SetTexture(int unit, int texture);
    void SetState(in DrawState state);
    void DrawTriangles(int geometry, int firstIndex, int count, int baseVertex);
}

public readonly record struct DrawState(BlendMode Blend, CullMode Cull, bool TestsDepth, bool WritesDepth, Rect? Clip, StencilUse? Stencil);

public sealed class ShaderProgram(int id, ShaderUniform[] uniforms)
{
    public int Id => id;
    public ShaderUniform[] Uniforms => uniforms;
}

public enum UniformKind : byte { Float, Vector2, Vector3, Vector4, Matrix, Integer, Texture }

/// <summary>
/// An input of a shader program. It remembers its current value, since comparing values is faster than setting them again.
/// </summary>
public sealed class ShaderUniform(int property, int location, UniformKind kind, int unit, Vector4[] initial)
{
    public int Property => property;
    public int Location => location;
    public UniformKind Kind => kind;
    /// <summary>The texture unit, if the input is a texture.</summary>
    public int Unit => unit;
    /// <summary>The initial values, as written in the shader's text.</summary>
    public ReadOnlySpan<Vector4> Initial => initial;

    readonly Vector4[] last = [.. initial];

    internal bool Changes(ReadOnlySpan<Vector4> value)
    {
        var last = this.last.AsSpan(0, Math.Min(this.last.Length, value.Length));
        value = value[..last.Length];
        if (value.SequenceEqual(last)) return false;
        value.CopyTo(last);
        return true;
    }
}
