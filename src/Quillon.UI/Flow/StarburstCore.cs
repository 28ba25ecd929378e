namespace Quillon.UI.Flow;

/// <summary>Draws rays around the image's pivot. The sprite is divided into vertical stripes, which the rays show in turn.</summary>
public class StarburstCore : FlowImageCore
{
    [Authored] int numSegments = 32;
    [Authored] int stripeCount = 2;
    [Authored] float radius = 50;
    /// <summary>The fraction of a stripe that is cut off at each side, so that the neighbouring stripes can't be seen.</summary>
    [Authored] float uvBorder = 0.0625f;

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        toFill.Clear();
        var color = Color.ToVertexColor();
        var uv = Sprite is { } sprite && sprite ? sprite.OuterUV : new(0, 0, 1, 1);
        var stripes = Math.Max(1, stripeCount);
        for (var i = 0; i < numSegments; i++)
        {
            var stripe = i % stripes;
            var left = (uvBorder + stripe) / stripes;
            var right = (stripe + 1 - uvBorder) / stripes;
            var center = toFill.Add(Vector3.Zero, color, UVSets.Normal.Map(uv, left, uvBorder));
            var first = toFill.Add(PointAt(i), color, UVSets.Normal.Map(uv, left, 1 - uvBorder));
            var second = toFill.Add(PointAt(i + 1), color, UVSets.Normal.Map(uv, right, 1 - uvBorder));
            toFill.AddTriangle(center, second, first);
        }
    }

    Vector3 PointAt(int ray)
    {
        var (sin, cos) = MathF.SinCos(ray * MathF.Tau / numSegments);
        return radius * new Vector3(cos, sin, 0);
    }
}
