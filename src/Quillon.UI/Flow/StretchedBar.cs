namespace Quillon.UI.Flow;

/// <summary>Draws a bar: an image's sliced sprite, stretched over a part of the image.</summary>
static class StretchedBar
{
    /// <summary>
    /// Adds the bar to a mesh. Start and length are along an axis, in the image's units. If the sprite's ends don't fit, their inner parts
    /// are cut off.
    /// </summary>
    public static void Add(MeshBuilder mesh, Image image, int axis, float start, float length)
    {
        var sprite = image.Sprite;
        if (!sprite || sprite.Border == Vector4.Zero || length <= 0) return;
        var area = image.Rect.Area;
        var min = area.Min;
        var max = area.Max;
        min[axis] = start;
        max[axis] = start + length;
        var border = sprite.Border / image.PixelsPerUnit;
        var outer = sprite.OuterUV;
        var inner = sprite.InnerUV;
        // If the borders don't fit into the image, all of them shrink by the same factor, so that round ends stay round.
        border *= Math.Min(1, Math.Min(area.Width / Math.Max(1, border.X + border.Z), area.Height / Math.Max(1, border.Y + border.W)));
        var ends = border[axis] + border[axis + 2];
        if (ends > length)
        {
            var share = length / ends;
            border[axis] *= share;
            border[axis + 2] *= share;
            inner[axis] = float.Lerp(outer[axis], inner[axis], share);
            inner[axis + 2] = float.Lerp(outer[axis + 2], inner[axis + 2], share);
        }

        var color = image.Color.ToVertexColor();
        ReadOnlySpan<float> x = [min.X, min.X + border.X, max.X - border.Z, max.X], y = [min.Y, min.Y + border.Y, max.Y - border.W, max.Y];
        ReadOnlySpan<float> u = [outer.X, inner.X, inner.Z, outer.Z], v = [outer.Y, inner.Y, inner.W, outer.W];
        for (var i = 0; i < 3; i++)
        {
            for (var k = 0; k < 3; k++) mesh.AddQuad(new(x[i], y[k]), new(x[i + 1], y[k + 1]), color, new(u[i], v[k], u[i + 1], v[k + 1]));
        }
    }
}
