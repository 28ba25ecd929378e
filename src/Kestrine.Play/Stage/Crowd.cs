namespace Kestrine.Play.Stage;

/// <summary>
/// Rows of people on both sides of the track, small and hazy at the back, large and dark in front. One mesh; its shader lets them jump.
/// </summary>
public sealed class Crowd : Component
{
    /// <summary>How many parts a row has on each side of the track. They jump one by one.</summary>
    const int PartsOfRow = 4;
    /// <summary>Each row is this much nearer than the one behind it.</summary>
    const float Nearer = 1.36f;
    /// <summary>The picture's width divided by its height.</summary>
    const float PictureAspect = 4;

    [Authored] MeshRenderer meshRenderer = null!;
    [Authored] int rows = 11;
    /// <summary>Where the rows begin on both sides. The space between them is hidden behind the track.</summary>
    [Authored] float innerEdge = 330;
    [Authored] float outerEdge = 620;
    /// <summary>How far below the horizon the last heads are.</summary>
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
