namespace Vantor;

/// <summary>The game's thread. Continuations of tasks awaited on it come back to it, once a frame.</summary>
public static class MainThread
{
    static readonly Context Shared = new();
    static readonly Lock Gate = new();
    static List<(SendOrPostCallback, object?)> _queue = [], _spare = [];
    static int _id;

    public static bool IsCurrent => Environment.CurrentManagedThreadId == _id;
    public static void Post(Action action) => Shared.Post(static a => ((Action)a!)(), action);

    internal static void Adopt()
    {
        _id = Environment.CurrentManagedThreadId;
        SynchronizationContext.SetSynchronizationContext(Shared);
    }

    internal static void Release()
    {
        lock (Gate) _queue.Clear();
        if (SynchronizationContext.Current is Context) SynchronizationContext.SetSynchronizationContext(null);
    }

    /// <summary>Runs what waits now; what that adds comes in the next frame.</summary>
    internal static void Pump()
    {
        lock (Gate) (_queue, _spare) = (_spare, _queue);
        foreach (var (callback, state) in _spare)
        {
            try { callback(state); }
            catch (Exception e) { Log.Exception(e); }
        }
        _spare.Clear();
    }

    sealed class Context : SynchronizationContext
    {
        public override SynchronizationContext CreateCopy() => this;

        public override void Post(SendOrPostCallback d, object? state)
        {
            lock (Gate) _queue.Add((d, state));
        }

        public override void Send(SendOrPostCallback d, object? state)
        {
            // Waiting for the next frame could take for ever: there may be none.
            if (!IsCurrent) throw new NotSupportedException("Post it to the main thread; nothing can wait for that.");
            d(state);
        }
    }
}
