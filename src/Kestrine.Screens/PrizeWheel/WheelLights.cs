namespace Kestrine.Screens.PrizeWheel;

/// <summary>Bulbs on the rim of a wheel, with two lights that run around it. The faster the wheel turns, the faster they run.</summary>
public sealed class WheelLights : Component
{
    /// <summary>Length of the tail behind each light, as a share of the distance between the two lights.</summary>
    const float Afterglow = 0.3f;

    [Authored] MeshRenderer meshRenderer = null!;
    [Authored] SceneObject wheel = null!;
    [Authored] int count = 16;
    [Authored] float radius = 1, size = 1;
    [Authored] Color dim = Color.White, bright = Color.White;
    /// <summary>How many times per second a light runs around a wheel that isn't turning.</summary>
    [Authored] float speed = 0.2f;

    float place, previous;

    protected override void OnCreated()
    {
        var mesh = meshRenderer.Mesh;
        mesh.Clear();
        for (var i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / count);
            foreach (var corner in (ReadOnlySpan<Vector2>)[new(0, 0), new(0, 1), new(1, 1), new(1, 0)])
                mesh.Vertices.Add(
                    new()
                    {
                        Position = new(sin * radius + (corner.X - 0.5f) * size, 0, cos * radius + (corner.Y - 0.5f) * size),
                        Normal = Vector3.UnitY, UV0 = corner,
                    });
            mesh.Indices.AddRange([i * 4, i * 4 + 1, i * 4 + 2, i * 4 + 2, i * 4 + 3, i * 4]);
        }

        Shine();
        previous = Angles.FromRotation(wheel.Rotation).Y;
    }

    protected override void OnUpdate()
    {
        var yaw = Angles.FromRotation(wheel.Rotation).Y;
        place += speed * Time.Delta + MathF.Abs(MathF.IEEERemainder(yaw - previous, 360)) / 360;
        place -= MathF.Floor(place);
        previous = yaw;
        Shine();
    }

    /// <summary>Updates the colours of the bulbs. The two lights are opposite each other.</summary>
    void Shine()
    {
        var vertices = meshRenderer.Mesh.Vertices.Span;
        for (var i = 0; i < vertices.Length; i++)
        {
            var behind = (place + 1 - (float)(i / 4) / count) * 2 % 1;
            vertices[i].Color = Color.Lerp(dim, bright, Math.Max(0, 1 - behind / Afterglow));
        }
        meshRenderer.Mesh.Apply();
    }
}
