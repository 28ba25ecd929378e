/*
 * Builds small meshes in code for the gallery. Each method adds vertices to a new mesh, joins them
 * into triangles by index, and calls Apply once after the last of them, before handing the mesh to
 * the caller.
 */
namespace Gallery;

public static class Shapes
{
    /// <summary>Creates a cube with sides of one unit. Each side shows the whole texture.</summary>
    public static Mesh Cube()
    {
        var mesh = new Mesh();
        foreach (var (normal, up) in (ReadOnlySpan<(Vector3, Vector3)>)
            [(Vector3.UnitX, Vector3.UnitY), (-Vector3.UnitX, Vector3.UnitY), (Vector3.UnitY, Vector3.UnitZ),
             (-Vector3.UnitY, Vector3.UnitZ), (Vector3.UnitZ, Vector3.UnitY), (-Vector3.UnitZ, Vector3.UnitY)])
        {
            // Indices count from the start of the mesh, so each face adds its own offset: the
            // third face begins at 8 and gets the triangles 8, 9, 10 and 10, 11, 8.
            var first = mesh.Vertices.Count;
            var right = Vector3.Cross(normal, up);
            // Corners run from 0 to 1 and are stretched to -1 to 1 before halving. On the first
            // face, corner (1, 0) lands at (0.5, -0.5, 0.5).
            foreach (var corner in (ReadOnlySpan<Vector2>)[new(0, 0), new(0, 1), new(1, 1), new(1, 0)])
                mesh.Vertices.Add(new()
                {
                    Position = (normal + right * (corner.X * 2 - 1) + up * (corner.Y * 2 - 1)) / 2, Normal = normal, UV0 = corner,
                    Color = Color.White,
                });
            mesh.Indices.AddRange([first, first + 1, first + 2, first + 2, first + 3, first]);
        }
        mesh.Apply();
        return mesh;
    }

    /// <summary>Creates a horizontal rectangle around the origin, divided into rows so that shaders can bend it smoothly.</summary>
    public static Mesh Strip(float width, float length, int rows, Color color)
    {
        var mesh = new Mesh();
        // There is one more line of vertices than there are rows. The count must be at least 1,
        // since 0 / 0 would make z NaN.
        for (var row = 0; row <= rows; row++)
        {
            var z = (float)row / rows;
            mesh.Vertices.Add(
                new() { Position = new(-width / 2, 0, (z - 0.5f) * length), Normal = Vector3.UnitY, UV0 = new(0, z), Color = color });
            mesh.Vertices.Add(
                new() { Position = new(width / 2, 0, (z - 0.5f) * length), Normal = Vector3.UnitY, UV0 = new(1, z), Color = color });
            // Row 1 joins vertices 2, 4, 5 and 5, 3, 2. Vertices 4 and 5 are only added in the
            // next pass, so the last line of vertices starts no triangles.
            if (row < rows) mesh.Indices.AddRange([row * 2, row * 2 + 2, row * 2 + 3, row * 2 + 3, row * 2 + 1, row * 2]);
        }
        mesh.Apply();
        return mesh;
    }

    /// <summary>Creates a square that reaches from 0 to 1 in x and y.</summary>
    public static Mesh Square()
    {
        var mesh = new Mesh();
        foreach (var corner in (ReadOnlySpan<Vector2>)[new(0, 0), new(0, 1), new(1, 1), new(1, 0)])
            mesh.Vertices.Add(new() { Position = new(corner, 0), UV0 = corner, Color = Color.White });
        mesh.Indices.AddRange([0, 1, 2, 2, 3, 0]);
        mesh.Apply();
        return mesh;
    }
}
