namespace Kestrine.Game.UI.Images;

/// <summary>Sparks that fly out of this element whenever it is shown, and then fall. Each burst looks different.</summary>
public sealed class SparkBurst : Image
{
    [Authored] public int Count = 40;
    [Authored] public float Lifetime = 1.1f;
    [Authored] public float Speed = 1100;
    [Authored] public float Gravity = 1500;
    [Authored] public float Size = 34;
    /// <summary>The largest angle between a spark's direction and straight up, in degrees.</summary>
    [Authored] public float Spread = 110;
    /// <summary>The sparks' colours, which are used in turn.</summary>
    [Authored] public Color[] Colours = [Color.White];

    float age = float.PositiveInfinity;
    int burst;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        age = 0;
        burst++;
    }

    protected override void OnUpdate()
    {
        if (age > Lifetime) return;
        age += Time.Delta;
        MarkMesh();
    }

    protected override void Populate(MeshBuilder mesh)
    {
        if (age > Lifetime) return;

        var uv = Sprite ? Sprite.OuterUV : new(0, 0, 1, 1);
        // Seeded with the burst's number, so that each frame of a burst gets the same random values.
        Random random = new(burst);
        for (var i = 0; i < Count; i++)
        {
            var (sin, cos) = MathF.SinCos((random.NextSingle() * 2 - 1) * Spread * MathF.PI / 180);
            var speed = Speed * (0.3f + 0.7f * random.NextSingle());
            var life = Lifetime * (0.5f + 0.5f * random.NextSingle());
            var size = Size * (0.5f + random.NextSingle());
            var left = 1 - age / life;
            if (left <= 0) continue;

            // The sparks are slowed down, as if by air.
            var way = speed * (1 - MathF.Exp(-2.2f * age)) / 2.2f;
            Vector2 at = new(sin * way, cos * way - Gravity * age * age / 2), half = new(size * MathF.Sqrt(left) / 2);
            mesh.AddQuad(at - half, at + half, Colours[i % Colours.Length] * Color with { A = Color.A * MathF.Min(1, left * 2) }, uv);
        }
    }
}
