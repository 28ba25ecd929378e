/*
 * Simulates particles in OnUpdate and turns them into camera-facing quads in Draw. Emission, from
 * bursts or from the rate, goes through Emit, which appends what Born returns to an array whose
 * first AliveCount entries are the living particles. Move then ages and shifts them, removes the
 * dead and measures the bounds. Positions are in world space or in the object's space, depending
 * on WorldSpace, and Born, Move, WorldBounds and Draw must agree on which. Draw rebuilds the mesh
 * for each camera, since the quads depend on its axes.
 */
using Vantor.Animation;

namespace Vantor.Graphics;

/// <summary>
/// Emits small sprites, which move along their object's y axis and fade. They are simulated on the CPU, and drawn as one mesh.
/// </summary>
public sealed class ParticleSystem : Renderer
{
    struct Particle
    {
        public Vector3 Position, Velocity;
        public float Age, Lifetime, Size, Angle;
    }

    static Texture? dot;

    // Settings in templates
    [Authored] public float Rate, Lifetime = 1, Speed = 1, Size = 0.1f, Gravity, Spread = 25, Duration = 5;
    [Authored] public int Burst, MaxCount = 200;
    [Authored] public bool Loop = true, PlayOnStart = true, WorldSpace = true;
    [Authored] public Vector3 ShapeSize;
    /// <summary>The particles' sprite. Null for a soft dot.</summary>
    [Authored] public Sprite? Sprite = null;
    /// <summary>The particles' colours over their lifetime. If this is null, they fade in quickly and out slowly.</summary>
    [Authored] public Gradient? ColorOverLife = null;
    [Authored] public Curve? SizeOverLife = null;

    readonly Mesh mesh = new();
    /// <summary>
    /// The fixed seed gives each system the same sequence of random numbers.
    /// </summary>
    readonly Random random = new(12345);
    Particle[] particles = [];
    /// <summary>
    /// The seconds since the current cycle began, and the fraction of a particle that the rate
    /// still owes.
    /// </summary>
    float time, due;
    /// <summary>
    /// Only OnStarted reads this, to tell an early Stop from a system that has not played yet.
    /// </summary>
    bool isStopped;
    Bounds bounds;

    [Authored] public Color StartColor { get; set; } = Color.White;
    [Authored] public float StartSizeMultiplier { get; set; } = 1;
    [Authored] public Vector3 ShapeScale { get; set; } = Vector3.One;
    public int AliveCount { get; private set; }
    public bool IsPlaying { get; private set; }
    internal override Texture OwnTexture => Sprite ? Sprite.Texture : Dot;
    public override Bounds WorldBounds => WorldSpace ? bounds : Place(bounds, Object.LocalToWorld);

    public void Play(bool withChildren = true)
    {
        if (withChildren)
        {
            // FindAll already returns the systems at all depths, so the others are called without
            // their children.
            using var all = FindAll();
            foreach (var other in all.Items) if (other != this) other.Play(false);
        }
        // A playing system isn't restarted, but its children have been started by now.
        if (IsPlaying) return;
        IsPlaying = true;
        time = 0;
        due = 0;
        Emit(Burst);
    }

    /// <summary>Stops emitting. Existing particles continue to fly unless they are cleared.</summary>
    public void Stop(bool withChildren = true, bool clear = false)
    {
        if (withChildren)
        {
            using var all = FindAll();
            foreach (var other in all.Items) if (other != this) other.Stop(false, clear);
        }
        IsPlaying = false;
        isStopped = true;
        if (clear) AliveCount = 0;
    }

    /// <summary>
    /// The list is borrowed, so callers must dispose of it.
    /// </summary>
    Scratch<ParticleSystem> FindAll()
    {
        var found = Scratch<ParticleSystem>.Take();
        Object.GetAllInChildren(found.Items);
        return found;
    }

    public void Emit(int count)
    {
        // Drops what doesn't fit: with 195 of 200 particles alive, a burst of 20 adds 5.
        count = Math.Min(count, MaxCount - AliveCount);
        if (count <= 0) return;
        // MaxCount may have been raised since the array was allocated.
        if (particles.Length < MaxCount) Array.Resize(ref particles, MaxCount);
        for (; count > 0; count--) particles[AliveCount++] = Born();
    }

    Particle Born()
    {
        var shape = ShapeSize * ShapeScale;
        var position = new Vector3(Between(-0.5f, 0.5f) * shape.X, Between(-0.5f, 0.5f) * shape.Y, Between(-0.5f, 0.5f) * shape.Z);

        // Particles start in directions that are spread evenly over the cone.
        var cos = Between(MathF.Cos(Spread * MathF.PI / 180), 1);
        // With a Spread of 25 degrees, cos lies between 0.906 and 1. Choosing the cosine evenly,
        // and not the angle, keeps directions from crowding around the axis.
        var around = Between(0, MathF.Tau);
        // Rounding could make the difference slightly negative, and its root NaN.
        var sin = MathF.Sqrt(Math.Max(0, 1 - cos * cos));
        var velocity = new Vector3(sin * MathF.Cos(around), cos, sin * MathF.Sin(around)) * (Speed * Between(0.7f, 1.3f));

        if (WorldSpace)
        {
            // From here on the particle no longer follows the object. The velocity is only
            // rotated, so the object's scale doesn't change the speed.
            position = Object.ToWorld(position);
            velocity = Vector3.Transform(velocity, Object.Rotation);
        }

        return new()
        {
            Position = position, Velocity = velocity, Lifetime = Lifetime * Between(0.75f, 1.25f),
            Size = Size * Between(0.6f, 1.4f), Angle = Sprite ? Between(0, MathF.Tau) : 0,
        };
    }

    float Between(float low, float high) => low + (high - low) * random.NextSingle();

    /// <summary>Allocates the memory for all particles now, and not when the first ones are emitted.</summary>
    protected override void OnCreated()
    {
        isStopped = false;
        particles = new Particle[MaxCount];
        // Each particle needs four corners and two triangles, thus 4 vertices and 6 indices.
        mesh.Vertices.Grow(MaxCount * 4);
        mesh.Indices.Grow(MaxCount * 6);
        mesh.Clear();
    }

    protected override void OnStarted()
    {
        // The effect doesn't play by itself if it was stopped before its first frame.
        if (PlayOnStart && !isStopped) Play(withChildren: false);
    }

    protected override void OnUpdate()
    {
        var step = Time.Delta;
        if (IsPlaying)
        {
            time += step;
            if (time >= Duration)
            {
                if (Loop)
                {
                    // Subtracting, instead of setting 0, keeps the cycle's length exact: 5.02 s of
                    // 5 become 0.02 s of the next.
                    time -= Duration;
                    Emit(Burst);
                }
                else IsPlaying = false;
            }

            // Whole particles are emitted and the rest is carried over. At a Rate of 50 and 60
            // frames per second, 0.83 is due in the first frame, which emits none; 1.67 in the
            // second emits one and leaves 0.67.
            due += Rate * step;
            Emit((int)due);
            due -= (int)due;
        }

        // Also runs when nothing is emitted, so that the remaining particles fly on and die.
        Move(step);
    }

    void Move(float step)
    {
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        var largest = 0f;
        for (var i = 0; i < AliveCount;)
        {
            ref var p = ref particles[i];
            p.Age += step;
            if (p.Age >= p.Lifetime)
            {
                // The last living particle fills the gap. It hasn't been moved in this step yet,
                // so i stays where it is and the loop handles it next.
                p = particles[--AliveCount];
                continue;
            }

            p.Velocity.Y -= Gravity * step;
            p.Position += p.Velocity * step;
            min = Vector3.Min(min, p.Position);
            max = Vector3.Max(max, p.Position);
            largest = Math.Max(largest, p.Size);
            i++;
        }

        // Without particles, min and max still have their extreme starting values, so the bounds
        // shrink to a point. Otherwise they grow by the largest size on each side, because a
        // rotated quad's corners reach 0.71 of its size from the centre, before SizeOverLife.
        if (AliveCount == 0) bounds = new(WorldSpace ? Object.Position : default, default);
        else bounds = new((min + max) / 2, max - min + new Vector3(largest * StartSizeMultiplier * 2));
    }

    protected internal override void Draw(Camera camera, List<DrawItem> into)
    {
        if (AliveCount == 0) return;

        mesh.Clear();
        var world = WorldSpace ? Matrix4x4.Identity : Object.LocalToWorld;
        Vector3 right = camera.Object.Right, up = camera.Object.Up;
        // Quads are built from the camera's axes, which lack the object's scale, so its x scale is
        // applied by hand.
        var scale = WorldSpace ? 1 : Object.WorldScale.X;
        var uv = Sprite ? Sprite.OuterUV : new Vector4(0, 0, 1, 1);
        var vertices = mesh.Vertices.Grow(AliveCount * 4);
        var indices = mesh.Indices.Grow(AliveCount * 6);

        for (var i = 0; i < AliveCount; i++)
        {
            ref var p = ref particles[i];
            // Runs from 0 at birth towards 1; Move removes particles that reach their lifetime.
            var life = p.Age / p.Lifetime;
            // Without a gradient, the opacity is 0.475 at a life of 0.05, peaks at 0.9 at 0.1 and
            // falls to 0 at the end.
            var color = StartColor * (ColorOverLife != null ? ColorOverLife.Evaluate(life)
                : new(1, 1, 1, Math.Min(life * 10, 1) * (1 - life)));
            var size = p.Size * StartSizeMultiplier * scale * 0.5f * (SizeOverLife?.Evaluate(life) ?? 1);
            var (sin, cos) = MathF.SinCos(p.Angle);
            // The camera's axes, turned by the particle's angle and scaled to half the quad's
            // width.
            var x = (right * cos + up * sin) * size;
            var y = (up * cos - right * sin) * size;
            var center = WorldSpace ? p.Position : Vector3.Transform(p.Position, world);

            var v = vertices.Slice(i * 4, 4);
            Set(out v[0], center - x - y, color, new(uv.X, uv.Y));
            Set(out v[1], center - x + y, color, new(uv.X, uv.W));
            Set(out v[2], center + x + y, color, new(uv.Z, uv.W));
            Set(out v[3], center + x - y, color, new(uv.Z, uv.Y));

            var t = indices.Slice(i * 6, 6);
            var first = i * 4;
            // Two triangles share the diagonal between corners 0 and 2. The second particle gets
            // 4, 5, 6 and 6, 7, 4.
            t[0] = first;
            t[1] = first + 1;
            t[2] = first + 2;
            t[3] = first + 2;
            t[4] = first + 3;
            t[5] = first;
        }

        mesh.Apply();
        var item = ItemOf(mesh);
        // The vertices are in world space already; the object's matrix from ItemOf would transform
        // them twice.
        item.World = Matrix4x4.Identity;
        into.Add(item);
    }

    static void Set(out Vertex vertex, Vector3 position, Color color, Vector2 uv) =>
        vertex = new() { Position = position, Normal = new(0, 0, -1), Color = color, UV0 = uv };

    static Texture Dot => dot ? dot : dot = MakeDot();
    /// <summary>
    /// The next use of Dot then makes a new texture.
    /// </summary>
    internal static void Forget() => dot = null;

    static Texture MakeDot()
    {
        const int Size = 64;
        var rgba = new byte[Size * Size * 4];
        for (var i = 0; i < Size * Size; i++)
        {
            // The added half measures from pixel centres, so columns 31 and 32 lie evenly at -0.5
            // and 0.5. The distance is 1 at the edge and more in the corners, where light is
            // clamped to 0.
            var distance = new Vector2(i % Size - Size / 2 + 0.5f, i / Size - Size / 2 + 0.5f).Length() / (Size / 2);
            var light = Math.Max(0, 1 - distance);
            // A smooth step without visible edges at centre and rim, the same in all four
            // channels: a light of 0.5 gives 127.
            rgba.AsSpan(i * 4, 4).Fill((byte)(255 * light * light * (3 - 2 * light)));
        }
        return new(Size, Size, rgba, mipmaps: true);
    }
}
