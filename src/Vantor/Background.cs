using System.Runtime.CompilerServices;

namespace Vantor;

/// <summary>Work on other threads that the game waits for. Stepped time stands still while any runs.</summary>
public static class Background
{
    /// <summary>One counter for each run of the engine: what an earlier one left behind holds up nobody.</summary>
    static StrongBox<int> running = new();

    internal static void Reset() => running = new();

    public static bool IsBusy => Volatile.Read(ref running.Value) > 0;

    public static Task<T> Run<T>(Func<T> work) => Track(Task.Run(work));
    public static Task Run(Action work) => Run(() => { work(); return true; });

    /// <summary>Counts a task that was started elsewhere, a request for example.</summary>
    public static async Task<T> Track<T>(Task<T> task)
    {
        var job = Begin();
        try { return await task.ConfigureAwait(false); }
        finally { job.End(); }
    }

    /// <summary>Counts work that says itself when it has ended.</summary>
    internal static Job Begin()
    {
        var running = Background.running;
        Interlocked.Increment(ref running.Value);
        return new(running);
    }

    internal readonly struct Job(StrongBox<int> running)
    {
        public void End() => Interlocked.Decrement(ref running.Value);
    }
}
