using Vantor.Graphics;

namespace Kestrine.Game.Play.Atmosphere;

/// <summary>Rows of people beside the track, small and hazy at the back, large and dark in front. One mesh; its shader lets them jump.</summary>
public sealed class Crowd : Component
{
    /// <summary>Parts of a row that jump by themselves.</summary>
    const int Parts = 12;

    [Authored] MeshRenderer meshRenderer = null!;
    [Authored] int rows = 6;
    [Authored] float width = 1500;
    /// <summary>Where the heads of the last and of the first row are, and how high these rows are.</summary>
    [Authored] float top = 480;
    [Authored] float bottom = -560;
    [Authored] float smallest = 70;
    [Authored] float largest = 460;
    [Authored] float jump = 0.07f;

    protected override void OnCreated()
    {
        Mesh mesh = meshRenderer.Mesh;
        mesh.Clear();
        for (int row = 0; row < rows; row++)
        {
            float depth = row / (rows - 1f), height = float.Lerp(smallest, largest, depth * depth), y = float.Lerp(top, bottom, MathF.Pow(depth, 1.25f));
            for (int part = 0; part <= Parts; part++)
            {
                float x = width * (part / (float)Parts - 0.5f), u = (x + row * 397) / (height * 4);
                Vector4 motion = new(depth, row * 0.5f + 0.13f * (part % 3), height * jump, 0);
                mesh.Vertices.Add(new() { Position = new(x, y - height, 0), Color = Color.White, UV0 = new(u, 0), UV1 = motion });
                mesh.Vertices.Add(new() { Position = new(x, y, 0), Color = Color.White, UV0 = new(u, 1), UV1 = motion });
                int a = mesh.Vertices.Count - 4;
                if (part > 0) mesh.Indices.AddRange([a, a + 1, a + 3, a + 3, a + 2, a]);
            }
        }
        mesh.Apply();
    }
}
