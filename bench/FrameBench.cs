using System.Diagnostics;
using Vantor;
using Vantor.Desktop;
using Vantor.Graphics;
using System.Numerics;

namespace Bench;

/// <summary>
/// What a frame of a busy play costs the processor: 300 note meshes rebuilt, 1,500 quads of UI rewritten, 600 particles.
/// Run it with GALLIUM_NOOP=1, or a processor that draws is measured too.
/// </summary>
static class FrameBench
{
    const int Notes = 300, Quads = 1500, Particles = 600, Frames = 3000;

    public static void Run(string[] options)
    {
        using var platform = new DesktopPlatform(new() { Offscreen = true, DataFolder = Path.GetTempPath() });
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        Drawing.Samples = 0;

        var camera = new SceneObject("Camera") { LocalPosition = new(0, 3, -8) };
        camera.Add<Camera>();
        var notes = new MeshRenderer[Notes];
        var material = new Material(Assets.Load<Shader>("bendy"));
        for (var i = 0; i < Notes; i++)
        {
            notes[i] = new SceneObject("Note") { LocalPosition = new(i % 3 - 1, 0, i * 0.05f) }.Add<MeshRenderer>();
            notes[i].SharedMaterial = material;
            notes[i].Mesh = new();
            notes[i].Overrides = new();
        }
        new SceneObject("Particles").Add<ParticleSystem>(p => (p.MaxCount, p.Burst, p.Lifetime, p.Loop, p.Spread) = (Particles, Particles, 1e6f, false, 180));
        Drawing.Add(new Hud());

        var tint = Shader.Property("_Color");
        var times = new double[Frames];
        long allocated = 0;
        for (var frame = -1000; frame < Frames; frame++)
        {
            if (frame == 0) allocated = GC.GetAllocatedBytesForCurrentThread();
            var start = Stopwatch.GetTimestamp();
            for (var i = 0; i < Notes; i++)
            {
                Rebuild(notes[i].Mesh, frame * 0.01f);
                notes[i].Overrides!.Set(tint, new Vector4(1, i / 300f, frame % 2, 1));
            }
            Engine.Frame();
            if (frame >= 0) times[frame] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        Array.Sort(times);
        Console.WriteLine($"{platform.Graphics.Name}: {times[Frames / 2]:F2} ms a frame (99 %: {times[Frames * 99 / 100]:F2}), {Drawing.CallCount} draw calls, {allocated / Frames} bytes allocated");
        Engine.Shutdown();
    }

    /// <summary>A tile of nine parts.</summary>
    static void Rebuild(Mesh mesh, float phase)
    {
        mesh.Clear();
        var vertices = mesh.Vertices.Grow(16);
        for (var i = 0; i < 16; i++)
            vertices[i] = new() { Position = new((i & 3) * 0.3f, phase % 1, (i >> 2) * 0.3f), Normal = Vector3.UnitY, Color = Color.White, UV0 = new((i & 3) / 3f, (i >> 2) / 3f) };
        for (var i = 0; i < 12; i++)
            if (i % 4 != 3) mesh.Indices.AddRange([i, i + 4, i + 5, i + 5, i + 1, i]);
        mesh.Apply();
    }

    sealed class Hud : IDrawSource
    {
        readonly Mesh _mesh = new();

        public Camera? Camera => null;
        public int Order => 0;
        public int Layer => 0;

        public void Draw(List<DrawItem> into)
        {
            _mesh.Clear();
            for (var i = 0; i < Quads; i++)
            {
                var first = _mesh.Vertices.Count;
                float x = i % 30 * 24, y = i / 30 * 24 + Time.FrameCount % 10;
                _mesh.Vertices.Add(new() { Position = new(x, y, 0), Color = Color.White });
                _mesh.Vertices.Add(new() { Position = new(x, y + 20, 0), Color = Color.White, UV0 = new(0, 1) });
                _mesh.Vertices.Add(new() { Position = new(x + 20, y + 20, 0), Color = Color.White, UV0 = new(1, 1) });
                _mesh.Vertices.Add(new() { Position = new(x + 20, y, 0), Color = Color.White, UV0 = new(1, 0) });
                _mesh.Indices.AddRange([first, first + 1, first + 2, first + 2, first + 3, first]);
            }
            _mesh.Apply();
            into.Add(new() { Mesh = _mesh, IndexCount = _mesh.Indices.Count, Material = Material.Plain, World = Matrix4x4.Identity });
        }
    }
}
