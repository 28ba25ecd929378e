namespace Quillon.UI.Flow;

/// <summary>Surrounds an image with bands of its colour, so that a sprite with a hole covers everything around the hole.</summary>
public class SpotlightCore : FlowImageCore
{
    [Authored] float extrusionLength = 100;

    public override bool PreloadVertexData() => true;

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        var (min, max, by) = (Area.Min, Area.Max, extrusionLength);
        var color = Color.ToVertexColor();
        toFill.AddQuad(new(min.X - by, max.Y), max + new Vector2(by), color, Vector4.Zero);
        toFill.AddQuad(min - new Vector2(by), new(max.X + by, min.Y), color, Vector4.Zero);
        toFill.AddQuad(new(min.X - by, min.Y), new(min.X, max.Y), color, Vector4.Zero);
        toFill.AddQuad(new(max.X, min.Y), new(max.X + by, max.Y), color, Vector4.Zero);
    }
}
