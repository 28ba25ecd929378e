using System.Collections;
using System.Runtime.ExceptionServices;

namespace Quillon.Hosting.Routines;

/// <summary>How a task ended that a routine waited for. A cancelled task leaves no exception.</summary>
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
    /// <summary>A routine that waits for the task and notes how it ended.</summary>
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
    /// <summary>A routine that waits for a task and throws what the task threw.</summary>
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
    /// Runs the routine and gives a task that ends with it: faulted by its first error, or when the runner is gone; cancelled when
    /// somebody stops the routine.
    /// </summary>
    public static Task ToTask(this IEnumerator enumerator, ICoroutineRunner runner)
    {
        TaskCompletionSource<bool> source = new();
        if (runner.StartCoroutine(new TaskEnumerator(enumerator, source)) == null)
            source.TrySetException(new InvalidOperationException("The runner is gone or inactive"));
        return source.Task;
    }
}

/// <summary>Tells a completion source how a routine ended. The first outcome counts.</summary>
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
