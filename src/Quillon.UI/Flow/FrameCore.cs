namespace Quillon.UI.Flow;

/// <summary>
/// A picture in a frame: shows what lies inside the sprite's borders, and as much beside it as the frame's proportions ask for,
/// unstretched.
/// </summary>
public class FrameCore : FlowImageCore
{
    public Vector2 MinUV { get; private set; }
    public Vector2 MaxUV { get; private set; } = Vector2.One;

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        toFill.Clear();
        var sprite = Sprite;
        if (!image || !sprite) return;
        var area = image.Rect.Area;
        if (area.Width <= 0 || area.Height <= 0) return;
        var (inner, outer) = (sprite.InnerUV, sprite.OuterUV);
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

        // Where the sprite ends, so does the picture.
        var shown = Vector2.Min(wanted, new Vector2(outer.Z - outer.X, outer.W - outer.Y) * texture) / wanted;
        var center = area.Min + area.Size / 2;
        toFill.AddQuad(center - area.Size * shown / 2, center + area.Size * shown / 2, Color.ToVertexColor(), new(MinUV, MaxUV.X, MaxUV.Y));
    }
}
