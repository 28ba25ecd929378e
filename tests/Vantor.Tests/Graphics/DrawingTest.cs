using System.Numerics;
using Vantor.Desktop;
using Vantor.Graphics;
using Vantor.Tests.Desktop;

namespace Vantor.Tests.Graphics;

/// <summary>Runs each test with real OpenGL and no window, on a picture of 64 x 64 pixels.</summary>
public abstract class DrawingTest : IDisposable
{
    readonly DesktopPlatform platform;
    readonly Action<EngineLogEntry> listener;
    protected readonly List<EngineLogEntry> Logged = [];

    protected DrawingTest()
    {
        FirstThread.SkipWhereNeeded();
        platform = new(
            new()
            {
                Offscreen = true, Width = 64, Height = 64, Widest = 1, DataFolder = Directory.CreateTempSubdirectory("kestrine-").FullName,
            });
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        EngineLog.Written += listener = Logged.Add;
        new SceneObject("Camera") { LocalPosition = new(0, 0, -10) }.Add<Camera>(
            c => (c.Orthographic, c.OrthographicSize, c.ClearColor) = (true, 32, Color.Black));
    }

    public void Dispose()
    {
        EngineLog.Written -= listener;
        Engine.Shutdown();
        platform.Dispose();
        Directory.Delete(platform.DataFolder, recursive: true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Adds a square around a position. One unit is one pixel, and the middle of the picture is at 0, 0.</summary>
    protected static MeshRenderer AddSquare(Vector3 at, float size, Color color, Material? material = null)
    {
        var mesh = new Mesh();
        foreach (var corner in (ReadOnlySpan<Vector2>)[new(0, 0), new(0, 1), new(1, 1), new(1, 0)])
            mesh.Vertices.Add(new() { Position = new((corner - new Vector2(0.5f)) * size, 0), UV0 = corner, Color = color });
        mesh.Indices.AddRange([0, 1, 2, 2, 3, 0]);
        mesh.Apply();
        return new SceneObject { LocalPosition = at }.Add<MeshRenderer>(r => (r.SharedMesh, r.SharedMaterial) = (mesh, material));
    }

    /// <summary>Draws a frame and returns the colours at these places, as RRGGBB.</summary>
    protected static string[] Colors(params Vector2[] places)
    {
        Engine.Frame();
        var shot = Drawing.CaptureScreen();
        var pixels = shot.ReadPixels();
        return [.. places.Select(
            p => Convert.ToHexString(pixels, (((int)p.Y + shot.Height / 2) * shot.Width + (int)p.X + shot.Width / 2) * 4, 3))];
    }

    protected static string ColorAt(float x, float y) => Colors(new Vector2(x, y))[0];
}
