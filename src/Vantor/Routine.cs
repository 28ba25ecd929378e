using System.Collections;

namespace Vantor;

/// <summary>
/// A sequence of steps that runs over several frames. If it yields null, it continues in the next frame. If it yields an enumerator,
/// routine, task or <see cref="IWait"/>, it continues in the frame in which that ends.
/// </summary>
public sealed class Routine : IWait
{
    static readonly List<Routine> Running = [];

    readonly Stack<IEnumerator> steps = new();
    object? waitingFor;
    List<Routine>? waiters;
    int notBefore;
    bool afterDrawing, inStep;

    internal Routine(IEnumerator steps) => this.steps.Push(steps);

    public bool IsDone { get; private set; }

    /// <summary>
    /// Ends the routine and disposes all iterators inside it, so that their <c>using</c> statements are completed. A routine that stops
    /// itself finishes its current step first.
    /// </summary>
    public void Stop()
    {
        if (IsDone) return;
        IsDone = true;
        if (!inStep) DisposeSteps();
    }

    /// <summary>Starts a routine that belongs to no object. It ends by itself, or when it is stopped through the returned handle.</summary>
    public static Routine Start(IEnumerator steps)
    {
        var routine = new Routine(steps);
        routine.Begin();
        return routine;
    }

    /// <summary>
    /// Waits until the condition is met, or the timeout has passed. The condition is checked at once, and then in every frame.
    /// </summary>
    /// <param name="timeout">The timeout in seconds of real time.</param>
    public static IEnumerator WaitUntil(Func<bool> condition, double timeout)
    {
        for (var end = Time.Unscaled + timeout; !condition() && Time.Unscaled < end;) yield return null;
    }

    internal void Begin()
    {
        Running.Add(this);
        Run();
    }

    internal static void RunAll(bool afterDrawing = false)
    {
        // Routines that start meanwhile have already run their first step, and continue in the next frame.
        for (int i = 0, count = Running.Count; i < count && i < Running.Count; i++)
        {
            var routine = Running[i];
            if (!routine.IsDone && routine.afterDrawing == afterDrawing && routine.notBefore <= Time.FrameCount) routine.Run();
        }
        if (!afterDrawing) Running.RemoveAll(static r => r.IsDone);
    }

    internal static void StopAll()
    {
        foreach (var routine in Running.ToArray()) routine.Stop();
        Running.Clear();
    }

    void Run()
    {
        afterDrawing = false;
        while (!IsDone)
        {
            if (!WaitIsOver()) return;
            object? yielded = null;
            if (MoveNext(ref yielded)) Accept(yielded);
            else if (!IsDone) EndInnermost();
            if (afterDrawing || notBefore > Time.FrameCount) return;
        }
    }

    /// <summary>
    /// Runs the innermost iterator's next step. Reads Current only once, since some iterators create a new object each time.
    /// </summary>
    bool MoveNext(ref object? yielded)
    {
        var innermost = steps.Peek();
        inStep = true;
        try
        {
            if (!innermost.MoveNext()) return false;
            yielded = innermost.Current;
            return true;
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, "In a routine");
            IsDone = true;
            return false;
        }
        finally
        {
            inStep = false;
            if (IsDone) DisposeSteps();
        }
    }

    void Accept(object? yielded)
    {
        if (IsDone) return;
        switch (yielded)
        {
            case WaitForDrawing: afterDrawing = true; break;
            case IWait or Task: waitingFor = yielded; break;
            case IEnumerator inner: steps.Push(inner); break;
            default: notBefore = Time.FrameCount + 1; break;
        }
        if (yielded is Routine { IsDone: false } other) (other.waiters ??= []).Add(this);
    }

    void EndInnermost()
    {
        Dispose(steps.Pop());
        if (steps.Count > 0) return;
        IsDone = true;
        if (waiters is null) return;
        foreach (var waiter in waiters)
        {
            if (!waiter.IsDone && ReferenceEquals(waiter.waitingFor, this)) waiter.Run();
        }
    }

    bool WaitIsOver()
    {
        try
        {
            if (waitingFor is IWait { IsDone: false } or Task { IsCompleted: false }) return false;
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, "In a routine's wait");
            Stop();
            return false;
        }
        waitingFor = null;
        return true;
    }

    void DisposeSteps()
    {
        while (steps.Count > 0) Dispose(steps.Pop());
    }

    static void Dispose(IEnumerator steps)
    {
        try { (steps as IDisposable)?.Dispose(); }
        catch (Exception e) { EngineLog.Exception(e, "At the end of a routine"); }
    }
}

/// <summary>Something that a routine can wait for. Checked once per frame.</summary>
public interface IWait
{
    bool IsDone { get; }
}

/// <summary>
/// Waits for a number of seconds in game time, which <see cref="Time.Scale"/> can slow down. Waits at least until the next frame.
/// </summary>
public sealed class WaitSeconds(double seconds) : IWait
{
    readonly double end = Time.Now + seconds;
    readonly int frame = Time.FrameCount;
    public bool IsDone => Time.Now >= end && Time.FrameCount > frame;
}

/// <summary>Resumes after this frame has been drawn.</summary>
public sealed class WaitForDrawing
{
    public static readonly WaitForDrawing Instance = new();
}

/// <summary>Waits until the condition is met, which is checked from the next frame on.</summary>
public sealed class WaitUntil(Func<bool> condition) : IWait
{
    readonly int frame = Time.FrameCount;
    public bool IsDone => Time.FrameCount > frame && condition();
}
