namespace Vantor;

/// <summary>The game's thread. If a task is awaited on this thread, the code after it also runs here, in one of the next frames.</summary>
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

    /// <summary>Runs the posted callbacks. Callbacks that are posted meanwhile run in the next frame.</summary>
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
            // Waiting for the next frame isn't supported, since there may never be one.
            if (!IsCurrent) throw new NotSupportedException("Post it to the main thread; nothing can wait for that.");
            d(state);
        }
    }
}
