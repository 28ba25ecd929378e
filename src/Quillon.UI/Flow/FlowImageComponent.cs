namespace Quillon.UI.Flow;

/// <summary>Takes part in drawing an image, which calls it whenever its mesh is rebuilt.</summary>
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

    /// <summary>Writes the shape, or alters what is there.</summary>
    public abstract void OnPopulateMesh(MeshBuilder toFill);

    protected void MarkMesh()
    {
        if (image) image.MarkMesh();
    }
}

/// <summary>Generates an image's shape.</summary>
public abstract class FlowImageCore : FlowImageComponent
{
    /// <summary>Whether it wants to start from the image's ordinary mesh.</summary>
    public virtual bool PreloadVertexData() => false;
}

/// <summary>Alters the shape that an image's core and earlier mutators left.</summary>
public abstract class FlowImageMutator : FlowImageComponent;
