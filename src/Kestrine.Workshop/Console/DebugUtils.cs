namespace Kestrine.Workshop.Console;

/// <summary>Draws marks in the world, which are visible while <see cref="DebugLines.Shown"/> is set.</summary>
public static class DebugUtils
{
    /// <summary>Draws a cross of two lines: one upright, one along the track.</summary>
    public static void DrawCross(Vector3 position, Color colour, float size, float duration)
    {
        foreach (var arm in (ReadOnlySpan<Vector3>)[Vector3.UnitY * size, Vector3.UnitZ * size])
            DebugLines.Add(position - arm, position + arm, colour, duration);
    }
}
