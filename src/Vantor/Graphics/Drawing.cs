using System.Runtime.InteropServices;

namespace Vantor.Graphics;

/// <summary>Draws the scene. Called once per frame.</summary>
public static class Drawing
{
    static readonly Comparison<IDrawSource> BySourceOrder = static (a, b) => a.Order.CompareTo(b.Order);
    static readonly int TimeId = Shader.Property("_Time");

    static readonly List<Renderer> Renderers = new(1024);
    static readonly List<IDrawSource> Sources = [];
    static readonly List<DrawItem> Overlays = new(256);
    static readonly CameraView View = new();

    static DrawQueue? queue;
    static RenderTexture? screen, filtered;
    static Mesh? square;
    static Material? copy;
    static int? samples;

    static Drawing() => Engine.Resetting += Forget;

    static DrawQueue Queue => queue ??= new();
    /// <summary>The graphics device. At startup, this waits until the driver is ready. The first scene can be created without it.</summary>
    internal static IGraphicsDevice Device => Engine.Platform.Graphics;
    internal static bool IsBlind => Engine.IsRunning && Engine.Platform.IsBlind;
    internal static int FrameNumber { get; private set; }
    internal static (int Width, int Height) WindowSize => Engine.IsRunning ? Engine.Platform.Size : (1, 1);

    /// <summary>
    /// Whether frames are drawn. Without drawing, a run takes half the time. Turned off in tests, and in other runs that nobody watches.
    /// </summary>
    public static bool IsOn { get; set; } = true;
    /// <summary>
    /// Whether to draw even what an opaque page hides. Used behind a loading screen: drawing an object for the first time takes long, and
    /// the player doesn't notice it there.
    /// </summary>
    public static bool DrawsHidden { get; set; }
    /// <summary>Whether pictures will never be shown, so that sprites only need their size.</summary>
    internal static bool IsUnseen => IsBlind && !IsOn;
    /// <summary>The fraction of the window's size at which frames are drawn.</summary>
    public static float RenderScale { get; set; } = 1;
    /// <summary>The number of antialiasing samples per pixel. By default 4, or none if the CPU draws.</summary>
    public static int Samples { get => samples ?? (Engine.Platform.Facts.DrawsByProcessor ? 0 : 4); set => samples = value; }
    /// <summary>
    /// Reduces the textures' quality for slow graphics cards. By default, no mipmap levels are skipped and filtering is anisotropic.
    /// </summary>
    public static void SetTextureDetail(int skippedLevels, bool anisotropic) => Device.SetTextureDetail(skippedLevels, anisotropic);
    /// <summary>The number of draw calls in the last frame.</summary>
    public static int CallCount => queue?.CommandCount ?? 0;

    /// <summary>Raised after the cameras have drawn, and before the UI is drawn over their picture. Used for full-screen effects.</summary>
    public static event Action? CamerasDrawn;

    static void Forget()
    {
        Renderers.Clear();
        Sources.Clear();
        Camera.All.Clear();

        Shader.Forget();
        Material.Forget();
        Texture.Forget();
        ParticleSystem.Forget();
        DebugLines.Forget();

        CamerasDrawn = null;
        queue = null;
        screen = null;
        filtered = null;
        copy = null;
        samples = null;

        RenderScale = 1;
        IsOn = true;
        DrawsHidden = false;
    }

    public static void Add(IDrawSource source) => Sources.Add(source);
    public static void Remove(IDrawSource source) => Sources.Remove(source);

    internal static void Add(Renderer renderer)
    {
        renderer.DrawingIndex = Renderers.Count;
        Renderers.Add(renderer);
    }

    internal static void Remove(Renderer renderer)
    {
        if (renderer.DrawingIndex < 0 || renderer.DrawingIndex >= Renderers.Count
            || !ReferenceEquals(Renderers[renderer.DrawingIndex], renderer)) return;
        var last = Renderers[^1];
        Renderers[renderer.DrawingIndex] = last;
        last.DrawingIndex = renderer.DrawingIndex;
        Renderers.RemoveAt(Renderers.Count - 1);
        renderer.DrawingIndex = -1;
    }

    /// <summary>The picture that the window will show. It is a texture, so that it can be captured, scaled and blurred.</summary>
    internal static RenderTexture Screen
    {
        get
        {
            var (width, height) = WindowSize;
            width = Math.Max(1, (int)MathF.Round(width * RenderScale));
            height = Math.Max(1, (int)MathF.Round(height * RenderScale));
            if (screen)
            {
                if (screen.Width == width && screen.Height == height && screen.Samples == Samples) return screen;
                screen.Destroy();
            }
            return screen = new(width, height, depth: true, Samples);
        }
    }

    /// <summary>Frees memory that captures and blurs no longer need. Called every frame, even if nothing is drawn.</summary>
    internal static void TidyUp()
    {
        Queue.Discard();
        PendingDeletions.Free();
    }

    /// <summary>Draws the pictures of all cameras, and the UI over them, into the window.</summary>
    internal static void DrawFrame()
    {
        var (width, height) = WindowSize;
        if (width <= 0 || height <= 0) return;
        FrameNumber++;
        if (!IsOn) return;

        Shader.SetGlobal(TimeId, new Vector4((float)Time.Now, Time.Delta, (float)Time.Unscaled, FrameNumber));
        Queue.Begin(new() { Target = Screen, Viewport = new(0, 0, 1, 1), Clears = true, ClearColor = Color.Black });

        Camera.All.Sort(Camera.ByOrder);
        // Cameras behind an opaque page are skipped, since drawing a hidden stage would take longer than drawing the page. Cameras with a
        // target still draw, since the UI shows their pictures.
        var isHidden = Sources.Exists(static source => source.HidesAll);
        for (var i = 0; i < Camera.All.Count; i++) if (!isHidden || Camera.All[i].Target) Draw(Camera.All[i]);
        DebugLines.EndFrame();

        if (CamerasDrawn != null && !isHidden)
        {
            Queue.Submit();
            CamerasDrawn();
        }

        CollectOverlays();
        Queue.Submit();
        var target = Screen.GetTarget(Device);
        Device.FinishTarget(target);
        Device.ShowTarget(target);
    }

    static void Draw(Camera camera)
    {
        camera.TellBefore();
        View.Collect(camera, Renderers, Sources);
        View.Queue(camera, camera.Target ? camera.Target : Screen, Queue);
        DebugLines.Draw(camera, Queue);
        if (!camera.HasFollowUp) return;
        Queue.Submit();
        camera.TellAfter();
    }

    internal static void Render(Camera camera)
    {
        Draw(camera);
        Queue.Submit();
    }

    static void CollectOverlays()
    {
        var (width, height) = WindowSize;
        Overlays.Clear();

        // An insertion sort is used, since it is stable: canvases with the same order stay in the order in which they were added.
        for (var i = 1; i < Sources.Count; i++)
            for (var k = i; k > 0 && BySourceOrder(Sources[k - 1], Sources[k]) > 0; k--)
                (Sources[k - 1], Sources[k]) = (Sources[k], Sources[k - 1]);
        foreach (var source in Sources) if (source.Camera == null) source.Draw(Overlays);

        Queue.Begin(new()
        {
            Target = Screen, Viewport = new(0, 0, 1, 1), Clears = true, ClipScale = RenderScale,
            // Converts pixels to -1..1. The range of depths is large enough for UI that is turned in space.
            ViewProjection = Matrix4x4.CreateScale(2f / width, 2f / height, 1e-4f) * Matrix4x4.CreateTranslation(-1, -1, 0),
        });
        foreach (ref var item in CollectionsMarshal.AsSpan(Overlays)) Queue.Add(item);
        Overlays.Clear();
    }

    /// <summary>Draws a texture over the whole target with a material, for example to blur it. A null target is the screen.</summary>
    public static void Blit(Texture source, RenderTexture? target, Material? material = null) =>
        Blit(source, target, material, new(0, 0, 1, 1));

    static void Blit(Texture source, RenderTexture? target, Material? material, Rect area)
    {
        if (!copy) copy = new(Assets.Load<Shader>("plain")) { Blend = BlendMode.Opaque, TestsDepth = false };
        if (!square) square = MakeSquare();
        copy.MainTextureScaleOffset = new(area.Width, area.Height, area.X, area.Y);
        if (ReferenceEquals(source, screen)) Device.FinishTarget(screen!.GetTarget(Device));
        Queue.Begin(
            new()
            {
                Target = target ? target : Screen, Viewport = new(0, 0, 1, 1), Clears = true,
                ViewProjection = Matrix4x4.Identity, ClipScale = 1,
            });
        Queue.Add(
            new() { Mesh = square, IndexCount = 6, Material = material ? material : copy, Texture = source, World = Matrix4x4.Identity });
        Queue.Submit();
    }

    /// <summary>Copies the picture drawn so far, for listeners of <see cref="Camera.AfterDrawing"/>.</summary>
    public static void CopyScreen(RenderTexture target, Material? material = null) => Blit(Screen, target, material);

    /// <summary>Redraws the picture drawn so far through a material, for listeners of <see cref="CamerasDrawn"/>.</summary>
    public static void Filter(Material material)
    {
        var screen = Screen;
        if (!filtered || filtered.Width != screen.Width || filtered.Height != screen.Height)
        {
            if (filtered) filtered.Destroy();
            filtered = new(screen.Width, screen.Height, depth: false);
        }
        Blit(screen, filtered);
        Blit(filtered, null, material);
    }

    /// <summary>
    /// Draws an invisibly small square with each material and texture, since many drivers finish compiling a program only when it is first
    /// used with a blend mode and kind of texture. During a song, this would take several frames each time.
    /// </summary>
    /// <param name="later">The materials of objects that don't exist yet.</param>
    public static void WarmUp(IEnumerable<Renderer> renderers, IEnumerable<Material> later)
    {
        if (!IsOn) return;
        if (!square) square = MakeSquare();
        var speck = Matrix4x4.CreateScale(0);
        Queue.Begin(new() { Target = Screen, Viewport = new(0, 0, 1, 1), ViewProjection = Matrix4x4.Identity, ClipScale = 1 });
        foreach (var renderer in renderers.DistinctBy(static renderer => (renderer.DrawnMaterial, renderer.OwnTexture)))
            Queue.Add(renderer.ItemOf(square) with { World = speck });
        foreach (var material in later) Queue.Add(new() { Mesh = square, IndexCount = 6, Material = material, World = speck });
        Queue.Submit();
    }

    static Mesh MakeSquare()
    {
        var mesh = new Mesh();
        foreach (var corner in (ReadOnlySpan<Vector2>)[new(0, 0), new(0, 1), new(1, 1), new(1, 0)])
            mesh.Vertices.Add(new() { Position = new(corner * 2 - Vector2.One, 0), UV0 = corner, Color = Color.White });
        mesh.Indices.AddRange([0, 1, 2, 2, 3, 0]);
        return mesh;
    }

    /// <summary>Returns a copy of the picture that the last frame showed, or of the given area of it. Destroy it after use.</summary>
    public static Texture CaptureScreen(Rect? area = null)
    {
        var (width, height) = WindowSize;
        var pixels = (area ?? new Rect(0, 0, width, height)).Intersect(new(0, 0, width, height));
        var captured = new RenderTexture(
            Math.Max(1, (int)(pixels.Width * RenderScale)), Math.Max(1, (int)(pixels.Height * RenderScale)), depth: false);
        Blit(Screen, captured, null, new(pixels.X / width, pixels.Y / height, pixels.Width / width, pixels.Height / height));
        return captured;
    }
}
