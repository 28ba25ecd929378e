namespace Kestrine.Play.Stage;

/// <summary>
/// Lamps in a row, with light beams that point into the sky. All of them are a single mesh, and its shader swings the beams.
/// </summary>
public sealed class LightBeams : Component
{
    [Authored] MeshRenderer meshRenderer = null!;
    [Authored] int count = 6;
    /// <summary>The distance between the first and the last lamp.</summary>
    [Authored] float span = 900;
    /// <summary>The angle by which the outermost beams lean outwards, in degrees.</summary>
    [Authored] float spread = 32;
    [Authored] Vector2 size = new(260, 1100);

    protected override void OnCreated()
    {
        var mesh = meshRenderer.Mesh;
        mesh.Clear();
        for (var i = 0; i < count; i++)
        {
            var side = count > 1 ? i / (count - 1f) * 2 - 1 : 0;
            Vector4 lamp = new(side * span / 2, 0, side * spread * MathF.PI / 180, i * 2.4f);
            var first = mesh.Vertices.Count;
            foreach (var corner in (ReadOnlySpan<Vector2>)[new(0, 0), new(0, 1), new(1, 1), new(1, 0)])
                mesh.Vertices.Add(new()
                {
                    Position = new((corner.X - 0.5f) * size.X, corner.Y * size.Y, 0), Color = new(i % 2, 0, 0), UV0 = corner, UV1 = lamp,
                });
            mesh.Indices.AddRange([first, first + 1, first + 2, first + 2, first + 3, first]);
        }

        mesh.Apply();
        // The bounds are set here, since the shader moves the beams away from their original vertices.
        mesh.Bounds = new(default, new(span + size.Y * 2, size.Y * 2, 1));
    }
}
