using Vantor.Graphics;

namespace Vantor.UI;

/// <summary>
/// An element that the UI draws: a mesh with one material and texture. The mesh is rebuilt before the next drawing if it is marked.
/// </summary>
public abstract class Graphic : Component
{
    /// <summary>
    /// A shared builder in which meshes are built before they are copied, so that the copies take no more memory than they need.
    /// </summary>
    static readonly MeshBuilder Draft = new();

    Color color = Color.White;
    Material? material;

    // These fields belong to the canvas, which stores its state for each graphic here.
    internal readonly MeshBuilder Mesh = new();
    internal CanvasRenderer? Renderer;
    /// <summary>The object to which <see cref="Placement"/> is relative.</summary>
    internal SceneObject Frame = null!;
    internal Matrix4x4 Placement;
    internal float GroupAlpha = 1;
    internal Texture? DrawnTexture;
    /// <summary>A number that is increased when the mesh, its tint, its position or its group's alpha changes.</summary>
    internal int Version;
    internal int CopiedVersion;
    /// <summary>Whether the mesh must be rebuilt before it is drawn again.</summary>
    internal bool MeshWaits = true;

    [Authored]
    public Color Color
    {
        get => color;
        set
        {
            if (color == value) return;
            color = value;
            MarkMesh();
        }
    }

    [Authored]
    public Material? Material
    {
        get => material;
        set
        {
            if (ReferenceEquals(material, value)) return;
            material = value;
            MarkMaterial();
        }
    }

    /// <summary>The colour by which the graphic's own colours are multiplied. Changing it doesn't rebuild the mesh.</summary>
    public Color Tint
    {
        get;
        set
        {
            if (field == value) return;
            var hides = field.A == 0 || value.A == 0;
            field = value;
            Version++;
            if (Renderer == null) return;
            Renderer.ColorsChanged = true;
            Renderer.RunsChanged |= hides;
        }
    } = Color.White;

    /// <summary>Whether touches can hit the graphic.</summary>
    [Authored] public bool Touchable { get; set; } = true;
    public virtual Texture? MainTexture => null;
    /// <summary>The material that is used if none is set.</summary>
    protected virtual Material DefaultMaterial => UIMaterials.Plain;
    public Canvas? Canvas => Rect.Canvas;

    public void MarkMesh()
    {
        if (MeshWaits) return;
        MeshWaits = true;
        if (Renderer != null) Renderer.WaitingMeshes.Add(this);
    }

    public void MarkLayout() => Layouts.Mark(this);

    public void MarkMaterial()
    {
        if (Renderer != null) Renderer.RunsChanged = true;
    }

    public void MarkAll()
    {
        MarkLayout();
        MarkMesh();
        MarkMaterial();
    }

    /// <summary>Writes the mesh, in local units around the pivot.</summary>
    protected virtual void Populate(MeshBuilder mesh)
    {
        var area = Rect.Area;
        mesh.AddQuad(area.Min, area.Max, Color, new(0, 0, 1, 1));
    }

    /// <summary>Whether a touch at this point hits the graphic. Overridden by shapes that aren't rectangles.</summary>
    public virtual bool IsHit(Vector2 screen) => true;

    internal override void OnAttached()
    {
        if (!Object.Rect) Object.Add<UIRect>();
    }

    protected override void OnEnabled()
    {
        Canvas.MarkOrder(Object);
        MarkLayout();
    }

    protected override void OnDisabled()
    {
        if (Renderer != null) Renderer.OrderChanged = true;
        MarkLayout();
    }

    protected override void OnRectChanged() => MarkMesh();

    /// <summary>The graphic's own material, or the default one.</summary>
    public Material DrawnMaterial => material ? material : DefaultMaterial;

    internal void BuildMesh()
    {
        MeshWaits = false;
        Version++;
        Draft.Clear();
        Populate(Draft);
        var components = Object.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is IMeshModifier modifier && components[i].Enabled) modifier.Modify(Draft);
        }
        Mesh.Vertices.Replace(Draft.Vertices.Span);
        Mesh.Indices.Replace(Draft.Indices.Span);
    }

    /// <summary>Frees the meshes of inactive graphics. They are built again when the graphics are shown.</summary>
    public static void ForgetHidden()
    {
        foreach (var graphic in SceneObject.FindAll<Graphic>(true))
        {
            if (graphic.MeshWaits || graphic.IsActiveAndEnabled) continue;
            graphic.MeshWaits = true;
            graphic.Mesh.Vertices.Release();
            graphic.Mesh.Indices.Release();
        }
    }
}

/// <summary>Changes the finished mesh of the graphic on the same object.</summary>
public interface IMeshModifier
{
    void Modify(MeshBuilder mesh);
}

/// <summary>Can reject touches at certain points, for its object and all descendants.</summary>
public interface ITouchFilter
{
    bool Accepts(Vector2 screen);
}
