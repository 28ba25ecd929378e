namespace Quillon.Framework.Events;

interface ITypedDispatcher
{
    void AddListener(Delegate del);
    void RemoveListener(Delegate del);
    bool IsEmpty();
    void GetListeners(List<Delegate> results);
}

/// <summary>
/// The listeners to one event type, in the order in which they were added. Nothing here depends on that type, so the code is compiled only
/// once: code that depends on it may have to be compiled for each event type while the game starts.
/// </summary>
abstract class Listeners<TCallback> : ITypedDispatcher where TCallback : Delegate
{
    // Replaced by every change, so that a delivery goes on with the listeners that it began with, however deep they nest.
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
