namespace Quillon.UI.Flow;

/// <summary>A component that draws an image's shape or changes it. It is called whenever the image's mesh is rebuilt.</summary>
public abstract class FlowImageComponent : Component
{
    [Authored] protected Image? image;

    public Image? Image { get => image; set => image = value; }

    public Sprite? Sprite
    {
        get => image ? image.Sprite : null;
        set
        {
            if (image) image.Sprite = value;
        }
    }

    public Color Color
    {
        get => image ? image.Color : Color.White;
        set
        {
            if (image) image.Color = value;
        }
    }

    public UIRect? RectTransform => image ? image.Rect : null;
    public Vector2 Size => Area.Size;
    protected Rect Area => image ? image.Rect.Area : default;

    protected override void OnValidate()
    {
        if (image) image.MarkAll();
    }

    /// <summary>Adds a shape to the mesh, or changes what the mesh already contains.</summary>
    public abstract void OnPopulateMesh(MeshBuilder toFill);

    protected void MarkMesh()
    {
        if (image) image.MarkMesh();
    }
}

/// <summary>Generates an image's shape.</summary>
public abstract class FlowImageCore : FlowImageComponent
{
    /// <summary>Whether the core changes the image's ordinary mesh, instead of starting with an empty one.</summary>
    public virtual bool PreloadVertexData() => false;
}

/// <summary>Changes the shape that an image's core and its previous mutators have drawn.</summary>
public abstract class FlowImageMutator : FlowImageComponent;
