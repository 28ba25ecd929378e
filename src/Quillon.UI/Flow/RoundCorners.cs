namespace Quillon.UI.Flow;

/// <summary>
/// Rounds the corners of the object's image, and smooths its edge. A mask would show or hide whole pixels, which is visible as steps as
/// soon as the image is rotated.
/// </summary>
public sealed class RoundCorners : Component, IMeshModifier
{
    const int PointsPerCorner = 9;
    /// <summary>The width of the soft edge. Half of it is inside the picture, so that the picture doesn't look larger.</summary>
    const float EdgeWidth = 2;

    [Authored] float radius = 36;

    /// <summary>Rounds the corners of the mesh if it is a single rectangle. Other meshes aren't changed.</summary>
    public void Modify(MeshBuilder mesh)
    {
        if (mesh.Vertices.Count != 4) return;
        var first = mesh.Vertices[0];
        var last = mesh.Vertices[2];
        var min = first.Position.AsVector2();
        var size = (last.Position - first.Position).AsVector2();
        var middle = min + size / 2;
        var toCorner = size / 2 - new Vector2(Math.Min(radius, Math.Min(size.X, size.Y) / 2));
        var round = size.X / 2 - toCorner.X;

        mesh.Clear();
        Add(middle, first.Color);
        const int Count = 4 * PointsPerCorner;
        for (var i = 0; i < Count; i++)
        {
            var corner = i / PointsPerCorner;
            var (sin, cos) = MathF.SinCos(MathF.PI / 2 * (corner + i % PointsPerCorner / (PointsPerCorner - 1f)));
            var center = middle + toCorner * new Vector2(corner is 0 or 3 ? 1 : -1, corner < 2 ? 1 : -1);
            Add(center + new Vector2(cos, sin) * (round - EdgeWidth / 2), first.Color);
            Add(center + new Vector2(cos, sin) * (round + EdgeWidth / 2), first.Color with { A = 0 });
            var inner = 1 + 2 * i;
            var next = 1 + 2 * ((i + 1) % Count);
            mesh.AddTriangle(0, next, inner);
            mesh.AddTriangle(inner, next, next + 1);
            mesh.AddTriangle(next + 1, inner + 1, inner);
        }

        void Add(Vector2 at, Color color)
        {
            var share = Vector2.Clamp((at - min) / size, Vector2.Zero, Vector2.One);
            mesh.Add(new(at, 0), color, first.UV0 + (last.UV0 - first.UV0) * share);
        }
    }
}
