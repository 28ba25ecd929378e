using System.Runtime.CompilerServices;

namespace Vantor;

/// <summary>
/// Counts the jobs on other threads for which the game waits. If <see cref="Time.Step"/> is set, time stops while any job is running.
/// </summary>
public static class Background
{
    /// <summary>
    /// Number of running jobs. Each run of the engine has a counter of its own, so that it doesn't wait for jobs of an earlier run.
    /// </summary>
    static StrongBox<int> running = new();

    internal static void Reset() => running = new();

    public static bool IsBusy => Volatile.Read(ref running.Value) > 0;

    public static Task<T> Run<T>(Func<T> work) => Track(Task.Run(work));
    public static Task Run(Action work) => Run(() => { work(); return true; });

    /// <summary>Counts a task that other code has started, such as a request, as a running job.</summary>
    public static async Task<T> Track<T>(Task<T> task)
    {
        var job = Begin();
        try { return await task.ConfigureAwait(false); }
        finally { job.End(); }
    }

    /// <summary>Counts a job as running until its <see cref="Job.End"/> is called.</summary>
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
