namespace Quillon.UI.Flow;

/// <summary>Colours an image with a gradient between the colours of its four corners.</summary>
public class GradientExtension : FlowImageMutator
{
    [Authored] GradientAsset? gradientAsset;
    [Authored] Color topLeft = Color.White, topRight = Color.White, bottomLeft = Color.White, bottomRight = Color.White;

    /// <summary>If set, the asset's colours are used instead of the component's own.</summary>
    public GradientAsset? GradientAsset
    {
        get => gradientAsset;
        set
        {
            gradientAsset = value;
            MarkMesh();
        }
    }

    public void SetColours(Color topLeft, Color topRight, Color bottomLeft, Color bottomRight)
    {
        this.topLeft = topLeft;
        this.topRight = topRight;
        this.bottomLeft = bottomLeft;
        this.bottomRight = bottomRight;
        MarkMesh();
    }

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        var (upperLeft, upperRight, lowerLeft, lowerRight) = gradientAsset
            ? (gradientAsset.topLeft, gradientAsset.topRight, gradientAsset.bottomLeft, gradientAsset.bottomRight)
            : (topLeft, topRight, bottomLeft, bottomRight);
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (ref var vertex in toFill.Vertices.Span)
        {
            min = Vector3.Min(min, vertex.Position);
            max = Vector3.Max(max, vertex.Position);
        }

        var size = max - min;
        var tint = Color;
        foreach (ref var vertex in toFill.Vertices.Span)
        {
            // A shape without a width gets the colours of the left side, and one without a height those of the lower side.
            var x = size.X > 0 ? (vertex.Position.X - min.X) / size.X : 0;
            var y = size.Y > 0 ? (vertex.Position.Y - min.Y) / size.Y : 0;
            vertex.Color = (Color.Lerp(Color.Lerp(lowerLeft, lowerRight, x), Color.Lerp(upperLeft, upperRight, x), y) * tint)
                .ToVertexColor();
        }
    }
}
