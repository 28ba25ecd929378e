namespace Quillon.UI.Flow;

/// <summary>
/// Cuts a fraction off each side of an image's sprite, without stretching the rest. The image's type (sliced, tiled) is ignored.
/// </summary>
public sealed class ClipCore : FlowImageCore
{
    float left, right, top, bottom;

    [Authored] public float ClipLeft { get => left; set => Set(ref left, value); }
    [Authored] public float ClipRight { get => right; set => Set(ref right, value); }
    [Authored] public float ClipTop { get => top; set => Set(ref top, value); }
    [Authored] public float ClipBottom { get => bottom; set => Set(ref bottom, value); }

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        toFill.Clear();
        if (!Sprite) return;
        var area = image!.UnslicedArea;
        var uv = Sprite.OuterUV;
        var width = uv.Z - uv.X;
        var height = uv.W - uv.Y;
        toFill.AddQuad(
            area.Min + area.Size * new Vector2(left, bottom), area.Max - area.Size * new Vector2(right, top), Color,
            new(uv.X + width * left, uv.Y + height * bottom, uv.Z - width * right, uv.W - height * top));
    }

    void Set(ref float field, float value)
    {
        field = value;
        MarkMesh();
    }
}
