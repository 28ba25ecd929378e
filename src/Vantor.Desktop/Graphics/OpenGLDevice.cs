using System.Runtime.InteropServices;
using Silk.NET.OpenGL;
using Vantor.Graphics;
using static SDL.SDL3;
using Shader = Vantor.Graphics.Shader;
using Texture = Vantor.Graphics.Texture;

namespace Vantor.Desktop.Graphics;

/// <summary>Draws with OpenGL 3.3, core profile. State that is already set isn't set again.</summary>
sealed unsafe class OpenGLDevice : IGraphicsDevice
{
    readonly record struct Target(uint Framebuffer, uint Resolved, uint ColorBuffer, uint DepthBuffer, int Texture, int Width, int Height);
    struct Geometry
    {
        public uint Array, Vertices, Indices;
        /// <summary>
        /// For buffers that are rewritten every frame: their capacities, and the positions at which their current data begins and ends.
        /// </summary>
        public int VertexRoom, IndexRoom, FirstVertex, FirstIndex, VertexEnd, IndexEnd;
    }

    /// <summary>The driver calls this method as long as there is a context, so it must never be garbage-collected.</summary>
    static readonly DebugProc NoReader = static (_, _, _, _, _, _, _) => { };

    readonly GL gl;
    readonly Func<PictureArea> window;
    readonly Dictionary<int, Target> targets = [];
    /// <summary>Created large enough that it needn't grow in the middle of a song.</summary>
    readonly Dictionary<int, Geometry> geometries = new(1024);
    readonly HashSet<int> mipmapped = [];
    readonly int[] bound = new int[16];
    readonly float anisotropy;
    readonly int maxSamples;
    /// <summary>
    /// The format of compressed textures: S3TC if possible, since many drivers don't compress at all with OpenGL's generic format.
    /// </summary>
    readonly InternalFormat compressed;
    /// <summary>Keeps fences for Mesa's llvmpipe, which would crash otherwise. Null for all other drivers.</summary>
    readonly KeptFences? fences;
    readonly SpareTargets spares;
    LetterboxGlow? letterboxGlow;
    WindowBlit? shown;
    DrawState? state;
    (int X, int Y, int Width, int Height) currentArea;
    int currentProgram, currentGeometry, currentTarget, unit = -1, skippedLevels;
    bool isAnisotropic = true;
    /// <summary>The fence that is signalled when the window shows the last presented picture.</summary>
    nint shownFence;
    /// <summary>Whether the fence was signalled at the last check. Only then does the next check wait.</summary>
    bool fencesEnd;

    public OpenGLDevice(GL gl, Func<PictureArea> window)
    {
        this.gl = gl;
        this.window = window;
        spares = new(this, gl);

        Name = gl.GetStringS(StringName.Renderer) ?? "OpenGL";
        IsSoftware = Name.Contains("llvmpipe") || Name.Contains("softpipe") || Name.Contains("SwiftShader");
        if (Name.Contains("llvmpipe")) fences = new(gl);
        if (OperatingSystem.IsWindows() && gl.GetStringS(StringName.Vendor)?.StartsWith("NVIDIA") == true) ReportAtOnce();

        maxSamples = gl.GetInteger(GLEnum.MaxSamples);
        // With software rendering, anisotropic filtering would take longer than everything else in a song's picture.
        if (!IsSoftware && SDL_GL_ExtensionSupported("GL_EXT_texture_filter_anisotropic")) anisotropy = 8;
        compressed = SDL_GL_ExtensionSupported("GL_EXT_texture_compression_s3tc")
            ? InternalFormat.CompressedRgbaS3TCDxt5Ext : InternalFormat.CompressedRgba;

        gl.FrontFace(FrontFaceDirection.CW);
        gl.DepthFunc(DepthFunction.Lequal);
        gl.Enable(EnableCap.ScissorTest);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
    }

    /// <summary>
    /// Makes OpenGL report errors synchronously, although the reports are ignored. Otherwise, NVIDIA's driver would pass all calls to a
    /// thread of its own, and each mapping of a buffer might have to wait for that thread.
    /// </summary>
    void ReportAtOnce()
    {
        if (!SDL_GL_ExtensionSupported("GL_KHR_debug")) return;
        gl.Enable(EnableCap.DebugOutputSynchronous);
        gl.DebugMessageCallback(NoReader, null);
        gl.Enable(EnableCap.DebugOutput);
    }

    public string Name { get; }
    public bool IsSoftware { get; }

    /// <summary>
    /// Draws an invisible picture in the same way as the first frame. This makes the driver compile and load everything that the first
    /// frame needs, and that frame reuses the invisible picture's memory.
    /// </summary>
    public void WarmUp()
    {
        var width = window().Width;
        var height = window().Height;
        var screen = CreateTexture(width, height, mipmaps: false, default, TextureCompression.None);
        var target = CreateTarget(screen, width, height, depth: true, samples: 0, isFine: false);
        int[] pages = [WarmUpPage("plain"), WarmUpPage("text")];
        ShowTarget(target);
        foreach (var page in pages) spares.Add(page, isDepth: false, Texture.PageSize, Texture.PageSize);
        spares.Add(screen, isDepth: false, width, height);
        spares.Add((int)targets[target].DepthBuffer, isDepth: true, width, height);
        targets.Remove(target);
        gl.DeleteFramebuffer((uint)target);
    }

    /// <summary>
    /// Draws with a shader and a new texture, as the first frame will do. Returns the texture, so that its memory can be used again.
    /// </summary>
    int WarmUpPage(string shader)
    {
        var page = CreateTexture(Texture.PageSize, Texture.PageSize, mipmaps: false, default, TextureCompression.None);
        SetSampling(page, WrapMode.Clamp, smooth: true);
        var program = Assets.Load<Shader>(shader);
        if (!program) return page;
        var triangle = CreateGeometry();
        WriteGeometry(triangle, new Vertex[3], [0, 1, 2], brief: true);
        SetProgram(program.Prepare(this));
        SetTexture(0, page);
        SetState(new(BlendMode.Alpha, CullMode.None, TestsDepth: true, WritesDepth: false, null, null));
        DrawTriangles(triangle, 0, 3, 0);
        DeleteGeometry(triangle);
        return page;
    }

    public int CreateTexture(int width, int height, bool mipmaps, ReadOnlySpan<byte> rgba, TextureCompression compression)
    {
        if (!mipmaps && rgba.IsEmpty && spares.Take(isDepth: false, width, height) is not 0 and var spare) return spare;

        var texture = (int)gl.GenTexture();
        Bind(texture);
        // The driver must know now that there are no mipmaps. Otherwise, it reserves memory for them: a third more.
        if (!mipmaps) Set(TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Linear);

        if (compression != TextureCompression.None)
            gl.Hint(HintTarget.TextureCompressionHint, compression == TextureCompression.Fine ? HintMode.Nicest : HintMode.Fastest);
        var format = compression == TextureCompression.None ? InternalFormat.Rgba8 : compressed;
        fixed (byte* p = rgba) gl.TexImage2D(
            TextureTarget.Texture2D, 0, format, (uint)width, (uint)height, 0, PixelFormat.Rgba, PixelType.UnsignedByte, p);

        if (mipmaps)
        {
            mipmapped.Add(texture);
            if (IsSoftware && compression == TextureCompression.None && !rgba.IsEmpty) WriteMipmaps(width, height, rgba);
            else gl.GenerateMipmap(TextureTarget.Texture2D);
            // Render targets have no pixels yet, and always keep their full resolution.
            if (skippedLevels > 0 && !rgba.IsEmpty) SkipLevels();
        }
        return texture;
    }

    /// <summary>
    /// Calculates a texture's mipmaps without OpenGL. A software renderer would first compile code for them in each process, which takes a
    /// tenth of a second, just when the home screen appears.
    /// </summary>
    void WriteMipmaps(int width, int height, ReadOnlySpan<byte> rgba)
    {
        for (var level = 1; width > 1 || height > 1; level++)
        {
            rgba = Mipmap.Halve(rgba, width, height);
            width = Math.Max(1, width / 2);
            height = Math.Max(1, height / 2);
            fixed (byte* p = rgba) gl.TexImage2D(
                TextureTarget.Texture2D, level, InternalFormat.Rgba8, (uint)width, (uint)height, 0, PixelFormat.Rgba,
                PixelType.UnsignedByte, p);
        }
    }

    public void WriteTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<byte> rgba)
    {
        Bind(texture);
        fixed (byte* p = rgba) gl.TexSubImage2D(
            TextureTarget.Texture2D, 0, x, y, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, p);
    }

    public void ReadTexture(int texture, int width, int height, Span<byte> rgba)
    {
        Bind(texture);
        fixed (byte* p = rgba) gl.GetTexImage(TextureTarget.Texture2D, 0, PixelFormat.Rgba, PixelType.UnsignedByte, p);
    }

    public void SetSampling(int texture, WrapMode wrap, bool smooth)
    {
        Bind(texture);
        var mode = wrap switch
        {
            WrapMode.Repeat => TextureWrapMode.Repeat, WrapMode.Mirror => TextureWrapMode.MirroredRepeat, _ => TextureWrapMode.ClampToEdge,
        };
        Set(TextureParameterName.TextureWrapS, (int)mode);
        Set(TextureParameterName.TextureWrapT, (int)mode);
        var mipmaps = mipmapped.Contains(texture);
        var filter = smooth ? TextureMinFilter.Linear : TextureMinFilter.Nearest;
        if (mipmaps) filter = smooth ? TextureMinFilter.LinearMipmapLinear : TextureMinFilter.NearestMipmapNearest;
        Set(TextureParameterName.TextureMinFilter, (int)filter);
        Set(TextureParameterName.TextureMagFilter, (int)(smooth ? TextureMagFilter.Linear : TextureMagFilter.Nearest));
        if (mipmaps) SetAnisotropy(smooth);
    }

    void SetAnisotropy(bool smooth)
    {
        if (anisotropy > 0)
            gl.TexParameter(
                TextureTarget.Texture2D, TextureParameterName.TextureMaxAnisotropy, smooth && isAnisotropic ? anisotropy : 1);
    }

    void SkipLevels() => gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinLod, (float)skippedLevels);

    public void SetTextureDetail(int skippedLevels, bool anisotropic)
    {
        if ((this.skippedLevels, isAnisotropic) == (skippedLevels, anisotropic)) return;
        this.skippedLevels = skippedLevels;
        isAnisotropic = anisotropic;
        HashSet<int> drawnInto = [.. targets.Values.Select(static target => target.Texture)];
        foreach (var texture in mipmapped)
        {
            Bind(texture);
            if (!drawnInto.Contains(texture)) SkipLevels();
            gl.GetTexParameter(TextureTarget.Texture2D, GetTextureParameter.TextureMagFilter, out int filter);
            SetAnisotropy(smooth: filter == (int)TextureMagFilter.Linear);
        }
    }

    void Set(TextureParameterName name, int value) => gl.TexParameter(TextureTarget.Texture2D, name, value);

    public void MakeMipmaps(int texture)
    {
        Bind(texture);
        gl.GenerateMipmap(TextureTarget.Texture2D);
    }

    public void DeleteTexture(int texture)
    {
        gl.DeleteTexture((uint)texture);
        mipmapped.Remove(texture);
        for (var i = 0; i < bound.Length; i++) if (bound[i] == texture) bound[i] = 0;
    }

    public void SetTexture(int unit, int texture)
    {
        if (bound[unit] == texture) return;
        if (this.unit != unit) gl.ActiveTexture(TextureUnit.Texture0 + unit);
        this.unit = unit;
        gl.BindTexture(TextureTarget.Texture2D, (uint)texture);
        bound[unit] = texture;
    }

    // Textures are changed in the last unit, so that the units used for drawing keep their textures.
    void Bind(int texture)
    {
        SetTexture(15, texture);
        if (unit != 15) gl.ActiveTexture(TextureUnit.Texture15);
        unit = 15;
    }

    public int CreateTarget(int texture, int width, int height, bool depth, int samples, bool isFine)
    {
        samples = Math.Min(samples, maxSamples);
        var format = isFine ? InternalFormat.Rgba16 : InternalFormat.Rgba8;
        if (isFine)
        {
            Bind(texture);
            gl.TexImage2D(
                TextureTarget.Texture2D, 0, format, (uint)width, (uint)height, 0, PixelFormat.Rgba, PixelType.UnsignedShort, null);
        }

        uint color = 0, depthBuffer = 0, resolved = 0;
        var framebuffer = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
        if (samples > 0)
        {
            color = gl.GenRenderbuffer();
            gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, color);
            gl.RenderbufferStorageMultisample(
                RenderbufferTarget.Renderbuffer, (uint)samples, format, (uint)width, (uint)height);
            gl.FramebufferRenderbuffer(
                FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, RenderbufferTarget.Renderbuffer, color);
        }
        else gl.FramebufferTexture2D(
            FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, (uint)texture, 0);

        if (depth)
        {
            if (samples == 0) depthBuffer = (uint)spares.Take(isDepth: true, width, height);
            if (depthBuffer == 0) depthBuffer = CreateDepth(width, height, samples);
            gl.FramebufferRenderbuffer(
                FramebufferTarget.Framebuffer, FramebufferAttachment.DepthStencilAttachment, RenderbufferTarget.Renderbuffer, depthBuffer);
        }

        var status = gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer);
        if (status != GLEnum.FramebufferComplete)
            throw new InvalidOperationException($"A target of {width} x {height} can't be made: {status}.");

        if (samples > 0)
        {
            resolved = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, resolved);
            gl.FramebufferTexture2D(
                FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, (uint)texture, 0);
        }

        var target = (int)framebuffer;
        targets[target] = new(framebuffer, resolved, color, depthBuffer, texture, width, height);
        // The target is cleared, since new memory has undefined content.
        SetTarget(target, 0, 0, width, height);
        Clear(Color.Clear);
        return target;
    }

    uint CreateDepth(int width, int height, int samples)
    {
        var buffer = gl.GenRenderbuffer();
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
        gl.RenderbufferStorageMultisample(
            RenderbufferTarget.Renderbuffer, (uint)samples, InternalFormat.Depth24Stencil8, (uint)width, (uint)height);
        return buffer;
    }

    public void FinishTarget(int target)
    {
        var t = targets[target];
        if (t.Resolved != 0) Resolve(t);
        if (mipmapped.Contains(t.Texture)) MakeMipmaps(t.Texture);
    }

    public void ShowTarget(int target)
    {
        spares.Free();
        var t = targets[target];
        var area = window();
        var hasSides = area.Width != area.WindowWidth || area.Height != area.WindowHeight;
        if (hasSides) MakeLetterboxGlow(t, area);
        shown ??= new(gl, CompileOwn);
        SetTarget(0, area.X, area.Y, area.Width, area.Height);
        SetState(new() { Blend = BlendMode.Opaque, Cull = CullMode.None });
        SetProgram(shown.Program);
        Use(shown.Array);
        SetTexture(0, t.Texture);
        shown.Draw(isScaled: t.Width != area.Width || t.Height != area.Height);
        if (hasSides) DrawLetterboxGlow(area);
    }

    /// <summary>
    /// Waits until the window shows the picture before the last presented one. Otherwise, some drivers collect up to three finished
    /// pictures, which the player sees too late for the music. Waiting for the last picture as well would make slow graphics cards miss
    /// every second refresh of the screen.
    /// </summary>
    public void CatchUp()
    {
        const ulong Patience = 100_000_000; // nanoseconds
        if (IsSoftware) return;
        if (shownFence != 0)
        {
            // A hidden window may never show the picture. After one timeout, further frames only check the fence, without waiting.
            fencesEnd = gl.ClientWaitSync(shownFence, SyncObjectMask.Bit, fencesEnd ? Patience : 0) != GLEnum.TimeoutExpired;
            if (!fencesEnd) return;
            gl.DeleteSync(shownFence);
        }
        shownFence = gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None);
        // This sends the fence to the graphics card now. Some drivers would send it only with the next picture, and signal it only after
        // that picture.
        gl.Flush();
    }

    void MakeLetterboxGlow(in Target t, in PictureArea area)
    {
        const int Unit = 15;
        if (letterboxGlow == null)
        {
            Bind(0);
            letterboxGlow = new(gl, (vertex, fragment) => (uint)CompileOwn(vertex, fragment).Id, Unit, fences);
            bound[Unit] = letterboxGlow.Light;
        }

        Bind(t.Texture);
        SetState(new() { Blend = BlendMode.Opaque, Cull = CullMode.None });
        gl.Disable(EnableCap.ScissorTest);
        letterboxGlow.Shrink(t.Texture, t.Width, t.Height);
        letterboxGlow.Make(area, Unit);
        gl.Enable(EnableCap.ScissorTest);

        currentProgram = 0;
        currentGeometry = 0;
        currentTarget = -1;
    }

    void DrawLetterboxGlow(in PictureArea area)
    {
        SetTarget(0, 0, 0, area.WindowWidth, area.WindowHeight);
        SetState(new() { Blend = BlendMode.Premultiplied, Cull = CullMode.None });
        SetTexture(0, letterboxGlow!.Light);
        letterboxGlow.DrawOverWindow(area);
        // The cached state no longer matches OpenGL's, so the next frame must set everything again.
        currentProgram = 0;
        currentGeometry = 0;
        state = null;
    }

    ShaderProgram CompileOwn(string vertex, string fragment) =>
        Compile(vertex, fragment, out var log) ?? throw new InvalidOperationException(log);

    /// <summary>Combines the samples of each pixel of a multisampled target.</summary>
    void Resolve(in Target t)
    {
        fences?.Add();
        currentTarget = -1;
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, t.Framebuffer);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, t.Resolved);
        gl.Disable(EnableCap.ScissorTest);
        gl.BlitFramebuffer(
            0, 0, t.Width, t.Height, 0, 0, t.Width, t.Height, ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Nearest);
        gl.Enable(EnableCap.ScissorTest);
    }

    public void DeleteTarget(int target)
    {
        if (!targets.Remove(target, out var t)) return;
        if (currentTarget == target) currentTarget = -1;
        gl.DeleteFramebuffer(t.Framebuffer);
        if (t.Resolved != 0) gl.DeleteFramebuffer(t.Resolved);
        if (t.ColorBuffer != 0) gl.DeleteRenderbuffer(t.ColorBuffer);
        if (t.DepthBuffer != 0) gl.DeleteRenderbuffer(t.DepthBuffer);
    }

    public ShaderProgram? Compile(string vertex, string fragment, out string log)
    {
        var program = gl.CreateProgram();
        log = Attach(program, ShaderType.VertexShader, vertex, out var first);
        log += Attach(program, ShaderType.FragmentShader, fragment, out var second);
        if (log.Length == 0)
        {
            gl.LinkProgram(program);
            if (gl.GetProgram(program, ProgramPropertyARB.LinkStatus) == 0) log = gl.GetProgramInfoLog(program) + "\n";
        }
        // The program contains a copy of the shaders. The driver frees the originals only when they are detached.
        gl.DetachShader(program, first);
        gl.DetachShader(program, second);
        if (log.Length == 0) return new((int)program, FindUniforms(program));
        gl.DeleteProgram(program);
        return null;
    }

    public void DeleteProgram(ShaderProgram program)
    {
        // The driver doesn't free a program that is in use.
        if (currentProgram == program.Id) SetProgram(0);
        gl.DeleteProgram((uint)program.Id);
    }

    public void ReleaseCompiler()
    {
        // This function exists only since OpenGL 4.1.
        if (gl.Context.TryGetProcAddress("glReleaseShaderCompiler", out _)) gl.ReleaseShaderCompiler();
    }

    string Attach(uint program, ShaderType type, string source, out uint shader)
    {
        shader = gl.CreateShader(type);
        gl.ShaderSource(shader, source);
        gl.CompileShader(shader);
        var log = gl.GetShader(shader, ShaderParameterName.CompileStatus) == 0 ? gl.GetShaderInfoLog(shader) : "";
        gl.AttachShader(program, shader);
        gl.DeleteShader(shader);
        return log;
    }

    ShaderUniform[] FindUniforms(uint program)
    {
        gl.UseProgram(program);
        currentProgram = (int)program;
        var uniforms = new ShaderUniform[gl.GetProgram(program, ProgramPropertyARB.ActiveUniforms)];
        var units = 0;

        for (var i = 0; i < uniforms.Length; i++)
        {
            var name = gl.GetActiveUniform(program, (uint)i, out var count, out var type).Replace("[0]", "");
            var location = gl.GetUniformLocation(program, name);
            var kind = type switch
            {
                UniformType.Float => UniformKind.Float,
                UniformType.FloatVec2 => UniformKind.Vector2,
                UniformType.FloatVec3 => UniformKind.Vector3,
                UniformType.FloatVec4 => UniformKind.Vector4,
                UniformType.FloatMat4 => UniformKind.Matrix,
                UniformType.Sampler2D => UniformKind.Texture,
                _ => UniformKind.Integer,
            };

            if (kind == UniformKind.Texture) gl.Uniform1(location, units);
            uniforms[i] = new(
                Vantor.Graphics.Shader.Property(name), location, kind, kind == UniformKind.Texture ? units++ : 0,
                ReadInitial(program, name, kind, count));
        }
        return uniforms;
    }

    Vector4[] ReadInitial(uint program, string name, UniformKind kind, int count)
    {
        if (kind == UniformKind.Texture) return [];
        var initial = new Vector4[kind == UniformKind.Matrix ? count * 4 : count];
        var values = stackalloc float[16];
        for (var i = 0; i < count; i++)
        {
            new Span<float>(values, 16).Clear();
            var location = gl.GetUniformLocation(program, count == 1 ? name : $"{name}[{i}]");
            gl.GetUniform(program, location, values);
            if (kind == UniformKind.Matrix) new Span<Vector4>(values, 4).CopyTo(initial.AsSpan(i * 4));
            else initial[i] = *(Vector4*)values;
        }
        return initial;
    }

    public int CreateGeometry()
    {
        Geometry g = new() { Array = gl.GenVertexArray(), Vertices = gl.GenBuffer(), Indices = gl.GenBuffer() };
        gl.BindVertexArray(g.Array);
        currentGeometry = (int)g.Array;
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, g.Vertices);
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, g.Indices);

        uint index = 0;
        nint offset = 0;
        foreach (var size in (ReadOnlySpan<int>)[3, 3, 4, 4, 2, 4, 4])
        {
            gl.EnableVertexAttribArray(index);
            gl.VertexAttribPointer(index++, size, VertexAttribPointerType.Float, false, (uint)sizeof(Vertex), (void*)offset);
            offset += size * sizeof(float);
        }

        geometries[currentGeometry] = g;
        return currentGeometry;
    }

    public void WriteGeometry(int geometry, ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> indices, bool brief)
    {
        Use(geometry);
        ref var g = ref CollectionsMarshal.GetValueRefOrNullRef(geometries, geometry);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, g.Vertices);

        if (!brief)
        {
            gl.BufferData(BufferTargetARB.ArrayBuffer, vertices, BufferUsageARB.StaticDraw);
            gl.BufferData(BufferTargetARB.ElementArrayBuffer, indices, BufferUsageARB.StaticDraw);
            g.VertexRoom = vertices.Length;
            g.FirstVertex = 0;
            g.VertexEnd = vertices.Length;
            g.IndexRoom = indices.Length;
            g.FirstIndex = 0;
            g.IndexEnd = indices.Length;
            return;
        }

        Rewrite(BufferTargetARB.ArrayBuffer, vertices, ref g.VertexRoom, ref g.FirstVertex, ref g.VertexEnd);
        Rewrite(BufferTargetARB.ElementArrayBuffer, indices, ref g.IndexRoom, ref g.FirstIndex, ref g.IndexEnd);
    }

    /// <summary>
    /// Writes data after the part of the buffer that the graphics card may still be reading. Requests new memory only at the buffer's end,
    /// since each request takes longer than everything else in a song's frame.
    /// </summary>
    /// <param name="at">The position at which the written data begins.</param>
    /// <param name="end">The position at which all data written so far ends.</param>
    void Rewrite<T>(BufferTargetARB target, ReadOnlySpan<T> data, ref int room, ref int at, ref int end) where T : unmanaged
    {
        const int writesInRoom = 4;
        if (data.Length > room / 2)
        {
            room = (int)BitOperations.RoundUpToPowerOf2((uint)data.Length) * writesInRoom;
            gl.BufferData(target, (nuint)(room * (long)sizeof(T)), null, BufferUsageARB.StreamDraw);
            end = 0;
        }

        at = end + data.Length > room ? 0 : end;
        end = at + data.Length;

        var memory = gl.MapBufferRange(
            target, at * (nint)sizeof(T), (nuint)(data.Length * sizeof(T)), MapBufferAccessMask.WriteBit
                | (at == 0 ? MapBufferAccessMask.InvalidateBufferBit : MapBufferAccessMask.UnsynchronizedBit));
        if (memory is null) return; // the driver has no memory left
        data.CopyTo(new(memory, data.Length));
        gl.UnmapBuffer(target);
    }

    public void DeleteGeometry(int geometry)
    {
        if (!geometries.Remove(geometry, out var g)) return;
        if (currentGeometry == geometry) currentGeometry = 0;
        gl.DeleteVertexArray(g.Array);
        gl.DeleteBuffer(g.Vertices);
        gl.DeleteBuffer(g.Indices);
    }

    void Use(int geometry)
    {
        if (currentGeometry == geometry) return;
        gl.BindVertexArray((uint)geometry);
        currentGeometry = geometry;
    }

    public void SetTarget(int target, int x, int y, int width, int height)
    {
        if (currentTarget != target) fences?.Add();
        currentTarget = target;
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, (uint)target);
        gl.Viewport(x, y, (uint)width, (uint)height);
        currentArea = (x, y, width, height);
        state = null;
    }

    public void Clear(Color? color)
    {
        Clip(null);
        gl.DepthMask(true);
        gl.StencilMask(255);
        state = null;
        var what = ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit;
        if (color is { } c)
        {
            gl.ClearColor(c.R * c.A, c.G * c.A, c.B * c.A, c.A);
            what |= ClearBufferMask.ColorBufferBit;
        }
        gl.Clear(what);
    }

    public void SetProgram(ShaderProgram program) => SetProgram(program.Id);

    void SetProgram(int program)
    {
        if (currentProgram == program) return;
        gl.UseProgram((uint)program);
        currentProgram = program;
    }

    public void SetUniform(ShaderUniform uniform, ReadOnlySpan<Vector4> value)
    {
        var at = uniform.Location;
        var count = (uint)value.Length;
        fixed (Vector4* first = value)
        {
            var v = (float*)first;
            switch (uniform.Kind)
            {
                case UniformKind.Float: gl.Uniform1(at, v[0]); break;
                case UniformKind.Vector2: gl.Uniform2(at, v[0], v[1]); break;
                case UniformKind.Vector3: gl.Uniform3(at, v[0], v[1], v[2]); break;
                case UniformKind.Vector4: gl.Uniform4(at, Math.Min(count, (uint)uniform.Initial.Length), v); break;
                case UniformKind.Matrix: gl.UniformMatrix4(at, Math.Min(count, (uint)uniform.Initial.Length) / 4, false, v); break;
                case UniformKind.Integer: gl.Uniform1(at, (int)v[0]); break;
            }
        }
    }

    public void SetState(in DrawState state)
    {
        if (this.state is { } now && now == state) return;

        var all = this.state == null;
        var old = this.state.GetValueOrDefault();
        if (all || old.Blend != state.Blend) SetBlend(state.Blend);
        if (all || old.Cull != state.Cull)
        {
            Switch(EnableCap.CullFace, state.Cull != CullMode.None);
            gl.CullFace(state.Cull == CullMode.Front ? TriangleFace.Front : TriangleFace.Back);
        }
        if (all || old.TestsDepth != state.TestsDepth || old.WritesDepth != state.WritesDepth)
        {
            // If the depth test is off, OpenGL doesn't write the depth, either.
            Switch(EnableCap.DepthTest, state.TestsDepth || state.WritesDepth);
            gl.DepthFunc(state.TestsDepth ? DepthFunction.Lequal : DepthFunction.Always);
            gl.DepthMask(state.WritesDepth);
        }
        if (all || old.Clip != state.Clip) Clip(state.Clip);
        if (all || old.Stencil != state.Stencil) SetStencil(state.Stencil);

        this.state = state;
    }

    void Switch(EnableCap what, bool on)
    {
        if (on) gl.Enable(what);
        else gl.Disable(what);
    }

    // Colours are premultiplied by their alpha. Additive and multiplying materials don't change the target's alpha.
    void SetBlend(BlendMode blend)
    {
        Switch(EnableCap.Blend, blend != BlendMode.Opaque);
        if (blend == BlendMode.Additive)
            gl.BlendFuncSeparate(BlendingFactor.One, BlendingFactor.One, BlendingFactor.Zero, BlendingFactor.One);
        else if (blend == BlendMode.Multiply)
            gl.BlendFuncSeparate(BlendingFactor.DstColor, BlendingFactor.OneMinusSrcAlpha, BlendingFactor.Zero, BlendingFactor.One);
        else if (blend != BlendMode.Opaque) gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
    }

    void Clip(Rect? clip)
    {
        var (x, y, width, height) = currentArea;
        if (clip is { } c)
        {
            int left = (int)MathF.Round(c.X), bottom = (int)MathF.Round(c.Y), right = (int)MathF.Round(c.Max.X),
                top = (int)MathF.Round(c.Max.Y);
            left = Math.Max(left, x);
            bottom = Math.Max(bottom, y);
            width = Math.Max(0, Math.Min(right, x + width) - left);
            height = Math.Max(0, Math.Min(top, y + height) - bottom);
            x = left;
            y = bottom;
        }
        gl.Scissor(x, y, (uint)width, (uint)height);
    }

    void SetStencil(StencilUse? use)
    {
        Switch(EnableCap.StencilTest, use != null);
        if (use is not { } s) return;

        gl.StencilFunc(s.Test switch
        {
            StencilTest.Equal => StencilFunction.Equal,
            StencilTest.NotEqual => StencilFunction.Notequal,
            // OpenGL compares the reference with the stored value. In the engine's names, the stored value is compared with the reference.
            StencilTest.GreaterOrEqual => StencilFunction.Lequal,
            StencilTest.LessOrEqual => StencilFunction.Gequal,
            _ => StencilFunction.Always,
        }, s.Reference, s.ReadMask);
        gl.StencilMask(s.WriteMask);
        gl.StencilOp(StencilOp.Keep, StencilOp.Keep, s.Action switch
        {
            StencilAction.Replace => StencilOp.Replace,
            StencilAction.Increase => StencilOp.Incr,
            StencilAction.Decrease => StencilOp.Decr,
            StencilAction.Zero => StencilOp.Zero,
            _ => StencilOp.Keep,
        });
    }

    public void DrawTriangles(int geometry, int firstIndex, int count, int baseVertex)
    {
        Use(geometry);
        ref var g = ref CollectionsMarshal.GetValueRefOrNullRef(geometries, geometry);
        gl.DrawElementsBaseVertex(
            PrimitiveType.Triangles, (uint)count, DrawElementsType.UnsignedInt, (void*)((nint)(g.FirstIndex + firstIndex) * 4),
            g.FirstVertex + baseVertex);
    }
}
