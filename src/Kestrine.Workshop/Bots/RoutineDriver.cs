using System.Collections;

namespace Kestrine.Workshop.Bots;

/// <summary>
/// Combines a routine and all routines that it yields into a single one. So the caller can pause or end all of them at once.
/// </summary>
/// <param name="isOver">Ends the routine as soon as this returns true.</param>
/// <param name="failed">Called with an exception from the routine, which then ends. If null, the exception reaches the caller.</param>
public sealed class RoutineDriver(IEnumerator routine, Func<bool>? isOver = null, Action<Exception>? failed = null)
    : IEnumerator, IDisposable
{
    readonly Stack<IEnumerator> inner = new([routine]);
    public object? Current { get; private set; }

    public bool MoveNext()
    {
        while (inner.TryPeek(out var next) && isOver?.Invoke() != true)
        {
            try
            {
                if (!next.MoveNext())
                {
                    (inner.Pop() as IDisposable)?.Dispose();
                    continue;
                }
                Current = next.Current;
            }
            catch (Exception e) when (failed != null)
            {
                failed(e);
                break;
            }

            if (Current is not IEnumerator deeper) return true;
            inner.Push(deeper);
        }

        Dispose();
        return false;
    }

    public void Dispose()
    {
        while (inner.TryPop(out var left)) (left as IDisposable)?.Dispose();
    }

    public void Reset() => throw new NotSupportedException();
}
