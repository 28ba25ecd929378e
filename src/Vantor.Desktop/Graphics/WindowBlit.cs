using Silk.NET.OpenGL;
using Vantor.Graphics;

namespace Vantor.Desktop.Graphics;

/// <summary>
/// Draws the finished picture into the window with a shader. OpenGL's function for copying it would delay the first picture by 30 ms:
/// Mesa's software renderer compiles code for that function in every process.
/// </summary>
sealed class WindowBlit
{
    const string Fragment = """
        #version 330
        uniform sampler2D picture;
        in vec2 place;
        out vec4 color;
        void main() { color = texture(picture, place); }
        """;

    readonly GL gl;
    readonly uint sampler;

    public WindowBlit(GL gl, Func<string, string, ShaderProgram> compile)
    {
        this.gl = gl;
        Program = compile(LetterboxGlow.Vertex, Fragment);
        Array = (int)gl.GenVertexArray();
        sampler = gl.GenSampler();
        gl.SamplerParameter(sampler, SamplerParameterI.WrapS, (int)TextureWrapMode.ClampToEdge);
        gl.SamplerParameter(sampler, SamplerParameterI.WrapT, (int)TextureWrapMode.ClampToEdge);
    }

    public ShaderProgram Program { get; }
    /// <summary>A vertex array without vertices, since the shader generates them.</summary>
    public int Array { get; }

    /// <summary>
    /// Draws the game's picture. <see cref="Program"/>, <see cref="Array"/> and the target must be set, and the picture's texture must be
    /// bound to the first unit.
    /// </summary>
    /// <param name="isScaled">Whether the picture's size differs from that of its area. Otherwise, the pixels are copied unchanged.</param>
    public void Draw(bool isScaled)
    {
        gl.SamplerParameter(sampler, SamplerParameterI.MinFilter, (int)(isScaled ? TextureMinFilter.Linear : TextureMinFilter.Nearest));
        gl.SamplerParameter(sampler, SamplerParameterI.MagFilter, (int)(isScaled ? TextureMagFilter.Linear : TextureMagFilter.Nearest));
        gl.BindSampler(0, sampler);
        gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
        gl.BindSampler(0, 0);
    }
}
