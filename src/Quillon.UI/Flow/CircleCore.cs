namespace Quillon.UI.Flow;

/// <summary>
/// A disc, a ring or a part of one, which can follow the image's fill amount. A sliced sprite is bent around the arc,
/// and its ends keep their shape.
/// </summary>
public class CircleCore : FlowImageCore
{
    const float FullTurn = MathF.Tau - 1e-5f;

    [Authored] float innerOffset;
    /// <summary>The inner radius as a fraction of the outer one.</summary>
    [Authored] float innerRadius;
    [Authored] int segments = 30;
    /// <summary>The angle at which the arc starts, in degrees. 0 is on the right, and 90 at the top.</summary>
    [Authored] float startAngle;
    [Authored] float segmentSize = 360;
    [Authored] UVSets uvSet;
    /// <summary>Whether the arc goes from its start towards smaller angles. Despite the name, this is clockwise.</summary>
    [Authored] bool anticlockwise;
    [Authored] bool observeFillAmount;

    public bool Anticlockwise { get => anticlockwise; set { anticlockwise = value; MarkMesh(); } }
    public bool ObserveFillAmount { get => observeFillAmount; set { observeFillAmount = value; MarkMesh(); } }
    public float InnerRadius { get => innerRadius; set { innerRadius = value; MarkMesh(); } }
    public float StartAngle { get => startAngle; set { startAngle = value; MarkMesh(); } }
    public int Segments { get => segments; set { segments = value; MarkMesh(); } }

    /// <summary>Sets the arc. With a pivot of 0.5, the middle of the arc is at the angle.</summary>
    public void SetAngleAndSize(float angle, float size, float pivot)
    {
        startAngle = angle - size * pivot;
        segmentSize = size;
        MarkMesh();
    }

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        toFill.Clear();
        var size = Size;
        if (size.X <= 0) return;
        var sweep = float.DegreesToRadians(segmentSize) * (observeFillAmount && image ? image.FillAmount : 1);
        var start = float.DegreesToRadians(startAngle);
        var end = start + (anticlockwise ? -sweep : sweep);
        var sprite = Sprite;
        var isSliced = uvSet != UVSets.Rect && sprite && image!.Type == ImageType.Sliced;
        var arc = new Arc(toFill, size, innerOffset, (start + end) / 2, Color.ToVertexColor());
        if (isSliced) AddSliced(arc, sprite!, size.X / 2, start, end);
        else AddPlain(arc, sprite ? sprite.OuterUV : new(0, 0, 1, 1), size, start, end);
    }

    void AddPlain(Arc arc, Vector4 uv, Vector2 size, float start, float end)
    {
        var outer = size.X / 2;
        var inner = outer * innerRadius;
        for (var i = 0; i < segments; i++)
        {
            var from = (float)i / segments;
            var to = (float)(i + 1) / segments;
            var a = float.Lerp(start, end, from);
            var b = float.Lerp(start, end, to);
            var first = Add(inner, a, from, 0);
            Add(outer, a, from, 1);
            Add(outer, b, to, 1);
            Add(inner, b, to, 0);
            arc.CloseQuad(first);
        }

        int Add(float radius, float angle, float along, float across)
        {
            var at = arc.PointAt(radius, angle);
            return arc.Add(at, uvSet == UVSets.Rect ? UVSetsExtensions.MapFlat(uv, at, size) : uvSet.Map(uv, along, across));
        }
    }

    void AddSliced(Arc arc, Sprite sprite, float radius, float start, float end)
    {
        var outer = uvSet.Turn(sprite.OuterUV);
        var inner = uvSet.Turn(sprite.InnerUV);
        var border = uvSet.Turn(sprite.Border);
        var hole = radius * innerRadius;
        var rings = new Vector4(hole, hole + border.Y, radius - border.W, radius);
        var rows = new Vector4(outer.Y, inner.Y, inner.W, outer.W);
        if (MathF.Abs(end - start) >= FullTurn)
        {
            AddSection(arc with { Offset = Vector2.Zero }, rings, rows, start, end, segments, inner.X, inner.Z);
            return;
        }

        // The caps have the same proportions as in the sprite, measured along the middle of the ring.
        var direction = MathF.Sign(end - start);
        var startCap = direction * Cap(border.X);
        var endCap = direction * Cap(border.Z);
        var first = start + startCap;
        var second = end - endCap;
        if ((first - second) * direction > 0) first = second = (first + second) / 2;
        first = Math.Clamp(first, Math.Min(start, end), Math.Max(start, end));
        second = Math.Clamp(second, Math.Min(start, end), Math.Max(start, end));
        var capSteps = (int)MathF.Round(segments * 0.1f) is var steps and >= 3 ? steps : 2;
        AddSection(arc, rings, rows, start, first, capSteps, outer.X, inner.X);
        AddSection(arc, rings, rows, first, second, segments, inner.X, inner.Z);
        AddSection(arc, rings, rows, second, end, capSteps, inner.Z, outer.Z);

        float Cap(float width) => 2 * MathF.Asin(Math.Clamp(width / (hole + radius), 0, 1));
    }

    void AddSection(Arc arc, Vector4 rings, Vector4 rows, float start, float end, int steps, float startColumn, float endColumn)
    {
        for (var i = 0; i < steps; i++)
        {
            var first = -1;
            for (var side = 0; side < 2; side++)
            {
                var along = (float)(i + side) / steps;
                var angle = float.Lerp(start, end, along);
                var column = float.Lerp(startColumn, endColumn, along);
                for (var k = 0; k < 4; k++)
                {
                    // The second side is added in the opposite order, so that the corners of each band follow one another.
                    var ring = side == 0 ? k : 3 - k;
                    var vertex = arc.Add(arc.PointAt(rings[ring], angle), uvSet.Meet(column, rows[ring]));
                    if (first < 0) first = vertex;
                }
            }

            for (var band = 0; band < 3; band++)
            {
                arc.Mesh.AddTriangle(first + band, first + band + 1, first + 6 - band);
                arc.Mesh.AddTriangle(first + band, first + 6 - band, first + 7 - band);
            }
        }
    }
}

/// <summary>Adds points of a circle to a mesh. If the image isn't square, the circle becomes an ellipse with its proportions.</summary>
readonly record struct Arc(MeshBuilder Mesh, Vector2 Offset, float Aspect, Color Color)
{
    public Arc(MeshBuilder mesh, Vector2 size, float offset, float bisector, Color color)
        : this(mesh, offset * new Vector2(MathF.Cos(bisector), MathF.Sin(bisector)), size.Y / size.X, color) { }

    public Vector2 PointAt(float radius, float angle)
    {
        var (sin, cos) = MathF.SinCos(angle);
        return Offset + radius * new Vector2(cos, sin * Aspect);
    }

    public int Add(Vector2 at, Vector2 uv) => Mesh.Add(new(at, 0), Color, uv);

    public void CloseQuad(int first)
    {
        Mesh.AddTriangle(first, first + 1, first + 2);
        Mesh.AddTriangle(first + 2, first + 3, first);
    }
}
