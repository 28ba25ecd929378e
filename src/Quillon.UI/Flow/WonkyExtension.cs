namespace Quillon.UI.Flow;

/// <summary>Distorts what an image draws, by moving its four corners.</summary>
public class WonkyExtension : FlowImageMutator
{
    [Authored] Vector2 topLeftOffset, topRightOffset, bottomLeftOffset, bottomRightOffset;

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (ref var vertex in toFill.Vertices.Span)
        {
            min = Vector3.Min(min, vertex.Position);
            max = Vector3.Max(max, vertex.Position);
        }

        var size = max - min;
        foreach (ref var vertex in toFill.Vertices.Span)
        {
            var x = size.X > 0 ? (vertex.Position.X - min.X) / size.X : 0;
            var y = size.Y > 0 ? (vertex.Position.Y - min.Y) / size.Y : 0;
            var left = Vector2.Lerp(bottomLeftOffset, topLeftOffset, y);
            var right = Vector2.Lerp(bottomRightOffset, topRightOffset, y);
            vertex.Position += new Vector3(Vector2.Lerp(left, right, x), 0);
        }
    }
}
