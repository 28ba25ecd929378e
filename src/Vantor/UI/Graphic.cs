using Vantor.Graphics;

namespace Vantor.UI;

/// <summary>Something the UI draws: a mesh, rebuilt once before drawing when it is marked, with one material and texture.</summary>
public abstract class Graphic : Component
{
    /// <summary>Meshes are built here first, so that the finished ones take no more room than they need.</summary>
    static readonly MeshBuilder Draft = new();

    Color color = Color.White;
    Material? material;

    // State that the canvas keeps for each graphic.
    internal readonly MeshBuilder Mesh = new();
    internal CanvasRenderer? Renderer;
    /// <summary>The object to which <see cref="Placement"/> is relative.</summary>
    internal SceneObject Frame = null!;
    internal Matrix4x4 Placement;
    internal float GroupAlpha = 1;
    internal Texture? DrawnTexture;
    /// <summary>Rises when the mesh, its tint, its place or its group's alpha changes.</summary>
    internal int Version;
    internal int CopiedVersion;
    /// <summary>Whether the mesh must be built before it's drawn next.</summary>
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

    /// <summary>Multiplies its colours without rebuilding its mesh.</summary>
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

    /// <summary>Whether touches hit it.</summary>
    [Authored] public bool Touchable { get; set; } = true;
    public virtual Texture? MainTexture => null;
    /// <summary>What it is drawn with when it has no material of its own.</summary>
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

/// <summary>Changes the finished mesh of the graphic beside it.</summary>
public interface IMeshModifier
{
    void Modify(MeshBuilder mesh);
}

/// <summary>Refuses touches on everything below, at some points.</summary>
public interface ITouchFilter
{
    bool Accepts(Vector2 screen);
}
