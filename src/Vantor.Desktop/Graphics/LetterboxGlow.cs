using Silk.NET.OpenGL;

namespace Vantor.Desktop.Graphics;

/// <summary>
/// Fills the space beside the picture in a wide or tall window with a soft glow in the picture's colours, which gets darker with the
/// distance. The glow is drawn at a low resolution, since it has no sharp edges.
/// </summary>
sealed unsafe class LetterboxGlow
{
    /// <summary>Draws one triangle that covers the whole target.</summary>
    internal const string Vertex = """
        #version 330
        out vec2 place;
        void main()
        {
            place = vec2((gl_VertexID << 1) & 2, gl_VertexID & 2);
            gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0);
        }
        """;
    const string Fragment = """
        #version 330
        uniform sampler2D picture;
        // The picture's corner and size, in fractions of the window.
        uniform vec4 area;
        in vec2 place;
        out vec4 color;
        void main()
        {
            vec2 inside = (place - area.xy) / area.zw;
            float away = length(inside - clamp(inside, 0.0, 1.0));
            // The light takes its colours from the nearest part of the picture's border. It is strongest there, so that no seam is visible.
            vec2 along = area.z < 1.0 ? vec2(0.0, 1.0) : vec2(1.0, 0.0);
            vec2 from = mix(step(0.5, inside), inside, along);
            // Close to the picture, the light shows the border's details; further away, it is blurred along the border.
            vec2 next = along / vec2(textureSize(picture, 4)) * mix(0.3, 1.3, min(away * 2.5, 1.0));
            float level = min(2.0 + away * 16.0, 4.0);
            vec3 light = vec3(0.0);
            for (int i = -8; i <= 8; i++) light += textureLod(picture, from + next * float(i), level).rgb * float(9 - abs(i));
            light /= 81.0;
            // The further the light is from the picture, the more saturated it is.
            float grey = dot(light, vec3(0.2126, 0.7152, 0.0722));
            light = max(mix(vec3(grey), light, 1.0 + 0.5 * min(away, 1.0)), 0.0);
            // The light fades slowly at first, so that the beginning of the fade isn't visible.
            color = vec4(light * exp(-2.0 * away * away / (away + 0.15)), 1.0);
        }
        """;
    // Stretches the glow's texture over the window. A fine grain is added, since screens have too few dark shades for a smooth gradient.
    const string Stretch = """
        #version 330
        uniform sampler2D light;
        // The picture's corner and size, in pixels of the window.
        uniform vec4 area;
        uniform float edge;
        in vec2 place;
        out vec4 color;
        void main()
        {
            float grain = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) - 0.5;
            vec2 inside = min(gl_FragCoord.xy - area.xy, area.xy + area.zw - gl_FragCoord.xy);
            // The picture's edge fades into the light. Without a strip of light beside the picture, nothing fades.
            vec2 kept = smoothstep(vec2(0.0), clamp(area.xy, 0.001, edge), inside);
            color = vec4(texture(light, place).rgb + grain / 255.0, 1.0) * (1.0 - min(kept.x, kept.y));
        }
        """;

    /// <summary>
    /// The size of the glow's texture, and the number of times that the picture is halved before the glow is drawn. The shader also
    /// contains the number of halvings.
    /// </summary>
    const int Size = 64, Halvings = 4;
    /// <summary>The width of the picture's edge that fades into the glow, as a fraction of the picture's width.</summary>
    const float Edge = 0.03f;

    readonly GL gl;
    readonly KeptFences? fences;
    readonly uint program, stretch, array, sampler, framebuffer, larger, smaller;
    readonly int areaLocation, stretchArea, stretchEdge;

    /// <summary>
    /// Creates the shader programs and the glow's texture. The programs read textures from the given unit, which must be the active one.
    /// </summary>
    public LetterboxGlow(GL gl, Func<string, string, uint> compile, int unit, KeptFences? fences)
    {
        this.gl = gl;
        this.fences = fences;
        program = compile(Vertex, Fragment);
        this.gl.UseProgram(program);
        this.gl.Uniform1(this.gl.GetUniformLocation(program, "picture"), unit);
        areaLocation = this.gl.GetUniformLocation(program, "area");
        stretch = compile(Vertex, Stretch);
        stretchArea = this.gl.GetUniformLocation(stretch, "area");
        stretchEdge = this.gl.GetUniformLocation(stretch, "edge");
        larger = gl.GenFramebuffer();
        smaller = gl.GenFramebuffer();
        array = gl.GenVertexArray();
        sampler = gl.GenSampler();
        gl.SamplerParameter(sampler, SamplerParameterI.MinFilter, (int)TextureMinFilter.LinearMipmapLinear);
        gl.SamplerParameter(sampler, SamplerParameterI.MagFilter, (int)TextureMagFilter.Linear);
        gl.SamplerParameter(sampler, SamplerParameterI.WrapS, (int)TextureWrapMode.ClampToEdge);
        gl.SamplerParameter(sampler, SamplerParameterI.WrapT, (int)TextureWrapMode.ClampToEdge);

        var light = gl.GenTexture();
        Light = (int)light;
        gl.BindTexture(TextureTarget.Texture2D, light);
        gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.Rgba16f, Size, Size, 0, PixelFormat.Rgba, PixelType.Float, null);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Linear);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, (int)TextureWrapMode.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, (int)TextureWrapMode.ClampToEdge);
        framebuffer = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, light, 0);
    }

    /// <summary>The texture that contains the glow.</summary>
    public int Light { get; }

    /// <summary>Creates the mipmaps of the picture, which must be bound.</summary>
    public void Shrink(int picture, int width, int height)
    {
        if (fences == null || !HasSmallerCopies())
        {
            gl.GenerateMipmap(TextureTarget.Texture2D);
            return;
        }

        // The mipmaps are drawn one by one. With GenerateMipmap, the driver would draw all of them before their fences could be kept.
        for (var level = 1; level <= Halvings && Math.Max(width, height) > 1; level++)
        {
            var halfWidth = Math.Max(1, width / 2);
            var halfHeight = Math.Max(1, height / 2);

            Attach(FramebufferTarget.ReadFramebuffer, larger, picture, level - 1);
            Attach(FramebufferTarget.DrawFramebuffer, smaller, picture, level);
            gl.BlitFramebuffer(
                0, 0, width, height, 0, 0, halfWidth, halfHeight, ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Linear);
            fences.Add();
            width = halfWidth;
            height = halfHeight;
        }
    }

    /// <summary>
    /// Whether the bound texture has mipmaps. Only called for a software renderer: other drivers may first finish all pending work, which
    /// would delay every frame.
    /// </summary>
    bool HasSmallerCopies()
    {
        gl.GetTexLevelParameter(TextureTarget.Texture2D, 1, GetTextureParameter.TextureWidth, out int width);
        return width != 0;
    }

    void Attach(FramebufferTarget target, uint framebuffer, int picture, int level)
    {
        gl.BindFramebuffer(target, framebuffer);
        gl.FramebufferTexture2D(target, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, (uint)picture, level);
    }

    /// <summary>
    /// Draws the glow into <see cref="Light"/>. The picture, with its mipmaps, must be bound to the given unit, and that unit must be
    /// active.
    /// </summary>
    public void Make(in PictureArea area, int unit)
    {
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
        gl.Viewport(0, 0, Size, Size);
        gl.BindSampler((uint)unit, sampler);
        gl.UseProgram(program);
        gl.BindVertexArray(array);
        float width = area.WindowWidth, height = area.WindowHeight;
        gl.Uniform4(areaLocation, area.X / width, area.Y / height, area.Width / width, area.Height / height);
        gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
        gl.BindSampler((uint)unit, 0);
    }

    /// <summary>
    /// Draws the glow over the window, which already shows the picture. <see cref="Light"/> must be bound, and blending must be on.
    /// </summary>
    public void DrawOverWindow(in PictureArea area)
    {
        gl.UseProgram(stretch);
        gl.BindVertexArray(array);
        gl.Uniform4(stretchArea, (float)area.X, area.Y, area.Width, area.Height);
        var edge = area.Width * Edge;
        gl.Uniform1(stretchEdge, edge);
        // Only the two strips beside the picture (or above and below it) are drawn, with the picture's adjacent edges.
        var width = area.WindowWidth;
        var height = area.WindowHeight;
        var isBeside = area.Width < width;
        var size = (isBeside ? area.X : area.Y) + 1 + (int)edge;
        Draw(0, 0);
        if (isBeside) Draw(width - size, 0);
        else Draw(0, height - size);

        void Draw(int x, int y)
        {
            gl.Scissor(x, y, (uint)(isBeside ? size : width), (uint)(isBeside ? height : size));
            gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
        }
    }
}
