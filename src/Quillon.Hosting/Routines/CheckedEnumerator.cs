using System.Collections;

namespace Quillon.Hosting.Routines;

/// <summary>Ends a routine at its first error and hands the error to a callback; the same for every routine nested in it.</summary>
public sealed class CheckedEnumerator(IEnumerator delegateEnumerator, Action<Exception> onException) : IEnumerator, IDisposable
{
    public object? Current =>
        delegateEnumerator.Current is IEnumerator nested ? new CheckedEnumerator(nested, onException) : delegateEnumerator.Current;

    public bool MoveNext()
    {
        try
        {
            return delegateEnumerator.MoveNext();
        }
        catch (Exception e)
        {
            onException(e);
            return false;
        }
    }

    public void Reset() => delegateEnumerator.Reset();

    public void Dispose() => (delegateEnumerator as IDisposable)?.Dispose();
}
