namespace Quillon.UI.Flow;

/// <summary>Fills the space around an image with its colour, so that a sprite with a hole covers everything except the hole.</summary>
public class SpotlightCore : FlowImageCore
{
    [Authored] float extrusionLength = 100;

    public override bool PreloadVertexData() => true;

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        var min = Area.Min;
        var max = Area.Max;
        var by = extrusionLength;
        var color = Color.ToVertexColor();
        // The middle of the sprite's first pixel is used, since the texture's first pixel may belong to another sprite of the atlas.
        var corner = Sprite is { } sprite && sprite
            ? (sprite.Area.Min + new Vector2(0.5f)) / new Vector2(sprite.Texture.Width, sprite.Texture.Height) : Vector2.Zero;
        Vector4 uv = new(corner, corner.X, corner.Y);
        toFill.AddQuad(new(min.X - by, max.Y), max + new Vector2(by), color, uv);
        toFill.AddQuad(min - new Vector2(by), new(max.X + by, min.Y), color, uv);
        toFill.AddQuad(new(min.X - by, min.Y), new(min.X, max.Y), color, uv);
        toFill.AddQuad(new(max.X, min.Y), new(max.X + by, max.Y), color, uv);
    }
}
