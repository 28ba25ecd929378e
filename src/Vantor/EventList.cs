namespace Vantor;

/// <summary>
/// Listeners that templates can wire up as well as code. <see cref="Clear"/> drops those that code added; authored ones stay.
/// It needs no mark to be wired; copies start with a list of their own.
/// </summary>
public sealed class EventList
{
    Action? _authored, _added;

    public void Add(Action listener) => _added += listener;
    public void Remove(Action listener) => _added -= listener;
    public void Clear() => _added = null;
    public void Invoke()
    {
        _authored?.Invoke();
        _added?.Invoke();
    }

    internal void AddAuthored(Action listener) => _authored += listener;
}

/// <summary>The same, with something to tell.</summary>
public sealed class EventList<T>
{
    Action<T>? _authored, _added;

    public void Add(Action<T> listener) => _added += listener;
    public void Remove(Action<T> listener) => _added -= listener;
    public void Clear() => _added = null;
    public void Invoke(T value)
    {
        _authored?.Invoke(value);
        _added?.Invoke(value);
    }

    internal void AddAuthored(Action<T> listener) => _authored += listener;
}
