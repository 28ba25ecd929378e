using Vantor.Graphics;

namespace Vantor.UI;

/// <summary>Draws a whole texture, such as a camera's.</summary>
public sealed class RawImage : Graphic
{
    Texture? _texture;
    Rect _uvArea = new(0, 0, 1, 1);

    [Authored] public Texture? Texture { get => _texture; set { if (!ReferenceEquals(_texture, value)) { _texture = value; MarkMaterial(); } } }
    [Authored] public Rect UVArea { get => _uvArea; set { if (_uvArea != value) { _uvArea = value; MarkMesh(); } } }
    public override Texture? MainTexture => _texture;

    protected override void Populate(MeshBuilder mesh)
    {
        var area = Rect.Area;
        mesh.AddQuad(area.Min, area.Max, Color, new(_uvArea.Min, _uvArea.Max.X, _uvArea.Max.Y));
    }
}
