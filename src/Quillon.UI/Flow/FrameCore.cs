namespace Quillon.UI.Flow;

/// <summary>
/// A picture in a frame: shows what lies inside the sprite's borders, and as much beside it as the frame's proportions ask for,
/// unstretched.
/// </summary>
public class FrameCore : FlowImageCore
{
    /// <summary>What is shown of the texture: found when the image is drawn, or by <see cref="CalculateMinMaxUV"/>.</summary>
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

    /// <summary>Finds the part of the texture to show in a frame. Null for the image's own area.</summary>
    public void CalculateMinMaxUV(Rect? frame = null) => FindRegion(frame ?? Area);

    /// <summary>Left, bottom, right and top of the frame.</summary>
    public Vector4 GetDrawingDimensions(Rect? frame = null) =>
        frame is { } area ? new(area.Min, area.Max.X, area.Max.Y) : GradientCore.GetDrawingDimensions(image);

    /// <summary>How much of the frame the picture covers, in each direction. Nothing where there is no picture or no frame.</summary>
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
        // Only wider or only higher, to the frame's proportions.
        if (area.Width * region.Y < region.X * area.Height) wanted.Y = region.X * area.Height / area.Width;
        else wanted.X = region.Y * area.Width / area.Height;
        var middle = (min + max) / 2;
        MinUV = Vector2.Max(middle - wanted / texture / 2, new(outer.X, outer.Y));
        MaxUV = Vector2.Min(middle + wanted / texture / 2, new(outer.Z, outer.W));

        // Borders that meet leave a single point to show.
        if (wanted.X <= 0 || wanted.Y <= 0) return Vector2.One;
        // Where the sprite ends, so does the picture.
        return Vector2.Min(wanted, new Vector2(outer.Z - outer.X, outer.W - outer.Y) * texture) / wanted;
    }
}
