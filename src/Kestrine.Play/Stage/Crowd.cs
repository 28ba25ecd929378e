namespace Kestrine.Play.Stage;

/// <summary>
/// Rows of people on both sides of the track. Distant rows are small and hazy, and near ones large and dark. All of them are a single mesh,
/// and its shader makes them jump.
/// </summary>
public sealed class Crowd : Component
{
    /// <summary>On each side of the track, a row of people consists of this many groups, which jump one after another.</summary>
    const int PartsOfRow = 4;
    /// <summary>Each row is larger than the row behind it by this factor.</summary>
    const float Nearer = 1.36f;
    /// <summary>The width of the crowd's picture, divided by its height.</summary>
    const float PictureAspect = 4;

    [Authored] MeshRenderer meshRenderer = null!;
    [Authored] int rows = 11;
    /// <summary>
    /// The distance from the track's centre at which the rows of people begin on each side. The space in between is hidden behind the
    /// track.
    /// </summary>
    [Authored] float innerEdge = 330;
    [Authored] float outerEdge = 620;
    /// <summary>The distance between the horizon and the heads of the farthest row.</summary>
    [Authored] float farthest = 34;
    [Authored] float jump = 0.05f;

    protected override void OnCreated()
    {
        meshRenderer.SharedMaterial!.MainTexture!.Wrap = WrapMode.Repeat;
        var mesh = meshRenderer.Mesh;
        mesh.Clear();
        for (var row = 0; row < rows; row++)
        {
            var below = farthest * MathF.Pow(Nearer, row);
            AddRow(mesh, row, -below, below, -outerEdge, -innerEdge);
            AddRow(mesh, row, -below, below, innerEdge, outerEdge);
        }
        mesh.Apply();
    }

    void AddRow(Mesh mesh, int row, float top, float height, float left, float right)
    {
        for (var part = 0; part <= PartsOfRow; part++)
        {
            float x = float.Lerp(left, right, part / (float)PartsOfRow), u = (x + row * 397) / (height * PictureAspect);
            Vector4 motion = new(row / (rows - 1f), row * 0.5f + 0.13f * (part % 3), height * jump, 0);
            mesh.Vertices.Add(new() { Position = new(x, top - height, 0), Color = Color.White, UV0 = new(u, 0), UV1 = motion });
            mesh.Vertices.Add(new() { Position = new(x, top, 0), Color = Color.White, UV0 = new(u, 1), UV1 = motion });
            var a = mesh.Vertices.Count - 4;
            if (part > 0) mesh.Indices.AddRange([a, a + 1, a + 3, a + 3, a + 2, a]);
        }
    }
}
