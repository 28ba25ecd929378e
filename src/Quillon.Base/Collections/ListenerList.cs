namespace Quillon.Base.Collections;

/// <summary>
/// Listeners in the order in which they were added; one that was added twice is called twice. They can be added and removed during a call:
/// removed ones are no longer called, new ones are called next time. A call allocates nothing.
/// </summary>
public class ListenerList<T>(int capacity = 5) where T : class
{
    readonly List<T?> listeners = new(capacity);
    int calls;
    bool hasGaps;

    /// <summary>Adds a listener. Returns false if it is null.</summary>
    public virtual bool Add(T? listener)
    {
        if (listener == null) return false;
        listeners.Add(listener);
        return true;
    }

    public bool Contains(T? listener) => listener != null && listeners.Contains(listener);

    /// <summary>Removes the first equal listener. False if there is none.</summary>
    public bool Remove(T? listener)
    {
        var index = 0;
        while (index < listeners.Count && !(listeners[index]?.Equals(listener) ?? false)) index++;
        if (index == listeners.Count) return false;
        if (calls == 0) listeners.RemoveAt(index);
        else
        {
            listeners[index] = null;
            hasGaps = true;
        }
        return true;
    }

    public void Clear()
    {
        if (calls == 0) listeners.Clear();
        else
        {
            for (var i = 0; i < listeners.Count; i++) listeners[i] = null;
            hasGaps = true;
        }
    }

    public Call GetEnumerator() => new(this);

    /// <summary>Enumerates the listeners in a <c>foreach</c> loop that calls each of them.</summary>
    public struct Call : IDisposable
    {
        readonly ListenerList<T> list;
        readonly int count;
        int next;

        internal Call(ListenerList<T> list)
        {
            this.list = list;
            count = list.listeners.Count;
            Current = null!;
            list.calls++;
        }

        public T Current { get; private set; }

        public bool MoveNext()
        {
            while (next < count)
            {
                var listener = list.listeners[next];
                next++;
                if (listener == null) continue;
                Current = listener;
                return true;
            }
            return false;
        }

        public readonly void Dispose()
        {
            list.calls--;
            if (list.calls > 0 || !list.hasGaps) return;
            for (var i = list.listeners.Count - 1; i >= 0; i--)
                if (list.listeners[i] == null) list.listeners.RemoveAt(i);
            list.hasGaps = false;
        }
    }
}
