namespace Vantor;

/// <summary>
/// An event to which both code and templates can add listeners. Only listeners from templates are copied with the object, and
/// <see cref="Clear"/> keeps them. Templates can use every field or property of this type, even without an <see cref="AuthoredAttribute"/>.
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

/// <summary>An <see cref="EventList"/> that passes a value to its listeners.</summary>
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
