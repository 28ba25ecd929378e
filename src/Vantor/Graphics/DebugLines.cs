namespace Vantor.Graphics;

/// <summary>
/// Draws thin lines in the world over everything else, so that developers can see paths and directions. While they are turned off, lines
/// are neither stored nor drawn.
/// </summary>
public static class DebugLines
{
    const float PixelsWide = 2;
    /// <summary>
    /// The maximum number of indices in one draw item. The queue copies such small items immediately, so that the mesh can be rewritten for
    /// the next camera.
    /// </summary>
    const int IndicesInRun = 600;

    readonly record struct Line(Vector3 From, Vector3 To, Color Color, double Until);

    static readonly List<Line> Lines = [];
    static readonly Mesh Mesh = new() { Name = "Debug lines" };
    static Material? material;

    public static bool Shown
    {
        get;
        set
        {
            field = value;
            if (!value) Lines.Clear();
        }
    }

    /// <param name="seconds">The time for which the line is shown, at least one frame.</param>
    public static void Add(Vector3 from, Vector3 to, Color color, float seconds = 0)
    {
        if (Shown) Lines.Add(new(from, to, color, Time.Unscaled + seconds));
    }

    internal static void Forget()
    {
        Shown = false;
        material = null;
    }

    internal static void EndFrame()
    {
        if (Lines.Count > 0) Lines.RemoveAll(static line => line.Until <= Time.Unscaled);
    }

    /// <summary>Draws the lines over the camera's picture.</summary>
    internal static void Draw(Camera camera, DrawQueue queue)
    {
        if (Lines.Count == 0) return;
        if (!material) material = new(Material.Plain) { TestsDepth = false };
        Mesh.Clear();
        var eye = camera.Object.Position;
        foreach (var line in Lines)
        {
            var first = Mesh.Vertices.Count;
            AddEnd(line.From, line);
            AddEnd(line.To, line);
            Mesh.Indices.AddRange([first, first + 1, first + 2, first + 1, first + 3, first + 2]);
        }
        Mesh.Apply();
        for (var i = 0; i < Mesh.Indices.Count; i += IndicesInRun)
            queue.Add(new()
            {
                Mesh = Mesh, FirstIndex = i, IndexCount = Math.Min(IndicesInRun, Mesh.Indices.Count - i), Material = material,
                World = Matrix4x4.Identity,
            });

        void AddEnd(Vector3 place, in Line line)
        {
            var screen = camera.WorldToScreen(place);
            var pixel = Vector3.Distance(camera.ScreenToWorld(screen), camera.ScreenToWorld(screen + Vector3.UnitX));
            var aside = Vector3.Cross(line.To - line.From, place - eye);
            if (aside != default) aside = Vector3.Normalize(aside) * (pixel * PixelsWide / 2);
            Mesh.Vertices.Add(new() { Position = place - aside, Color = line.Color });
            Mesh.Vertices.Add(new() { Position = place + aside, Color = line.Color });
        }
    }
}
