/*
 * Builds a scene of note meshes, particles and canvas images once, then changes parts of it before
 * every frame and measures change and frame together. The frames numbered below zero are a warm-up
 * that does the same work but is not recorded. Besides the time, it reports the bytes this thread
 * allocated per recorded frame.
 */
using System.Diagnostics;
using System.Numerics;
using Vantor;
using Vantor.Desktop;
using Vantor.Graphics;
using Vantor.UI;

namespace Bench;

/// <summary>
/// Measures the processor time of a frame of a busy play: 300 rebuilt note meshes, 1,500 images in a canvas, of which 100 change, and 600
/// particles. Run it with GALLIUM_NOOP=1, otherwise software rendering is measured, too.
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
        // The notes lie in three lanes, one behind the other: note 4 is at x = 0 and z = 0.2. They
        // share one material, and each has its own overrides for the tint.
        for (var i = 0; i < Notes; i++)
        {
            notes[i] = new SceneObject("Note") { LocalPosition = new(i % 3 - 1, 0, i * 0.05f) }.Add<MeshRenderer>();
            notes[i].SharedMaterial = material;
            notes[i].Mesh = new();
            notes[i].Overrides = new();
        }
        // One burst fills the system to its maximum, and the lifetime is far longer than the run,
        // so the number of particles stays the same in all frames.
        new SceneObject("Particles").Add<ParticleSystem>(
            p => (p.MaxCount, p.Burst, p.Lifetime, p.Loop, p.Spread) = (Particles, Particles, 1e6f, false, 180));
        var images = MakeImages();

        var tint = Shader.Property("_Color");
        var times = new double[Frames];
        long allocated = 0;
        // A thousand frames of warm-up come first, so that compiling and first-time allocations
        // are over when frame 0 begins.
        for (var frame = -1000; frame < Frames; frame++)
        {
            if (frame == 0) allocated = GC.GetAllocatedBytesForCurrentThread();
            var start = Stopwatch.GetTimestamp();
            for (var i = 0; i < Notes; i++)
            {
                Rebuild(notes[i].Mesh, frame * 0.01f);
                notes[i].Overrides!.Set(tint, new Vector4(1, i / 300f, frame % 2, 1));
            }
            // Picks one block of 100 neighbouring images. Adding 1000 keeps the remainder from
            // being negative during the warm-up. For frame 0, 7000 % 1500 is 1000, so images 1000
            // to 1099 change; the block moves on about every 14 frames. The highest index is 1400
            // + 99, the last image.
            for (var i = 0; i < 100; i++) images[(frame + 1000) * 7 % Quads / 100 * 100 + i].Color = new(1, frame % 3, 1);
            Engine.Frame();
            if (frame >= 0) times[frame] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        // Taken before the sorting and printing, so that their allocations don't count. The
        // division by the number of frames below drops the fraction, so fewer than 3000 bytes in
        // all show as 0.
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        Array.Sort(times);
        Console.WriteLine(
            $"{platform.Graphics.Name}: {times[Frames / 2]:F2} ms a frame (99 %: {times[Frames * 99 / 100]:F2}), {Drawing.CallCount} draw calls, {allocated / Frames} bytes allocated");
        Engine.Shutdown();
    }

    /// <summary>Fills the mesh with a note's tile of nine quads.</summary>
    static void Rebuild(Mesh mesh, float phase)
    {
        // The 16 vertices form a grid of four by four: the low two bits of the index are the
        // column and the rest is the row. Vertex 6 is in column 2 and row 1, so at x = 0.6 and z =
        // 0.3.
        mesh.Clear();
        var vertices = mesh.Vertices.Grow(16);
        for (var i = 0; i < 16; i++)
            vertices[i] = new()
            {
                Position = new((i & 3) * 0.3f, phase % 1, (i >> 2) * 0.3f), Normal = Vector3.UnitY, Color = Color.White,
                UV0 = new((i & 3) / 3f, (i >> 2) / 3f),
            };
        // Each vertex with a neighbour to the right and one in the next row starts a quad of two
        // triangles. The last column is skipped, since i + 1 would be in the next row. That leaves
        // nine quads with 54 indices.
        for (var i = 0; i < 12; i++)
            if (i % 4 != 3) mesh.Indices.AddRange([i, i + 4, i + 5, i + 5, i + 1, i]);
        mesh.Apply();
    }

    static Image[] MakeImages()
    {
        var canvas = new SceneObject("Canvas");
        canvas.Add<Canvas>();
        var images = new Image[Quads];
        // Lays the images out in 50 rows of 30, 24 units apart and 20 wide, so they don't overlap.
        // Image 31 is in column 1 of row 1, at (-336, -576).
        for (var i = 0; i < Quads; i++)
        {
            var o = new SceneObject("Image", canvas);
            images[i] = o.Add<Image>();
            (images[i].Rect.AnchoredPosition, images[i].Rect.SizeDelta) = (new(i % 30 * 24 - 360, i / 30 * 24 - 600), new(20, 20));
        }
        return images;
    }
}
