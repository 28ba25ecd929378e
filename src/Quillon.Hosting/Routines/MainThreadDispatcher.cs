using System.Collections;
using System.Collections.Concurrent;

namespace Quillon.Hosting.Routines;

public interface IMainThreadDispatcher
{
    /// <summary>Runs the action on the main thread, in the next frame at the latest. Any thread may call it.</summary>
    void Invoke(Action action);
}

/// <summary>Runs actions that other threads post, in the order in which they were posted, until its runner is destroyed.</summary>
public sealed class MainThreadDispatcher : IMainThreadDispatcher
{
    readonly ConcurrentQueue<Action> executionQueue = new();
    readonly Queue<Action> postedWhileRunning = [];
    volatile int runningThread;

    public MainThreadDispatcher(ICoroutineRunner runner) => runner.StartCoroutine(Update());

    public void Invoke(Action action)
    {
        if (runningThread == Environment.CurrentManagedThreadId) postedWhileRunning.Enqueue(action);
        else executionQueue.Enqueue(action);
    }

    public IEnumerator Update()
    {
        while (true)
        {
            RunPosted();
            yield return null;
        }
    }

    /// <summary>
    /// Runs the actions that were posted before this frame, and those that they post themselves. If other threads post
    /// actions meanwhile, these wait for the next frame: otherwise, a busy thread could block this one forever.
    /// </summary>
    void RunPosted()
    {
        if (executionQueue.IsEmpty) return;
        runningThread = Environment.CurrentManagedThreadId;
        for (var due = executionQueue.Count; due > 0 && executionQueue.TryDequeue(out var action); due--) Run(action);
        while (postedWhileRunning.TryDequeue(out var action)) Run(action);
        runningThread = 0;
    }

    // If an action fails, the following ones must still run.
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
