namespace Kestrine.Game;

/// <summary>
/// Listeners in the order in which they came; one that was added twice is called twice. They may come and go while they are called:
/// who left isn't called any more, who came is called next time. A call allocates nothing.
/// </summary>
public sealed class ListenerList<T>(int capacity = 5) where T : class
{
    readonly List<T?> listeners = new(capacity);
    int calls;
    bool hasGaps;

    /// <summary>Null is ignored.</summary>
    public void Add(T? listener)
    {
        if (listener != null) listeners.Add(listener);
    }

    /// <summary>Takes away the first of equal listeners. False when there was none.</summary>
    public bool Remove(T? listener)
    {
        int index = listener == null ? -1 : listeners.IndexOf(listener);
        if (index < 0) return false;
        if (calls == 0) listeners.RemoveAt(index);
        else (listeners[index], hasGaps) = (null, true);
        return true;
    }

    public void Clear()
    {
        if (calls == 0) listeners.Clear();
        else
        {
            for (int i = 0; i < listeners.Count; i++) listeners[i] = null;
            hasGaps = true;
        }
    }

    /// <summary>Give it a static callback; what that needs goes through the argument.</summary>
    public void Fire<TArgument>(TArgument argument, Action<T, TArgument> callback)
    {
        calls++;
        try
        {
            for (int i = 0, count = listeners.Count; i < count; i++)
                if (listeners[i] is { } listener) callback(listener, argument);
        }
        finally
        {
            if (--calls == 0 && hasGaps)
            {
                listeners.RemoveAll(static listener => listener == null);
                hasGaps = false;
            }
        }
    }
}
