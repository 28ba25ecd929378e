namespace Quillon.Framework.Events;

interface ITypedDispatcher
{
    void AddListener(Delegate del);
    void RemoveListener(Delegate del);
    bool IsEmpty();
    void GetListeners(List<Delegate> results);
}

/// <summary>
/// The listeners to one event type, in the order in which they were added. This class doesn't depend on the event type, so that its code is
/// compiled only once, and not for each event type while the game starts.
/// </summary>
abstract class Listeners<TCallback> : ITypedDispatcher where TCallback : Delegate
{
    // Every change replaces the array, so that a running delivery continues with the listeners it began with, even if deliveries are
    // nested.
    protected TCallback[] actions = [];

    public void AddListener(Delegate del) => actions = [.. actions, (TCallback)del];

    public void RemoveListener(Delegate del) => actions = actions.Without((TCallback)del);

    public bool IsEmpty() => actions.Length == 0;

    public void GetListeners(List<Delegate> results) => results.AddRange(actions);
}

sealed class TypedDispatcher<T> : Listeners<Action<T>>
{
    public void Fire(T event_)
    {
        foreach (var action in actions)
            action(event_);
    }
}
