using Quillon.UI.Flow;

namespace Kestrine.Game.UI.Images;

/// <summary>Cuts a fraction off each side of an image's sprite, which isn't stretched by that.</summary>
public sealed class ClipCore : FlowImageCore
{
    float left, right, top, bottom;

    [Authored] public float ClipLeft { get => left; set => Set(ref left, value); }
    [Authored] public float ClipRight { get => right; set => Set(ref right, value); }
    [Authored] public float ClipTop { get => top; set => Set(ref top, value); }
    [Authored] public float ClipBottom { get => bottom; set => Set(ref bottom, value); }

    /// <summary>The image has placed its sprite, by its shape too.</summary>
    public override bool PreloadVertexData() => true;

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        var quad = toFill.Vertices.Span;
        if (!Sprite || quad.Length != 4)
        {
            toFill.Clear();
            return;
        }
        var (min, max) = (quad[0], quad[2]);
        foreach (ref var vertex in quad)
        {
            var x = vertex.Position.X == min.Position.X ? left : 1 - right;
            var y = vertex.Position.Y == min.Position.Y ? bottom : 1 - top;
            vertex.Position = new(float.Lerp(min.Position.X, max.Position.X, x), float.Lerp(min.Position.Y, max.Position.Y, y), 0);
            vertex.UV0 = new(float.Lerp(min.UV0.X, max.UV0.X, x), float.Lerp(min.UV0.Y, max.UV0.Y, y));
        }
    }

    void Set(ref float field, float value)
    {
        field = value;
        MarkMesh();
    }
}
