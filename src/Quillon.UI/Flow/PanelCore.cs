namespace Quillon.UI.Flow;

/// <summary>
/// A rectangle with round corners, filled or as an outline. With a <see cref="SoftEdgeExtension"/> it is smooth at any size.
/// </summary>
public class PanelCore : FlowImageCore
{
    const int MaxSteps = 24;

    /// <summary>At most half of the shorter side, which makes it a pill or a disc.</summary>
    [Authored] float radius = 36;
    /// <summary>Width of the outline; 0 fills the panel.</summary>
    [Authored] float thickness;

    public float Radius { get => radius; set { radius = value; MarkMesh(); } }
    public float Thickness { get => thickness; set { thickness = value; MarkMesh(); } }

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        toFill.Clear();
        if (!image) return;
        var area = image.Rect.Area;
        var shorter = Math.Min(area.Width, area.Height);
        if (shorter <= 0) return;
        var corner = Math.Clamp(radius, 0, shorter / 2);
        var width = Math.Min(thickness, shorter / 2);
        // About five units a step: no corner is seen between them.
        var steps = Math.Clamp((int)(corner * 0.3f), corner > 0 ? 2 : 0, MaxSteps);
        var uv = Sprite is { } sprite && sprite ? sprite.OuterUV : new(0, 0, 1, 1);
        var color = Color.ToVertexColor();
        var isOutline = width > 0;
        if (!isOutline) Add(area.Min + area.Size / 2);

        var first = toFill.Vertices.Count;
        for (var quarter = 0; quarter < 4; quarter++)
        {
            // From the right side upwards and round.
            var isLeft = quarter is 1 or 2;
            var center = new Vector2(isLeft ? area.X + corner : area.Max.X - corner, quarter >= 2 ? area.Y + corner : area.Max.Y - corner);
            for (var i = 0; i <= steps; i++)
            {
                var (sin, cos) = MathF.SinCos((quarter + (steps > 0 ? (float)i / steps : 0.5f)) * MathF.PI / 2);
                var outwards = new Vector2(cos, sin);
                Add(center + outwards * corner);
                if (!isOutline) continue;
                // Inside a corner that is smaller than the outline, the inner edge has a plain corner.
                var inner = center + outwards * Math.Max(0, corner - width);
                var inset = new Vector2(Math.Max(corner, width), Math.Max(corner, width)) - new Vector2(corner);
                Add(inner - new Vector2(isLeft ? -inset.X : inset.X, quarter >= 2 ? -inset.Y : inset.Y));
            }
        }

        var stride = isOutline ? 2 : 1;
        var count = toFill.Vertices.Count - first;
        for (var i = 0; i < count; i += stride)
        {
            var (here, next) = (first + i, first + (i + stride) % count);
            if (!isOutline) toFill.AddTriangle(0, next, here);
            else
            {
                toFill.AddTriangle(here, here + 1, next);
                toFill.AddTriangle(next, here + 1, next + 1);
            }
        }

        void Add(Vector2 at)
        {
            var part = (at - area.Min) / area.Size;
            toFill.Add(new(at, 0), color, new(float.Lerp(uv.X, uv.Z, part.X), float.Lerp(uv.Y, uv.W, part.Y)));
        }
    }
}
