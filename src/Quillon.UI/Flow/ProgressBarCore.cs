namespace Quillon.UI.Flow;

/// <summary>A bar whose length is the image's fill amount.</summary>
public class ProgressBarCore : FlowImageCore
{
    public enum Directions { Horizontal = 0, Vertical = 1 }

    [Authored] Directions direction;
    /// <summary>Whether the bar is filled from the right instead of the left, or from the top instead of the bottom.</summary>
    [Authored] bool flip;
    /// <summary>Whether the image is cut off at the end of the bar. Otherwise, a sliced sprite is stretched, and keeps its ends.</summary>
    [Authored] bool cutOff = true;
    /// <summary>The minimum length of the bar.</summary>
    [Authored] float minPixelSize;
    /// <summary>Another name of <see cref="minPixelSize"/>, for templates.</summary>
    [Authored] float MinSize { get => minPixelSize; set => minPixelSize = value; }
    [Authored] float minPercent;
    [Authored] float maxPercent = 1;
    /// <summary>If set, this rectangle is moved to the end of the bar.</summary>
    [Authored] UIRect? progressLocator;
    /// <summary>If set, the bar copies this image's fill amount.</summary>
    [Authored] Image? parentFiller;

    public override bool PreloadVertexData() => cutOff;

    protected override void OnUpdate()
    {
        if (!parentFiller || !image) return;
        var theirs = parentFiller.FillAmount;
        var own = image.FillAmount;
        if (MathF.Abs(theirs - own) > 1e-6f * Math.Max(theirs, own)) image.FillAmount = theirs;
    }

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        if (!image) return;
        var area = image.Rect.Area;
        var axis = (int)direction;
        var filled = MapFill(image.FillAmount);
        if (progressLocator)
        {
            var at = area.Min + area.Size / 2;
            at[axis] = area.Min[axis] + area.Size[axis] * filled;
            progressLocator.AnchoredPosition = at;
        }

        var length = Math.Max(minPixelSize, area.Size[axis] * (flip ? 1 - filled : filled));
        var start = flip ? area.Max[axis] - length : area.Min[axis];
        if (cutOff) Cut(toFill, flip ? start : start + length, axis);
        else
        {
            toFill.Clear();
            StretchedBar.Add(toFill, image, axis, start, length);
        }
    }

    float MapFill(float fill)
    {
        if (flip) fill = 1 - fill;
        return minPercent < maxPercent ? float.Lerp(minPercent, maxPercent, fill) : fill;
    }

    /// <summary>
    /// Moves all vertices beyond the cut to the position of the cut. That part is no longer drawn, and mutators measure the bar without it.
    /// </summary>
    void Cut(MeshBuilder mesh, float cut, int axis)
    {
        var vertices = mesh.Vertices.Span;
        for (var first = 0; first + 4 <= vertices.Length; first += 4)
        {
            var quad = vertices.Slice(first, 4);
            var low = quad[0];
            var high = quad[0];
            foreach (ref var vertex in quad)
            {
                if (vertex.Position[axis] < low.Position[axis]) low = vertex;
                if (vertex.Position[axis] > high.Position[axis]) high = vertex;
            }

            var from = low.Position[axis];
            var to = high.Position[axis];
            var uv = float.Lerp(low.UV0[axis], high.UV0[axis], to > from ? Math.Clamp((cut - from) / (to - from), 0, 1) : 0);
            foreach (ref var vertex in quad)
            {
                if (flip ? vertex.Position[axis] > cut : vertex.Position[axis] < cut) continue;
                vertex.Position[axis] = cut;
                vertex.UV0[axis] = uv;
            }
        }
    }
}
