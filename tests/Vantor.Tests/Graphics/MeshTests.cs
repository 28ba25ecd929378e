using System.Numerics;
using Vantor.Graphics;

namespace Vantor.Tests.Graphics;

public sealed class MeshTests
{
    [Fact]
    public void A_ray_hits_the_nearest_triangle()
    {
        var mesh = new Mesh();
        foreach (var z in (ReadOnlySpan<float>)[5, 2])
        {
            var first = mesh.Vertices.Count;
            foreach (var corner in (ReadOnlySpan<Vector2>)[new(0, 0), new(0, 4), new(4, 0)])
                mesh.Vertices.Add(new() { Position = new(corner, z) });
            mesh.Indices.AddRange([first, first + 1, first + 2]);
        }
        Assert.True(mesh.IsHitBy(new(new(1, 1, 0), Vector3.UnitZ), out var distance, out var normal));
        Assert.Equal((2, -Vector3.UnitZ), (distance, normal));
        Assert.True(mesh.IsHitBy(new(new(1, 1, 3), Vector3.UnitZ), out distance, out _));
        Assert.Equal(2, distance);
        Assert.False(mesh.IsHitBy(new(new(3, 3, 0), Vector3.UnitZ), out _, out _));
        Assert.Equal(new Bounds(new(2, 2, 3.5f), new(4, 4, 3)), mesh.Bounds);
    }
}
