namespace Quillon.UI.Flow;

/// <summary>
/// Tints those descendants of its object that have a <see cref="TintExtension"/>, and the plain images in its lists.
/// </summary>
public class TintGroup : Component
{
    [Authored] Color tint = Color.White;
    [Authored] List<Image> tintedImages = [];
    [Authored] List<RawImage> tintedRawImages = [];
    Color currentTint = Color.White;

    public event Action<Color>? OnTintChanged;
    public Color Tint => tint;

    public void SetTint(Color color)
    {
        tint = color;
        currentTint = color;
        HandleTintChanged();
    }

    protected override void OnEnabled() => HandleTintChanged();

    // The tint is checked in every frame, since animations write the field directly.
    protected override void OnUpdate()
    {
        if (tint == currentTint) return;
        currentTint = tint;
        HandleTintChanged();
    }

    void HandleTintChanged()
    {
        OnTintChanged?.Invoke(tint);
        foreach (var tinted in tintedImages)
        {
            if (tinted) tinted.Color = tint;
        }
        foreach (var tinted in tintedRawImages)
        {
            if (tinted) tinted.Color = tint;
        }
    }
}

/// <summary>Colours an image with the tint of the nearest <see cref="TintGroup"/> among its parents.</summary>
public class TintExtension : FlowImageMutator
{
    TintGroup? currentTintGroup;
    Color currentTint = Color.White;

    protected override void OnEnabled() => Listen();
    protected override void OnDisabled() => StopListening();

    protected override void OnParentChanged()
    {
        StopListening();
        if (IsActiveAndEnabled) Listen();
    }

    void Listen()
    {
        StopListening();
        currentTintGroup = GetInParents<TintGroup>(true);
        if (!currentTintGroup) return;
        currentTintGroup.OnTintChanged += OnTintChanged;
        OnTintChanged(currentTintGroup.Tint);
    }

    void StopListening()
    {
        if (currentTintGroup) currentTintGroup.OnTintChanged -= OnTintChanged;
        currentTintGroup = null;
    }

    public void OnTintChanged(Color tintColour)
    {
        currentTint = tintColour;
        MarkMesh();
    }

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        foreach (ref var vertex in toFill.Vertices.Span) vertex.Color = (vertex.Color * currentTint).ToVertexColor();
    }
}
