namespace Gallery;

public static class Shapes
{
    /// <summary>One unit long, each side with the whole texture.</summary>
    public static Mesh Cube()
    {
        var mesh = new Mesh();
        foreach (var (normal, up) in (ReadOnlySpan<(Vector3, Vector3)>)
            [(Vector3.UnitX, Vector3.UnitY), (-Vector3.UnitX, Vector3.UnitY), (Vector3.UnitY, Vector3.UnitZ),
             (-Vector3.UnitY, Vector3.UnitZ), (Vector3.UnitZ, Vector3.UnitY), (-Vector3.UnitZ, Vector3.UnitY)])
        {
            var first = mesh.Vertices.Count;
            var right = Vector3.Cross(normal, up);
            foreach (var corner in (ReadOnlySpan<Vector2>)[new(0, 0), new(0, 1), new(1, 1), new(1, 0)])
                mesh.Vertices.Add(new()
                {
                    Position = (normal + right * (corner.X * 2 - 1) + up * (corner.Y * 2 - 1)) / 2, Normal = normal, UV0 = corner, Color = Color.White,
                });
            mesh.Indices.AddRange([first, first + 1, first + 2, first + 2, first + 3, first]);
        }
        mesh.Apply();
        return mesh;
    }
}
