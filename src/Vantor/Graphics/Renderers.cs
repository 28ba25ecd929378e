namespace Vantor.Graphics;

/// <summary>Something with triangles that cameras see.</summary>
public abstract class Renderer : Component
{
    /// <summary>Shared: changes show on everything that is drawn with it.</summary>
    public Material? SharedMaterial { get => throw null!; set => throw null!; }
    /// <summary>The renderer's own copy, made when first asked for.</summary>
    public Material? Material { get => throw null!; set => throw null!; }
    /// <summary>Overrides the material's values here alone.</summary>
    public PropertyBlock? Overrides { get => throw null!; set => throw null!; }
    /// <summary>Among equals of one queue, larger is later.</summary>
    public int SortingOrder { get => throw null!; set => throw null!; }
    public abstract Bounds WorldBounds { get; }
    /// <summary>True when a camera saw it in the last frame.</summary>
    public bool IsVisible => throw null!;
}

public sealed class MeshRenderer : Renderer
{
    public Mesh? SharedMesh { get => throw null!; set => throw null!; }
    /// <summary>The renderer's own copy, made when first asked for.</summary>
    public Mesh Mesh { get => throw null!; set => throw null!; }
    public override Bounds WorldBounds => throw null!;
}

public sealed class SpriteRenderer : Renderer
{
    public Sprite? Sprite { get => throw null!; set => throw null!; }
    public Color Color { get => throw null!; set => throw null!; }
    /// <summary>In units; zero takes the sprite's own size. With borders, the middle stretches.</summary>
    public Vector2 Size { get => throw null!; set => throw null!; }
    public bool FlipX { get => throw null!; set => throw null!; }
    public override Bounds WorldBounds => throw null!;
}
