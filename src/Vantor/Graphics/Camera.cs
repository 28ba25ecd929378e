namespace Vantor.Graphics;

public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public Vector3 At(float distance) => Origin + Direction * distance;
}

/// <summary>Looks along +z of its object. Depths are measured along that axis.</summary>
public sealed class Camera : Component
{
    /// <summary>Vertical, in degrees.</summary>
    public float FieldOfView { get => throw null!; set => throw null!; }
    public bool Orthographic { get => throw null!; set => throw null!; }
    /// <summary>Half of the height that an orthographic camera sees.</summary>
    public float OrthographicSize { get => throw null!; set => throw null!; }
    public float Near { get => throw null!; set => throw null!; }
    public float Far { get => throw null!; set => throw null!; }
    /// <summary>Cameras draw in ascending order.</summary>
    public int Order { get => throw null!; set => throw null!; }
    /// <summary>Bits of the layers that it sees.</summary>
    public int LayerMask { get => throw null!; set => throw null!; }
    /// <summary>Null keeps what was drawn before, and clears the depth alone.</summary>
    public Color? ClearColor { get => throw null!; set => throw null!; }
    /// <summary>The part of the target that it fills, 0 to 1.</summary>
    public Rect Viewport { get => throw null!; set => throw null!; }
    public RenderTexture? Target { get => throw null!; set => throw null!; }

    public Rect PixelRect => throw null!;
    public float Aspect => throw null!;
    public Matrix4x4 ViewProjection => throw null!;
    public Vector3 WorldToScreen(Vector3 world) => throw null!;
    public Vector3 WorldToViewport(Vector3 world) => throw null!;
    public Vector3 ScreenToWorld(Vector3 screen) => throw null!;
    public Vector3 ViewportToWorld(Vector3 viewport) => throw null!;
    public Ray ScreenToRay(Vector2 screen) => throw null!;
    /// <summary>Draws now, into the target.</summary>
    public void Render() => throw null!;
    /// <summary>The first enabled camera that draws to the screen.</summary>
    public static Camera? Main => throw null!;
}
