namespace Kestrine.Play.Stage;

/// <summary>Lamps in a line that throw beams into the sky. One mesh; its shader swings them.</summary>
public sealed class LightBeams : Component
{
    [Authored] MeshRenderer meshRenderer = null!;
    [Authored] int count = 6;
    /// <summary>From the first lamp to the last.</summary>
    [Authored] float span = 900;
    /// <summary>The outermost lean this far out, in degrees.</summary>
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
        // The shader draws the beams elsewhere than at their vertices.
        mesh.Bounds = new(default, new(span + size.Y * 2, size.Y * 2, 1));
    }
}
