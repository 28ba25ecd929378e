namespace Quillon.UI.Flow;

/// <summary>Draws a moving image with a trail: fading copies at its last positions.</summary>
public class BlurExtension : FlowImageMutator
{
    [Authored] int history = 5;
    /// <summary>The opacity of each copy, relative to the previous one.</summary>
    [Authored] float alpha = 0.5f;
    CircularBuffer<Vector2>? trail;
    Vector2 lastPosition;
    readonly VertexList source = new();
    readonly IndexList sourceIndices = new();

    protected override void OnUpdate()
    {
        if (!image || history < 1 || image.Rect.AnchoredPosition == lastPosition) return;
        trail ??= new(history);
        lastPosition = image.Rect.AnchoredPosition;
        trail.Add(lastPosition);
        MarkMesh();
    }

    protected override void OnDisabled()
    {
        trail?.Clear();
        MarkMesh();
    }

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        if (trail is not { Count: > 0 } || !image) return;
        source.Clear();
        source.AddRange(toFill.Vertices.Span);
        sourceIndices.Clear();
        sourceIndices.AddRange(toFill.Indices.Span);
        toFill.Clear();
        var strength = Color.A;
        for (var i = trail.Count - 1; i >= 0; i--)
        {
            strength *= alpha;
            AddCopy(toFill, trail[i] - image.Rect.AnchoredPosition, strength);
        }
        // The image itself is added last, so that it is drawn over its trail.
        AddCopy(toFill, Vector2.Zero, 1);
    }

    void AddCopy(MeshBuilder mesh, Vector2 offset, float strength)
    {
        var first = mesh.Vertices.Count;
        foreach (var original in source.Span)
        {
            var vertex = original;
            vertex.Position += new Vector3(offset, 0);
            vertex.Color = vertex.Color with { A = vertex.Color.A * strength };
            mesh.Vertices.Add(vertex);
        }
        foreach (var index in sourceIndices.Span) mesh.Indices.Add(first + index);
    }
}
