namespace Vantor;

/// <summary>
/// Listeners that templates can wire up as well as code. <see cref="Clear"/> drops those that code added; authored ones stay.
/// It needs no mark to be wired; copies start with a list of their own.
/// </summary>
public sealed class EventList
{
    Action? authored, added;

    public void Add(Action listener) => added += listener;
    public void Remove(Action listener) => added -= listener;
    public void Clear() => added = null;
    public void Invoke()
    {
        authored?.Invoke();
        added?.Invoke();
    }

    internal void AddAuthored(Action listener) => authored += listener;
}

/// <summary>The same, with something to tell.</summary>
public sealed class EventList<T>
{
    Action<T>? authored, added;

    public void Add(Action<T> listener) => added += listener;
    public void Remove(Action<T> listener) => added -= listener;
    public void Clear() => added = null;
    public void Invoke(T value)
    {
        authored?.Invoke(value);
        added?.Invoke(value);
    }

    internal void AddAuthored(Action<T> listener) => authored += listener;
}
