using System.Collections;

namespace Kestrine.Workshop.Bots;

/// <summary>
/// One routine made of all that a routine yields, so that whoever drives it can pause it, whatever it waits for, and end all of it at once.
/// </summary>
/// <param name="isOver">Ends it early.</param>
/// <param name="failed">Hears what it throws, which then ends it.</param>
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
