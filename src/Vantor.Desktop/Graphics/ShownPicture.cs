using Silk.NET.OpenGL;
using Vantor.Graphics;

namespace Vantor.Desktop.Graphics;

/// <summary>
/// Draws the finished picture into the window. OpenGL could copy it by itself, but Mesa's llvmpipe compiles what it needs for that anew in every
/// process, which takes as long as all else in the first picture: 30 ms. Of programs like this one it keeps the code.
/// </summary>
sealed class ShownPicture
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

    public ShownPicture(GL gl, Func<string, string, ShaderProgram> compile)
    {
        this.gl = gl;
        Program = compile(SideLight.Vertex, Fragment);
        Array = (int)gl.GenVertexArray();
        sampler = gl.GenSampler();
        gl.SamplerParameter(sampler, SamplerParameterI.WrapS, (int)TextureWrapMode.ClampToEdge);
        gl.SamplerParameter(sampler, SamplerParameterI.WrapT, (int)TextureWrapMode.ClampToEdge);
    }

    public ShaderProgram Program { get; }
    /// <summary>It has no vertices: the program knows them.</summary>
    public int Array { get; }

    /// <summary>Program, array, target and the picture, in the first unit, are set.</summary>
    /// <param name="isScaled">The picture is as large as its place, otherwise, and stays as it is.</param>
    public void Draw(bool isScaled)
    {
        gl.SamplerParameter(sampler, SamplerParameterI.MinFilter, (int)(isScaled ? TextureMinFilter.Linear : TextureMinFilter.Nearest));
        gl.SamplerParameter(sampler, SamplerParameterI.MagFilter, (int)(isScaled ? TextureMagFilter.Linear : TextureMagFilter.Nearest));
        gl.BindSampler(0, sampler);
        gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
        gl.BindSampler(0, 0);
    }
}
