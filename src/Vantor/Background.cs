namespace Vantor;

/// <summary>Work on other threads that the game waits for. Stepped time stands still while any runs.</summary>
public static class Background
{
    static int _running;

    public static bool IsBusy => Volatile.Read(ref _running) > 0;

    public static Task<T> Run<T>(Func<T> work) => Track(Task.Run(work));
    public static Task Run(Action work) => Run(() => { work(); return true; });

    /// <summary>Counts a task that was started elsewhere, a request for example.</summary>
    public static async Task<T> Track<T>(Task<T> task)
    {
        Interlocked.Increment(ref _running);
        try { return await task.ConfigureAwait(false); }
        finally { Interlocked.Decrement(ref _running); }
    }
}
