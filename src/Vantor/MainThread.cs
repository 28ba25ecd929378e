namespace Vantor;

/// <summary>The game's thread. Continuations of tasks awaited on it come back to it, once a frame.</summary>
public static class MainThread
{
    static readonly Context Shared = new();
    static readonly Lock Gate = new();
    static List<(SendOrPostCallback, object?)> queue = [], spare = [];
    static int id;

    public static bool IsCurrent => Environment.CurrentManagedThreadId == id;
    public static void Post(Action action) => Shared.Post(static a => ((Action)a!)(), action);

    internal static void Adopt()
    {
        id = Environment.CurrentManagedThreadId;
        SynchronizationContext.SetSynchronizationContext(Shared);
    }

    internal static void Release()
    {
        lock (Gate) queue.Clear();
        if (SynchronizationContext.Current is Context) SynchronizationContext.SetSynchronizationContext(null);
    }

    /// <summary>Runs the posted callbacks. Those that are posted meanwhile run in the next frame.</summary>
    internal static void Pump()
    {
        lock (Gate) (queue, spare) = (spare, queue);
        foreach (var (callback, state) in spare)
        {
            try { callback(state); }
            catch (Exception e) { EngineLog.Exception(e); }
        }
        spare.Clear();
    }

    sealed class Context : SynchronizationContext
    {
        public override SynchronizationContext CreateCopy() => this;

        public override void Post(SendOrPostCallback d, object? state)
        {
            lock (Gate) queue.Add((d, state));
        }

        public override void Send(SendOrPostCallback d, object? state)
        {
            // Waiting for the next frame could take for ever: there may be none.
            if (!IsCurrent) throw new NotSupportedException("Post it to the main thread; nothing can wait for that.");
            d(state);
        }
    }
}
