namespace Quillon.UI.Flow;

/// <summary>Draws a strip that is bent like a fan around the pivot. The ends of a sliced sprite keep their shape.</summary>
public class BendCore : FlowImageCore
{
    public readonly record struct PaddingSet(float L, float R, float T, float B)
    {
        public static PaddingSet Zero => default;
    }

    [Authored] int segments = 20;
    [Authored] float angle;
    /// <summary>The width over which the strip turns by <see cref="angle"/>. The larger this width is, the less the strip bends.</summary>
    [Authored] float dist = 100;
    [Authored] UVSets uvSet;
    /// <summary>The padding at the left, right, lower and upper edge.</summary>
    [Authored] Vector4 padding;

    public PaddingSet Padding
    {
        get => new(padding.X, padding.Y, padding.Z, padding.W);
        set { padding = new(value.L, value.R, value.T, value.B); MarkMesh(); }
    }
    public float Angle { get => angle; set { angle = value; MarkMesh(); } }
    public int Segments { get => segments; set { segments = value; MarkMesh(); } }
    public void SetAngle(float angle) => Angle = angle;
    public void SetDist(float dist)
    {
        this.dist = dist;
        MarkMesh();
    }

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        toFill.Clear();
        if (!image || segments < 2) return;
        var half = Size / 2;
        Vector2 min = new(padding.X - half.X, padding.Z - half.Y), max = new(half.X - padding.Y, half.Y - padding.W);
        var sprite = Sprite;
        var outer = sprite ? uvSet.Turn(sprite.OuterUV) : default;
        if (!sprite || uvSet == UVSets.Rect || image.Type != ImageType.Sliced)
        {
            AddColumns(toFill, min.X, max.X, segments, outer.X, outer.Z, [min.Y, max.Y], [outer.Y, outer.W]);
            Join(toFill, 2);
            return;
        }

        var inner = uvSet.Turn(sprite.InnerUV);
        var border = uvSet.Turn(sprite.Border);
        var (left, right) = Fit(min.X, max.X, border.X, border.Z);
        var (bottom, top) = Fit(min.Y, max.Y, border.Y, border.W);
        ReadOnlySpan<float> rows = [min.Y, bottom, top, max.Y], v = [outer.Y, inner.Y, inner.W, outer.W];
        var capColumns = (int)MathF.Round(segments * 0.2f) is var columns and >= 3 ? columns : 2;
        AddColumns(toFill, min.X, left, capColumns, outer.X, inner.X, rows, v);
        AddColumns(toFill, left, right, segments, inner.X, inner.Z, rows, v);
        AddColumns(toFill, right, max.X, capColumns, inner.Z, outer.Z, rows, v);
        Join(toFill, 4);
    }

    /// <summary>
    /// Returns the inner ends of the borders at the two sides of a range. If the borders overlap, both end in the middle of the overlap.
    /// </summary>
    static (float, float) Fit(float min, float max, float low, float high)
    {
        var first = min + low;
        var second = max - high;
        if (first > second) first = second = (first + second) / 2;
        return (Math.Min(first, max), Math.Max(second, min));
    }

    void AddColumns(
        MeshBuilder mesh, float from, float to, int count, float startColumn, float endColumn, ReadOnlySpan<float> rows,
        ReadOnlySpan<float> v)
    {
        var size = Size;
        var origin = size * (new Vector2(0.5f) - image!.Rect.Pivot);
        var bend = float.DegreesToRadians(angle) * Object.LocalScale.X / dist;
        var color = Color.ToVertexColor();
        for (var i = 0; i < count; i++)
        {
            var along = (float)i / (count - 1);
            var x = float.Lerp(from, to, along);
            var turn = Matrix3x2.CreateRotation(bend * x);
            for (var row = 0; row < rows.Length; row++)
                mesh.Add(
                    new(Vector2.Transform(origin + new Vector2(x, rows[row]), turn), 0), color,
                    uvSet.Meet(float.Lerp(startColumn, endColumn, along), v[row]));
        }
    }

    static void Join(MeshBuilder mesh, int rows)
    {
        for (var i = 0; i + rows < mesh.Vertices.Count; i += rows)
        {
            for (var row = i; row < i + rows - 1; row++)
            {
                mesh.AddTriangle(row, row + 1, row + rows + 1);
                mesh.AddTriangle(row, row + rows + 1, row + rows);
            }
        }
    }
}
