using System.Collections;
using System.Runtime.ExceptionServices;

namespace Quillon.Hosting.Routines;

/// <summary>The outcome of a task for which a routine has waited. A cancelled task has no exception.</summary>
public class CoroutineResult
{
    public Exception? Exception;
}

public sealed class CoroutineResult<T> : CoroutineResult
{
    public T? Result;
}

public static class TaskExtensions
{
    /// <summary>Returns a routine that waits for the task and stores its outcome.</summary>
    public static IEnumerator ToEnumerator(this Task task, CoroutineResult taskResult)
    {
        while (!task.IsCompleted)
            yield return null;
        if (task.IsFaulted)
            taskResult.Exception = task.Exception?.InnerException;
    }

    public static IEnumerator ToEnumerator<T>(this Task<T> task, CoroutineResult<T> taskResult)
    {
        while (!task.IsCompleted)
            yield return null;
        if (task.IsCompletedSuccessfully)
            taskResult.Result = task.Result;
        else
            taskResult.Exception = task.Exception?.InnerException;
    }
}

public static class TaskUtils
{
    /// <summary>Returns a routine that waits for a task and throws what the task threw.</summary>
    public static IEnumerator Run(Func<Task> asyncFunc)
    {
        CoroutineResult result = new();
        yield return asyncFunc().ToEnumerator(result);
        if (result.Exception != null)
            ExceptionDispatchInfo.Throw(result.Exception);
    }
}

public static class IEnumeratorExtensions
{
    /// <summary>
    /// Runs the routine, and returns a task that ends with it. The task fails at the routine's first error, or if the runner no longer
    /// exists. It is cancelled if the routine is stopped.
    /// </summary>
    public static Task ToTask(this IEnumerator enumerator, ICoroutineRunner runner)
    {
        TaskCompletionSource<bool> source = new();
        if (runner.StartCoroutine(new TaskEnumerator(enumerator, source)) == null)
            source.TrySetException(new InvalidOperationException("The runner is gone or inactive"));
        return source.Task;
    }
}

/// <summary>Runs a routine, and completes the task of <paramref name="source"/> when it ends, fails or is stopped.</summary>
public sealed class TaskEnumerator(IEnumerator delegateEnumerator, TaskCompletionSource<bool> source) : IEnumerator, IDisposable
{
    readonly CheckedEnumerator routine = new(delegateEnumerator, e => source.TrySetException(e));

    public object? Current => routine.Current;

    public bool MoveNext()
    {
        var goesOn = routine.MoveNext();
        if (!goesOn)
            source.TrySetResult(true);
        return goesOn;
    }

    public void Reset() => routine.Reset();

    public void Dispose()
    {
        routine.Dispose();
        source.TrySetCanceled();
    }
}
