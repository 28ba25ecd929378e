namespace Quillon.UI.Flow;

/// <summary>
/// Shows a picture in a frame without stretching it. The part inside the sprite's borders is always visible. If the frame has other
/// proportions, some of the picture beyond these borders is visible, too.
/// </summary>
public class FrameCore : FlowImageCore
{
    /// <summary>
    /// The lower left corner of the visible part of the texture. It is calculated when the image is drawn, or by
    /// <see cref="CalculateMinMaxUV"/>.
    /// </summary>
    public Vector2 MinUV { get; set; }
    public Vector2 MaxUV { get; set; } = Vector2.One;

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        toFill.Clear();
        var area = Area;
        if (FindRegion(area) is not { } shown) return;
        var center = area.Min + area.Size / 2;
        toFill.AddQuad(center - area.Size * shown / 2, center + area.Size * shown / 2, Color.ToVertexColor(), new(MinUV, MaxUV.X, MaxUV.Y));
    }

    /// <summary>Finds the part of the texture to show in a frame. If no frame is given, the image's own area is used.</summary>
    public void CalculateMinMaxUV(Rect? frame = null) => FindRegion(frame ?? Area);

    /// <summary>Returns the left, bottom, right and top of the frame.</summary>
    public Vector4 GetDrawingDimensions(Rect? frame = null) =>
        frame is { } area ? new(area.Min, area.Max.X, area.Max.Y) : GradientCore.GetDrawingDimensions(image);

    /// <summary>
    /// Finds the part of the texture to show. Returns which fraction of the frame's width and height this part covers. Null if there is no
    /// sprite, or if the frame is empty.
    /// </summary>
    Vector2? FindRegion(Rect area)
    {
        var sprite = Sprite;
        if (!sprite || area.Width <= 0 || area.Height <= 0) return null;
        var inner = sprite.InnerUV;
        var outer = sprite.OuterUV;
        var texture = new Vector2(sprite.Texture.Width, sprite.Texture.Height);
        Vector2 min = new(inner.X, inner.Y), max = new(inner.Z, inner.W);
        var region = (max - min) * texture;
        var wanted = region;
        // The region is made wider or higher, so that it fits the frame's proportions.
        if (area.Width * region.Y < region.X * area.Height) wanted.Y = region.X * area.Height / area.Width;
        else wanted.X = region.Y * area.Width / area.Height;
        var middle = (min + max) / 2;
        MinUV = Vector2.Max(middle - wanted / texture / 2, new(outer.X, outer.Y));
        MaxUV = Vector2.Min(middle + wanted / texture / 2, new(outer.Z, outer.W));

        // If the sprite's borders meet, there is only a single point to show.
        if (wanted.X <= 0 || wanted.Y <= 0) return Vector2.One;
        // If the frame would show more than the whole sprite, the sprite covers only a part of the frame.
        return Vector2.Min(wanted, new Vector2(outer.Z - outer.X, outer.W - outer.Y) * texture) / wanted;
    }
}
