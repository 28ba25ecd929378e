using System.Collections;
using System.Collections.Concurrent;

namespace Quillon.Hosting.Routines;

public interface IMainThreadDispatcher
{
    /// <summary>Runs the action on the main thread, in the next frame at the latest. Any thread may call it.</summary>
    void Invoke(Action action);
}

/// <summary>Runs what other threads post, in the order of posting, for as long as its runner lives.</summary>
public sealed class MainThreadDispatcher : IMainThreadDispatcher
{
    readonly ConcurrentQueue<Action> executionQueue = new();

    public MainThreadDispatcher(ICoroutineRunner runner) => runner.StartCoroutine(Update());

    public void Invoke(Action action) => executionQueue.Enqueue(action);

    public IEnumerator Update()
    {
        while (true)
        {
            while (executionQueue.TryDequeue(out var action))
                Run(action);
            yield return null;
        }
    }

    // One that fails must not take those behind it along.
    static void Run(Action action)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            Logger.Warn("An action for the main thread failed:", e);
        }
    }
}
