using System.Collections;

namespace Quillon.Hosting.Routines;

/// <summary>Ends a routine at its first error, and passes the error to a callback. This includes errors in nested routines.</summary>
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
