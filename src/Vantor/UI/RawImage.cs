using Vantor.Graphics;

namespace Vantor.UI;

/// <summary>Draws a whole texture, such as a camera's.</summary>
public sealed class RawImage : Graphic
{
    Texture? texture;
    Rect uvArea = new(0, 0, 1, 1);

    [Authored]
    public Texture? Texture
    {
        get => texture;
        set
        {
            if (ReferenceEquals(texture, value)) return;
            texture = value;
            MarkMaterial();
        }
    }

    [Authored]
    public Rect UVArea
    {
        get => uvArea;
        set
        {
            if (uvArea == value) return;
            uvArea = value;
            MarkMesh();
        }
    }

    public override Texture? MainTexture => texture;

    protected override void Populate(MeshBuilder mesh)
    {
        var area = Rect.Area;
        mesh.AddQuad(area.Min, area.Max, Color, new(uvArea.Min, uvArea.Max.X, uvArea.Max.Y));
    }
}
