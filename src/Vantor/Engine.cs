using Vantor.Platforms;

namespace Vantor;

/// <summary>Starts the engine on a platform and runs its frames.</summary>
public static class Engine
{
    public static IPlatform Platform => throw null!;
    public static bool IsRunning => throw null!;

    public static event Action<bool>? Paused { add => throw null!; remove => throw null!; }
    public static event Action<bool>? FocusChanged { add => throw null!; remove => throw null!; }
    public static event Action? Quitting { add => throw null!; remove => throw null!; }
    public static event Action? LowMemory { add => throw null!; remove => throw null!; }

    public static void Start(IPlatform platform) => throw null!;
    /// <summary>Runs one frame: input, continuations, updates, routines, tweens, late updates, sound callbacks, destructions, layout, drawing.</summary>
    public static void Frame() => throw null!;
    /// <summary>Destroys every object and forgets all state, so that another start (in tests) begins clean.</summary>
    public static void Shutdown() => throw null!;
    public static void Quit() => throw null!;
}
