using System.Runtime.InteropServices;

namespace Vantor.Graphics;

/// <summary>How a drawn item uses the stencil, for masks.</summary>
public readonly record struct StencilUse(byte Reference, byte ReadMask, byte WriteMask, StencilTest Test, StencilAction Action);
public enum StencilTest : byte { Always, Equal, NotEqual, GreaterOrEqual, LessOrEqual }
public enum StencilAction : byte { Keep, Replace, Increase, Decrease, Zero }

/// <summary>A run of triangles of a mesh, drawn with one material. The UI hands these over already in order.</summary>
public struct DrawItem
{
    public Mesh Mesh;
    public int FirstIndex, IndexCount;
    public Material Material;
    public PropertyBlock? Overrides;
    /// <summary>Wins over the material's main texture when set.</summary>
    public Texture? Texture;
    public Matrix4x4 World;
    /// <summary>In pixels of the target; nothing outside it is drawn.</summary>
    public Rect? Clip;
    public StencilUse? Stencil;
}

/// <summary>Adds items of its own to a frame: canvases do.</summary>
public interface IDrawSource
{
    /// <summary>The camera through which this is seen, or null to be drawn over everything, in pixels.</summary>
    Camera? Camera { get; }
    int Order { get; }
    int Layer { get; }
    void Draw(List<DrawItem> into);
}

/// <summary>Turns the scene into pixels; called by the frame.</summary>
public static class Drawing
{
    /// <summary>What one renderer or source draws, and its place in the order.</summary>
    struct Entry
    {
        public int Queue, Order, Material, Id, First, Count;
        public float Depth;
    }

    static readonly Comparison<Entry> ByPlace = static (a, b) =>
        a.Queue != b.Queue ? a.Queue.CompareTo(b.Queue)
        : a.Order != b.Order ? a.Order.CompareTo(b.Order)
        : a.Material != b.Material ? a.Material.CompareTo(b.Material)
        : a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth) : a.Id.CompareTo(b.Id);
    static readonly Comparison<IDrawSource> BySourceOrder = static (a, b) => a.Order.CompareTo(b.Order);
    static readonly int TimeId = Shader.Property("_Time");

    static readonly List<Renderer> Renderers = [];
    static readonly List<IDrawSource> Sources = [];
    static readonly List<Entry> Entries = [];
    static readonly List<DrawItem> Items = [];

    static DrawQueue? _queue;
    static RenderTexture? _screen;
    static Mesh? _square;
    static Material? _copy;
    static int? _samples;

    static Drawing() => Engine.Resetting += Forget;

    static DrawQueue Queue => _queue ??= new(Device);
    internal static IGraphicsDevice Device => Engine.Platform.Graphics;
    internal static int FrameNumber { get; private set; }
    internal static (int Width, int Height) WindowSize => Engine.IsRunning ? Engine.Platform.Size : (1, 1);

    /// <summary>Frames are drawn at this fraction of the window's size.</summary>
    public static float RenderScale { get; set; } = 1;
    /// <summary>Samples that smooth each pixel's edges. At first 4, but none where the processor draws.</summary>
    public static int Samples { get => _samples ?? (Device.IsSoftware ? 0 : 4); set => _samples = value; }
    /// <summary>Draw calls in the last frame.</summary>
    public static int CallCount => _queue?.CommandCount ?? 0;

    /// <summary>Raised when the cameras have drawn and the UI over them hasn't: the place for full-screen passes.</summary>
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
        SpriteAtlas.Forget();
        CamerasDrawn = null;
        (_queue, _screen, _copy, _samples, RenderScale) = (null, null, null, null, 1);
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
        if (renderer.DrawingIndex < 0 || renderer.DrawingIndex >= Renderers.Count || !ReferenceEquals(Renderers[renderer.DrawingIndex], renderer)) return;
        var last = Renderers[^1];
        (Renderers[renderer.DrawingIndex], last.DrawingIndex) = (last, renderer.DrawingIndex);
        Renderers.RemoveAt(Renderers.Count - 1);
        renderer.DrawingIndex = -1;
    }

    /// <summary>What the window is going to show. It is a texture, so that it can be captured, scaled and blurred.</summary>
    internal static RenderTexture Screen
    {
        get
        {
            var (width, height) = WindowSize;
            width = Math.Max(1, (int)MathF.Round(width * RenderScale));
            height = Math.Max(1, (int)MathF.Round(height * RenderScale));
            if (_screen)
            {
                if (_screen.Width == width && _screen.Height == height && _screen.Samples == Samples) return _screen;
                _screen.Destroy();
            }
            return _screen = new(width, height, depth: true, Samples);
        }
    }

    /// <summary>Draws what all cameras see, and the UI over it, into the window.</summary>
    internal static void DrawFrame()
    {
        var (width, height) = WindowSize;
        if (width <= 0 || height <= 0) return;
        FrameNumber++;
        Queue.Discard();
        Leftovers.Free(Device);
        Shader.SetGlobal(TimeId, new Vector4((float)Time.Now, Time.Delta, (float)Time.Unscaled, FrameNumber));
        Queue.Begin(new() { Target = Screen, Viewport = new(0, 0, 1, 1), Clears = true, ClearColor = Color.Black });
        Camera.All.Sort(Camera.ByOrder);
        for (var i = 0; i < Camera.All.Count; i++) Draw(Camera.All[i]);
        if (CamerasDrawn != null)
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
        Collect(camera);
        if (!camera.HasFollowUp) return;
        Queue.Submit();
        camera.TellAfter();
    }

    internal static void Render(Camera camera)
    {
        Draw(camera);
        Queue.Submit();
    }

    static void Collect(Camera camera)
    {
        Entries.Clear();
        Items.Clear();
        var viewProjection = camera.ViewProjection;
        var frustum = new Frustum(viewProjection);
        var (eye, forward) = (camera.Object.Position, camera.Object.Forward);

        foreach (var renderer in Renderers)
        {
            if ((camera.LayerMask & 1 << renderer.Object.Layer) == 0) continue;
            var bounds = renderer.WorldBounds;
            if (!frustum.Touches(bounds)) continue;
            renderer.LastSeen = FrameNumber;
            var first = Items.Count;
            renderer.Draw(camera, Items);
            if (Items.Count == first) continue;
            var material = renderer.DrawnMaterial;
            var depth = Vector3.Dot(bounds.Center - eye, forward);
            var isOpaque = material.Queue < RenderQueue.Transparent;
            Entries.Add(new()
            {
                Queue = material.Queue, Order = renderer.SortingOrder, Id = renderer.InstanceId, First = first, Count = Items.Count - first,
                // Solid things hide each other whatever their order, so those of one material go together; others go from far to near.
                Material = isOpaque ? material.InstanceId : 0, Depth = isOpaque ? depth : -depth,
            });
        }
        foreach (var source in Sources)
        {
            if (source.Camera != camera || (camera.LayerMask & 1 << source.Layer) == 0) continue;
            var first = Items.Count;
            source.Draw(Items);
            Entries.Add(new() { Queue = RenderQueue.Transparent, Order = source.Order, Depth = float.MaxValue, First = first, Count = Items.Count - first });
        }

        var entries = CollectionsMarshal.AsSpan(Entries);
        entries.Sort(ByPlace);
        var target = camera.Target ? camera.Target : Screen;
        Queue.Begin(new()
        {
            Target = target, Viewport = camera.Viewport, Clears = true, ClearColor = camera.ClearColor, ViewProjection = viewProjection,
            CameraPosition = eye, ClipScale = camera.Target ? 1 : RenderScale,
        });
        var items = CollectionsMarshal.AsSpan(Items);
        foreach (ref var entry in entries)
        {
            foreach (ref var item in items.Slice(entry.First, entry.Count))
            {
                if (camera.ReplacementMaterial) Replace(ref item, camera.ReplacementMaterial);
                Queue.Add(item);
            }
        }
    }

    static void Replace(ref DrawItem item, Material by)
    {
        if (!item.Texture && item.Material) item.Texture = item.Material.MainTexture;
        item.Material = by;
    }

    static void CollectOverlays()
    {
        var (width, height) = WindowSize;
        Items.Clear();
        // Sorting a list of few by a stable rule: canvases of one order stay as they were added.
        for (var i = 1; i < Sources.Count; i++)
            for (var k = i; k > 0 && BySourceOrder(Sources[k - 1], Sources[k]) > 0; k--) (Sources[k - 1], Sources[k]) = (Sources[k], Sources[k - 1]);
        foreach (var source in Sources) if (source.Camera == null) source.Draw(Items);
        Queue.Begin(new()
        {
            Target = Screen, Viewport = new(0, 0, 1, 1), Clears = true, ClipScale = RenderScale,
            // Pixels to -1..1; depth has room for UI that turns in space.
            ViewProjection = Matrix4x4.CreateScale(2f / width, 2f / height, 1e-4f) * Matrix4x4.CreateTranslation(-1, -1, 0),
        });
        foreach (ref var item in CollectionsMarshal.AsSpan(Items)) Queue.Add(item);
    }

    /// <summary>Copies a texture through a material, as blur and full-screen passes do. A null target is the screen.</summary>
    public static void Blit(Texture source, RenderTexture? target, Material? material = null) => Blit(source, target, material, new(0, 0, 1, 1));

    static void Blit(Texture source, RenderTexture? target, Material? material, Rect area)
    {
        if (!_copy) _copy = new(Assets.Load<Shader>("plain")) { Blend = BlendMode.Opaque, TestsDepth = false };
        if (!_square) _square = MakeSquare();
        _copy.MainTextureScaleOffset = new(area.Width, area.Height, area.X, area.Y);
        if (ReferenceEquals(source, _screen)) Device.FinishTarget(_screen!.GetTarget(Device));
        Queue.Begin(new() { Target = target ? target : Screen, Viewport = new(0, 0, 1, 1), ViewProjection = Matrix4x4.Identity, ClipScale = 1 });
        Queue.Add(new() { Mesh = _square, IndexCount = 6, Material = material ? material : _copy, Texture = source, World = Matrix4x4.Identity });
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

    /// <summary>A copy of the picture that the last frame showed, or of the given area of it. Destroy it after use.</summary>
    public static Texture CaptureScreen(Rect? area = null)
    {
        var (width, height) = WindowSize;
        var pixels = (area ?? new Rect(0, 0, width, height)).Intersect(new(0, 0, width, height));
        var copy = new RenderTexture(Math.Max(1, (int)(pixels.Width * RenderScale)), Math.Max(1, (int)(pixels.Height * RenderScale)), depth: false);
        Blit(Screen, copy, null, new(pixels.X / width, pixels.Y / height, pixels.Width / width, pixels.Height / height));
        return copy;
    }
}

/// <summary>The space that a camera sees.</summary>
readonly struct Frustum
{
    readonly Vector4 _left, _right, _bottom, _top, _near, _far;

    public Frustum(in Matrix4x4 m)
    {
        Vector4 x = new(m.M11, m.M21, m.M31, m.M41), y = new(m.M12, m.M22, m.M32, m.M42);
        Vector4 z = new(m.M13, m.M23, m.M33, m.M43), w = new(m.M14, m.M24, m.M34, m.M44);
        (_left, _right, _bottom, _top, _near, _far) = (w + x, w - x, w + y, w - y, w + z, w - z);
    }

    public bool Touches(in Bounds b)
    {
        var center = new Vector4(b.Center, 1);
        var reach = new Vector4(b.Size / 2, 0);
        return Reaches(_left, center, reach) && Reaches(_right, center, reach) && Reaches(_bottom, center, reach)
            && Reaches(_top, center, reach) && Reaches(_near, center, reach) && Reaches(_far, center, reach);
    }

    static bool Reaches(Vector4 plane, Vector4 center, Vector4 reach) => Vector4.Dot(plane, center) + Vector4.Dot(Vector4.Abs(plane), reach) >= 0;
}
