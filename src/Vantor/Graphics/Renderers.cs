namespace Vantor.Graphics;

/// <summary>Something with triangles that cameras see.</summary>
public abstract class Renderer : Component
{
    Material? _material;
    bool _ownsMaterial;

    internal int DrawingIndex = -1, LastSeen = -10;

    /// <summary>Shared: changes show on everything that is drawn with it.</summary>
    [Authored] public Material? SharedMaterial { get => _material; set => (_material, _ownsMaterial) = (value, false); }

    /// <summary>The renderer's own copy, made when first asked for.</summary>
    public Material? Material
    {
        get
        {
            if (!_ownsMaterial) (_material, _ownsMaterial) = (new(DrawnMaterial), true);
            return _material;
        }
        set => (_material, _ownsMaterial) = (value, true);
    }

    /// <summary>Overrides the material's values here alone.</summary>
    public PropertyBlock? Overrides { get; set; }
    /// <summary>Among equals of one queue, larger is later.</summary>
    [Authored] public int SortingOrder { get; set; }
    public abstract Bounds WorldBounds { get; }
    /// <summary>True when a camera saw it in the last frame.</summary>
    public bool IsVisible => LastSeen >= Drawing.FrameNumber - 1 && IsActiveAndEnabled;

    internal Material DrawnMaterial => _material ? _material : Material.Plain;

    /// <summary>Adds what a camera should see now, in order.</summary>
    protected internal virtual void Draw(Camera camera, List<DrawItem> into) { }

    /// <summary>A whole mesh, where this renderer stands and with its material.</summary>
    protected DrawItem ItemOf(Mesh mesh, Texture? texture = null) => new()
    {
        Mesh = mesh, IndexCount = mesh.Indices.Count, Material = DrawnMaterial, Overrides = Overrides, Texture = texture, World = Object.LocalToWorld,
    };

    protected static Bounds Place(Bounds local, in Matrix4x4 world)
    {
        var half = local.Size;
        return new(Vector3.Transform(local.Center, world), new(
            Math.Abs(world.M11) * half.X + Math.Abs(world.M21) * half.Y + Math.Abs(world.M31) * half.Z,
            Math.Abs(world.M12) * half.X + Math.Abs(world.M22) * half.Y + Math.Abs(world.M32) * half.Z,
            Math.Abs(world.M13) * half.X + Math.Abs(world.M23) * half.Y + Math.Abs(world.M33) * half.Z));
    }

    protected override void OnEnabled() => Drawing.Add(this);
    protected override void OnDisabled() => Drawing.Remove(this);
}

public sealed class MeshRenderer : Renderer
{
    Mesh? _mesh;
    bool _ownsMesh;

    [Authored] public Mesh? SharedMesh { get => _mesh; set => (_mesh, _ownsMesh) = (value, false); }

    /// <summary>The renderer's own copy, made when first asked for.</summary>
    public Mesh Mesh
    {
        get
        {
            if (!_ownsMesh || !_mesh) (_mesh, _ownsMesh) = (_mesh ? _mesh.Clone() : new(), true);
            return _mesh;
        }
        set => (_mesh, _ownsMesh) = (value, true);
    }

    public override Bounds WorldBounds => _mesh ? Place(_mesh.Bounds, Object.LocalToWorld) : new(Object.Position, default);

    protected internal override void Draw(Camera camera, List<DrawItem> into)
    {
        if (_mesh) into.Add(ItemOf(_mesh));
    }
}

public sealed class SpriteRenderer : Renderer
{
    readonly Mesh _mesh = new();
    Sprite? _sprite;
    Color _color = Color.White;
    Vector2 _size;
    bool _flipX, _isStale = true;

    [Authored] public Sprite? Sprite { get => _sprite; set { _sprite = value; _isStale = true; } }
    [Authored] public Color Color { get => _color; set { _color = value; _isStale = true; } }
    /// <summary>In units; zero takes the sprite's own size. With borders, the middle stretches.</summary>
    [Authored] public Vector2 Size { get => _size; set { _size = value; _isStale = true; } }
    [Authored] public bool FlipX { get => _flipX; set { _flipX = value; _isStale = true; } }

    public override Bounds WorldBounds => Place(GetMesh().Bounds, Object.LocalToWorld);

    protected internal override void Draw(Camera camera, List<DrawItem> into)
    {
        if (_sprite) into.Add(ItemOf(GetMesh(), _sprite.Texture));
    }

    Mesh GetMesh()
    {
        if (!_isStale) return _mesh;
        _isStale = false;
        _mesh.Clear();
        if (_sprite) Build(_sprite);
        _mesh.Apply();
        return _mesh;
    }

    /// <summary>Nine parts, or one when there are no borders.</summary>
    void Build(Sprite sprite)
    {
        var size = _size == default ? sprite.Area.Size / sprite.PixelsPerUnit : _size;
        var border = sprite.Border / sprite.PixelsPerUnit;
        // Borders that don't fit shrink together.
        var fit = Math.Min(1, Math.Min(size.X / Math.Max(border.X + border.Z, 1e-6f), size.Y / Math.Max(border.Y + border.W, 1e-6f)));
        border *= fit;
        var (outer, inner) = (sprite.OuterUV, sprite.InnerUV);
        Span<float> x = [0, border.X, size.X - border.Z, size.X], y = [0, border.Y, size.Y - border.W, size.Y];
        Span<float> u = [outer.X, inner.X, inner.Z, outer.Z], v = [outer.Y, inner.Y, inner.W, outer.W];
        var origin = size * sprite.Pivot;
        for (var row = 0; row < 4; row++)
            for (var column = 0; column < 4; column++)
            {
                var px = x[column] - origin.X;
                _mesh.Vertices.Add(new()
                {
                    Position = new(_flipX ? -px : px, y[row] - origin.Y, 0), Normal = new(0, 0, -1), Color = _color, UV0 = new(u[column], v[row]),
                });
            }
        for (var row = 0; row < 3; row++)
            for (var column = 0; column < 3; column++)
            {
                if (x[column + 1] <= x[column] || y[row + 1] <= y[row]) continue;
                var i = row * 4 + column;
                _mesh.Indices.AddRange([i, i + 4, i + 5, i + 5, i + 1, i]);
            }
    }
}
