namespace Vantor.Graphics;

/// <summary>A component with triangles that cameras draw.</summary>
public abstract class Renderer : Component
{
    Material? material;
    bool ownsMaterial;

    internal int DrawingIndex = -1;

    /// <summary>The renderer's material. Other renderers may share it, and changes affect all of them.</summary>
    [Authored]
    public Material? SharedMaterial
    {
        get => material;
        set
        {
            material = value;
            ownsMaterial = false;
        }
    }

    /// <summary>The renderer's own copy of the material, created at the first access.</summary>
    public Material? Material
    {
        get
        {
            if (!ownsMaterial)
            {
                material = new(DrawnMaterial);
                ownsMaterial = true;
            }
            return material;
        }
        set
        {
            material = value;
            ownsMaterial = true;
        }
    }

    /// <summary>Values that this renderer uses instead of its material's.</summary>
    public PropertyBlock? Overrides { get; set; }
    /// <summary>Within a render queue, renderers with a larger order are drawn later.</summary>
    [Authored] public int SortingOrder { get; set; }
    public abstract Bounds WorldBounds { get; }

    internal Material DrawnMaterial => material ? material : Material.Plain;
    /// <summary>If set, this is used instead of the material's main texture.</summary>
    internal virtual Texture? OwnTexture => null;

    /// <summary>Adds the items that a camera should draw now, in drawing order.</summary>
    protected internal virtual void Draw(Camera camera, List<DrawItem> into) { }

    /// <summary>Returns an item that draws a whole mesh at this renderer's place and with its material.</summary>
    protected internal DrawItem ItemOf(Mesh mesh) => new()
    {
        Mesh = mesh, IndexCount = mesh.Indices.Count, Material = DrawnMaterial, Overrides = Overrides, Texture = OwnTexture,
        World = Object.LocalToWorld,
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
