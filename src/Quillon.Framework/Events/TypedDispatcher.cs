namespace Quillon.Framework.Events;

interface ITypedDispatcher
{
    void AddListener(Delegate del);
    void RemoveListener(Delegate del);
    bool IsEmpty();
    void GetListeners(List<Delegate> results);
}

/// <summary>The listeners of one event type, in the order in which they came.</summary>
sealed class TypedDispatcher<T> : ITypedDispatcher
{
    // Replaced by every change, so that a delivery goes on with the listeners that it began with, however deep they nest.
    Action<T>[] actions = [];

    public void Fire(T event_)
    {
        foreach (var action in actions)
            action(event_);
    }

    public void AddListener(Delegate del) => actions = [.. actions, (Action<T>)del];

    public void RemoveListener(Delegate del) => actions = actions.Without((Action<T>)del);

    public bool IsEmpty() => actions.Length == 0;

    public void GetListeners(List<Delegate> results) => results.AddRange(actions);
}
