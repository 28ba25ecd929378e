namespace Quillon.UI.Flow;

/// <summary>
/// Fills an image with a gradient. The mesh has an edge wherever the gradient bends, at its <em>stops</em>, so that the blending between
/// vertices is exact.
/// </summary>
public class GradientCore : FlowImageCore
{
    public enum Direction { Horizontal = 0, Vertical = 1, Radial = 2 }

    /// <summary>A point between the parts of a nine-slice: its position in the image, in the texture and in the gradient.</summary>
    record struct NineSlicePoint(Vector2 Position, Vector2 UV, float GradientTVal);

    static readonly Comparison<ColorKey> ByTime = static (a, b) => a.Time.CompareTo(b.Time);

    [Authored] Gradient? gradient;
    [Authored] Direction gradientDirection;
    [Authored] bool gradientReversed;
    [Authored] Vector2 radialCenterFraction = new(0.5f);
    [Authored] int numHorizontalSegments = 5;
    readonly List<ColorKey> gradientKeys = [];

    public Gradient? Gradient
    {
        get => gradient;
        set
        {
            gradient = value;
            RefreshGradientKeys();
            MarkMesh();
        }
    }

    public Direction GradientDirection => gradientDirection;

    public Vector2 RadialCenterFraction
    {
        get => radialCenterFraction;
        set
        {
            radialCenterFraction = Vector2.Clamp(value, Vector2.Zero, Vector2.One);
            MarkMesh();
        }
    }

    public int NumHorizontalSegments
    {
        get => numHorizontalSegments;
        set
        {
            numHorizontalSegments = value;
            MarkMesh();
        }
    }

    protected override void OnCreated() => RefreshGradientKeys();

    protected override void OnValidate()
    {
        base.OnValidate();
        RefreshGradientKeys();
    }

    public void RefreshGradientKeys()
    {
        gradient ??= new();
        RefreshGradientKeys(gradientKeys, gradient);
    }

    public static void RefreshGradientKeys(List<ColorKey> gradientKeys, Gradient? gradient)
    {
        gradient ??= new();
        gradientKeys.Clear();
        var colors = gradient.ColorKeys;
        var alphas = gradient.AlphaKeys;
        for (var i = 0; i < colors.Count; i++) gradientKeys.Add(new(gradient.Evaluate(colors[i].Time), colors[i].Time));
        for (var i = 0; i < alphas.Count; i++)
        {
            var time = alphas[i].Time;
            if (!HasStopAt(gradientKeys, time)) gradientKeys.Add(new(gradient.Evaluate(time), time));
        }
        gradientKeys.Sort(ByTime);
    }

    static bool HasStopAt(List<ColorKey> gradientKeys, float time)
    {
        foreach (var key in gradientKeys)
        {
            if (key.Time == time) return true;
        }
        return false;
    }

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        if (gradientKeys.Count == 0) RefreshGradientKeys();
        if (gradientDirection == Direction.Radial)
            PopuplateRadialMesh(toFill, Sprite, Size, radialCenterFraction, numHorizontalSegments, gradientKeys, gradient);
        else if (image && image.Type == ImageType.Sliced)
            PopulateRectangularMeshNineSliced(toFill, image);
        else
            PopulateRectangularMesh(toFill, GetDrawingDimensions(image), Sprite, gradientKeys, gradientDirection, gradientReversed, Color);
    }

    /// <summary>Returns the left, bottom, right and top of the image's area.</summary>
    public static Vector4 GetDrawingDimensions(Image? image)
    {
        if (!image) return Vector4.Zero;
        var area = image.Rect.Area;
        return new(area.Min, area.Max.X, area.Max.Y);
    }

    static Vector4 GetUV(Sprite? sprite) => sprite ? sprite.OuterUV : new(0, 0, 1, 1);

    /// <summary>
    /// Draws a rectangle with a gradient. Before the first stop, white blends into the first colour. After the last stop, nothing is drawn.
    /// </summary>
    public static void PopulateRectangularMesh(MeshBuilder toFill, Vector4 v, Sprite? sprite, List<ColorKey> gradientKeys,
        Direction gradientDirection, bool gradientReversed, Color multiplyColor)
    {
        toFill.Clear();
        var uv = GetUV(sprite);
        var previous = gradientReversed ? 1f : 0f;
        var previousColor = Color.White;
        var isVertical = gradientDirection == Direction.Vertical;

        foreach (var key in gradientKeys)
        {
            var time = Math.Clamp(gradientReversed ? 1 - key.Time : key.Time, 0, 1);
            var color = (key.Color * multiplyColor).ToVertexColor();
            for (var i = 0; i < 4; i++)
            {
                // Corners go clockwise from the top left. A reversed gradient mirrors them, so their order is reversed, too.
                var corner = gradientReversed ? 3 - i : i;
                var isRight = corner is 1 or 2;
                var isTop = corner < 2;
                var isEnd = isVertical ? isTop : isRight;
                var along = isEnd ? time : previous;

                Vector2 at = new(isRight ? 1 : 0, isTop ? 1 : 0);
                if (isVertical) at.Y = along;
                else at.X = along;
                AddVertex(toFill, v, uv, at, isEnd ? color : previousColor);
            }

            CloseQuad(toFill);
            previous = time;
            previousColor = color;
        }
    }

    /// <summary>Adds a vertex at a position that is given in fractions of an area.</summary>
    static void AddVertex(MeshBuilder toFill, Vector4 area, Vector4 uv, Vector2 at, Color color) => toFill.Add(
        new(float.Lerp(area.X, area.Z, at.X), float.Lerp(area.Y, area.W, at.Y), 0), color,
        new(float.Lerp(uv.X, uv.Z, at.X), float.Lerp(uv.Y, uv.W, at.Y)));

    static void CloseQuad(MeshBuilder toFill)
    {
        var first = toFill.Vertices.Count - 4;
        toFill.AddTriangle(first, first + 1, first + 2);
        toFill.AddTriangle(first + 2, first + 3, first);
    }

    void PopulateRectangularMeshNineSliced(MeshBuilder toFill, Image image)
    {
        toFill.Clear();
        var sprite = image.Sprite;
        if (!sprite || sprite.Border == Vector4.Zero) return;
        Span<NineSlicePoint> points = stackalloc NineSlicePoint[4];
        GetNineSlicePoints(points, image, sprite);

        var axis = gradientDirection == Direction.Vertical ? 1 : 0;
        for (var along = 0; along < 3; along++)
        {
            for (var across = 0; across < 3; across++)
            {
                var (x, y) = axis == 0 ? (along, across) : (across, along);
                Vector4 area = new(points[x].Position.X, points[y].Position.Y, points[x + 1].Position.X, points[y + 1].Position.Y);
                Vector4 uv = new(points[x].UV.X, points[y].UV.Y, points[x + 1].UV.X, points[y + 1].UV.Y);
                AddShadedCell(toFill, area, uv, points[along].GradientTVal, points[along + 1].GradientTVal, axis);
            }
        }
    }

    /// <summary>
    /// Adds one of the nine cells of a sliced sprite, divided at the gradient's stops. Nothing is drawn before the first stop and after the
    /// last one.
    /// </summary>
    void AddShadedCell(MeshBuilder toFill, Vector4 area, Vector4 uv, float start, float end, int axis)
    {
        // A cell that covers no part of the gradient gets a single colour. In a vertical gradient, these are the top and bottom cells if
        // the sprite has no borders at its left and right.
        var isPlain = end <= start;
        for (var i = 0; i + 1 < gradientKeys.Count; i++)
        {
            var from = gradientKeys[i].Time;
            var to = gradientKeys[i + 1].Time;
            if (gradientReversed) (from, to) = (1 - to, 1 - from);
            from = Math.Max(from, start);
            to = Math.Min(to, end);
            if (isPlain ? to < from : to <= from) continue;

            var low = Vector2.Zero;
            var high = Vector2.One;
            if (!isPlain)
            {
                low[axis] = (from - start) / (end - start);
                high[axis] = (to - start) / (end - start);
            }
            var lowColor = Evaluate(from);
            var highColor = Evaluate(to);
            AddVertex(toFill, area, uv, low, lowColor);
            AddVertex(toFill, area, uv, new(low.X, high.Y), axis == 1 ? highColor : lowColor);
            AddVertex(toFill, area, uv, high, highColor);
            AddVertex(toFill, area, uv, new(high.X, low.Y), axis == 1 ? lowColor : highColor);
            CloseQuad(toFill);
            if (isPlain) return;
        }
    }

    Color Evaluate(float time) => gradient!.Evaluate(gradientReversed ? 1 - time : time).ToVertexColor();

    static void GetNineSlicePoints(Span<NineSlicePoint> points, Image image, Sprite sprite)
    {
        var outer = sprite.OuterUV;
        var inner = sprite.InnerUV;
        var area = image.Rect.Area;
        var border = sprite.Border / image.PixelsPerUnit;
        var width = border.X + border.Z;
        var height = border.Y + border.W;
        if (width > area.Width)
        {
            border.X = border.X * area.Width / width;
            border.Z = border.Z * area.Width / width;
        }
        if (height > area.Height)
        {
            border.Y = border.Y * area.Height / height;
            border.W = border.W * area.Height / height;
        }

        // The last argument is the position in the gradient. It depends on the sprite's left and right borders, even for a vertical
        // gradient.
        var range = outer.Z - outer.X;
        points[0] = new(area.Min, new(outer.X, outer.Y), 0);
        points[1] = new(area.Min + new Vector2(border.X, border.Y), new(inner.X, inner.Y), (inner.X - outer.X) / range);
        points[2] = new(area.Max - new Vector2(border.Z, border.W), new(inner.Z, inner.W), (inner.Z - outer.X) / range);
        points[3] = new(area.Max, new(outer.Z, outer.W), 1);
    }

    /// <summary>
    /// Draws a radial gradient from a centre to the farthest corner. Spokes run from the centre to points along the rectangle's edge, with
    /// a vertex at each stop.
    /// </summary>
    public static void PopuplateRadialMesh(MeshBuilder toFill, Sprite? sprite, Vector2 size, Vector2 radialCenterFraction,
        int numHorizontalSegments, List<ColorKey>? gradientKeys, Gradient? gradient)
    {
        gradient ??= new();
        if (gradientKeys == null) RefreshGradientKeys(gradientKeys = [], gradient);
        new RadialGradient(toFill, GetUV(sprite), size, radialCenterFraction, gradientKeys, gradient).Build(numHorizontalSegments);
    }
}
