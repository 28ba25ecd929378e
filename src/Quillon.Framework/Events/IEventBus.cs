namespace Quillon.Framework.Events;

/// <summary>Carries small events from whoever raises them to whoever listens, by the event's type alone.</summary>
public interface IEventBus
{
    string DebugName { get; set; }
    void Fire<T>(T event_);
    void AddListener<T>(Action<T> listener);
    EventBusSubscriptionToken AddListenerWithToken<T>(Action<T> listener);
    /// <summary>Listens to the next event only. It can't be cancelled.</summary>
    void AddOneShotListener<T>(Action<T> listener);
    void RemoveListener<T>(Action<T> listener);
    void RemoveListener(Delegate listener, Type eventType);
    /// <summary>The child gets every event after this bus's own listeners. There must be no circle.</summary>
    void AddChildBusListener(IEventBus child);
    void RemoveChildBusListener(IEventBus child);
    void GetListeners(Type eventType, List<Delegate> results, bool includeChildBuses);
    void GetTypesListenedTo(List<Type> result);
}

public readonly record struct EventBusSubscriptionToken(IEventBus eventBus, Delegate eventListener, Type eventType) : ISubscriptionToken
{
    public void Unsubscribe() => eventBus.RemoveListener(eventListener, eventType);
}
