namespace Vantor;

/// <summary>The game's thread. Continuations of tasks awaited on it come back to it, once a frame.</summary>
public static class MainThread
{
    public static bool IsCurrent => throw null!;
    public static void Post(Action action) => throw null!;
}
