namespace Vantor.Graphics;

public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public Vector3 At(float distance) => Origin + Direction * distance;
}

/// <summary>A camera that looks along the z axis of its object. Depths are measured along that axis.</summary>
public sealed class Camera : Component
{
    internal static readonly List<Camera> All = [];
    internal static readonly Comparison<Camera> ByOrder = static (a, b) =>
        a.Order != b.Order ? a.Order.CompareTo(b.Order) : a.InstanceId.CompareTo(b.InstanceId);

    /// <summary>The vertical field of view, in degrees.</summary>
    [Authored] public float FieldOfView { get; set; } = 60;
    [Authored] public bool Orthographic { get; set; }
    /// <summary>Half of the height that an orthographic camera sees.</summary>
    [Authored] public float OrthographicSize { get; set; } = 5;
    [Authored] public float Near { get; set; } = 0.1f;
    [Authored] public float Far { get; set; } = 1000;
    /// <summary>The drawing order. Cameras with a lower order draw first.</summary>
    [Authored] public int Order { get; set; }
    /// <summary>The layers that the camera sees, one bit for each.</summary>
    [Authored] public int LayerMask { get; set; } = -1;
    /// <summary>
    /// The colour with which the target is cleared. If it is null, only the depth is cleared, and the previous picture stays.
    /// </summary>
    [Authored] public Color? ClearColor { get; set; } = Color.Black;
    /// <summary>The part of the target into which the camera draws, in fractions from 0 to 1.</summary>
    [Authored] public Rect Viewport { get; set; } = new(0, 0, 1, 1);
    [Authored] public RenderTexture? Target { get; set; }

    /// <summary>
    /// If set, all objects are drawn with this shader instead of their own, but with their own textures and values. Used for shadow maps,
    /// for example.
    /// </summary>
    public Shader? Replacement
    {
        get => ReplacementMaterial ? ReplacementMaterial.Shader : null;
        set => ReplacementMaterial = value ? new(value) : null;
    }
    internal Material? ReplacementMaterial { get; private set; }

    /// <summary>Raised in every frame just before the camera draws.</summary>
    public event Action<Camera>? BeforeDrawing;
    /// <summary>Raised when the camera has drawn into its target. Listeners may still change the picture.</summary>
    public event Action<Camera>? AfterDrawing;
    internal bool HasFollowUp => AfterDrawing != null;
    internal void TellBefore() => BeforeDrawing?.Invoke(this);
    internal void TellAfter() => AfterDrawing?.Invoke(this);

    public Rect PixelRect
    {
        get
        {
            var (width, height) = Target ? (Target.Width, Target.Height) : Drawing.WindowSize;
            return new(Viewport.X * width, Viewport.Y * height, Viewport.Width * width, Viewport.Height * height);
        }
    }

    /// <summary>The width of the visible area divided by its height. By default, the area has the target's proportions.</summary>
    public float Aspect
    {
        get
        {
            if (field > 0) return field;
            return PixelRect is { Height: > 0 } r ? r.Width / r.Height : 1;
        }
        set;
    }

    /// <summary>The matrix that converts positions in the world to OpenGL's coordinates, which go from −1 to 1.</summary>
    public Matrix4x4 ViewProjection
    {
        get
        {
            var view = Matrix4x4.CreateTranslation(-Object.Position) * Matrix4x4.CreateFromQuaternion(
                Quaternion.Conjugate(Object.Rotation));
            var (x, y) = HalfSizeAt(1);
            var range = Far - Near;
            var projection = Orthographic
                ? new Matrix4x4(1 / x, 0, 0, 0, 0, 1 / y, 0, 0, 0, 0, 2 / range, 0, 0, 0, -(Far + Near) / range, 1)
                : new Matrix4x4(1 / x, 0, 0, 0, 0, 1 / y, 0, 0, 0, 0, (Far + Near) / range, 1, 0, 0, -2 * Far * Near / range, 0);
            return view * projection;
        }
    }

    /// <summary>Returns half the width and height of the visible area at this depth.</summary>
    (float X, float Y) HalfSizeAt(float depth)
    {
        var y = Orthographic ? OrthographicSize : MathF.Tan(FieldOfView * MathF.PI / 360) * depth;
        return (y * Aspect, y);
    }

    /// <summary>Converts a position in the world to pixels of the screen, with the depth as z.</summary>
    public Vector3 WorldToScreen(Vector3 world)
    {
        var p = WorldToViewport(world);
        var area = PixelRect;
        return new(area.X + p.X * area.Width, area.Y + p.Y * area.Height, p.Z);
    }

    /// <summary>Converts a position in the world to fractions of the picture, from 0 to 1, with the depth as z.</summary>
    public Vector3 WorldToViewport(Vector3 world)
    {
        var local = Vector3.Transform(world - Object.Position, Quaternion.Conjugate(Object.Rotation));
        var (x, y) = HalfSizeAt(local.Z);
        return new(local.X / x / 2 + 0.5f, local.Y / y / 2 + 0.5f, local.Z);
    }

    public Vector3 ScreenToWorld(Vector3 screen)
    {
        var area = PixelRect;
        return ViewportToWorld(new((screen.X - area.X) / area.Width, (screen.Y - area.Y) / area.Height, screen.Z));
    }

    public Vector3 ViewportToWorld(Vector3 viewport)
    {
        var (x, y) = HalfSizeAt(viewport.Z);
        return Object.Position + Vector3.Transform(new((viewport.X * 2 - 1) * x, (viewport.Y * 2 - 1) * y, viewport.Z), Object.Rotation);
    }

    /// <summary>Returns the ray from a point on the screen into the world. It begins on the near plane.</summary>
    public Ray ScreenToRay(Vector2 screen)
    {
        var origin = ScreenToWorld(new(screen, Near));
        return new(origin, Vector3.Normalize(ScreenToWorld(new(screen, Near + 1)) - origin));
    }

    /// <summary>Draws into the target now, and not at the end of the frame.</summary>
    public void Render() => Drawing.Render(this);

    /// <summary>The first enabled camera that draws to the screen.</summary>
    public static Camera? Main
    {
        get
        {
            Camera? first = null;
            foreach (var camera in All) if (!camera.Target && (!first || ByOrder(camera, first) < 0)) first = camera;
            return first;
        }
    }

    protected override void OnEnabled() => All.Add(this);
    protected override void OnDisabled() => All.Remove(this);
}
