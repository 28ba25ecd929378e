namespace Kestrine.Workshop.Console;

/// <summary>Marks in the world, seen while <see cref="DebugLines"/> are.</summary>
public static class DebugUtils
{
    /// <summary>Upright, and along the track.</summary>
    public static void DrawCross(Vector3 position, Color colour, float size, float duration)
    {
        foreach (var arm in (ReadOnlySpan<Vector3>)[Vector3.UnitY * size, Vector3.UnitZ * size])
            DebugLines.Add(position - arm, position + arm, colour, duration);
    }
}
