namespace Quillon.Framework.Events;

/// <summary>Delivers events to all listeners to the event's type. Sender and listeners needn't know each other.</summary>
public interface IEventBus
{
    string DebugName { get; set; }
    void Fire<T>(T event_);
    void AddListener<T>(Action<T> listener);
    EventBusSubscriptionToken AddListenerWithToken<T>(Action<T> listener);
    /// <summary>Adds a listener for the next event only. It can't be removed before that event.</summary>
    void AddOneShotListener<T>(Action<T> listener);
    void RemoveListener<T>(Action<T> listener);
    void RemoveListener(Delegate listener, Type eventType);
    /// <summary>Passes every event to another bus, after this bus's own listeners. Buses must not form a circle.</summary>
    void AddChildBusListener(IEventBus child);
    void RemoveChildBusListener(IEventBus child);
    void GetListeners(Type eventType, List<Delegate> results, bool includeChildBuses);
    void GetTypesListenedTo(List<Type> result);
}

public readonly record struct EventBusSubscriptionToken(IEventBus eventBus, Delegate eventListener, Type eventType) : ISubscriptionToken
{
    public void Unsubscribe() => eventBus.RemoveListener(eventListener, eventType);
}
