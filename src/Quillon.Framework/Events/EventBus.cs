/*
 * Delivers each event first to this bus's listeners and then to its child buses. Listeners are
 * kept in one dispatcher per event type, which is created with the first listener and dropped with
 * the last. Two flags, one for the bus and one shared by all buses, mark a running delivery, and
 * FailIfNested checks them against the policy before a new one starts.
 */
namespace Quillon.Framework.Events;

/// <summary>An event bus for the main thread. Firing an event allocates nothing.</summary>
public sealed class EventBus(string debugName) : IEventBus
{
    static bool isGlobalEventFiring;

    readonly Dictionary<Type, ITypedDispatcher> listenersByEventType = new(32);
    readonly List<IEventBus> childBuses = [];
    bool isLocalEventFiring;

    /// <summary>Called for every event on every bus, for debugging.</summary>
    public static Action<IEventBus, object?>? FireDebug;

    public EventBus() : this("") { }

    public static NestedEventsPolicy NestedEventPolicy { get; set; }

    public string DebugName { get; set; } = debugName;

    public void Fire<T>(T event_)
    {
        // Stays outside the try block: if it throws there, the finally block would clear the flags
        // of the delivery that is still running.
        FailIfNested();
        isLocalEventFiring = true;
        isGlobalEventFiring = true;
        try
        {
            // Inside the guarded part, so events fired by the hook count as nested. A struct event
            // is boxed only if a hook is set.
            FireDebug?.Invoke(this, event_);
            // The lookup uses the static type T, so an event fired as its base type reaches only
            // listeners to that base type.
            if (listenersByEventType.TryGetValue(typeof(T), out var dispatcher))
                ((TypedDispatcher<T>)dispatcher).Fire(event_);
        }
        finally
        {
            isLocalEventFiring = false;
            isGlobalEventFiring = false;
        }
        // The flags are already cleared here; otherwise DisallowFiringInAllEventBuses would reject
        // the delivery to the children. The index loop also lets a listener add a child bus
        // meanwhile, which then receives this event too.
        for (var i = 0; i < childBuses.Count; i++)
            childBuses[i].Fire(event_);
    }

    public void AddListener<T>(Action<T> listener)
    {
        if (!listenersByEventType.TryGetValue(typeof(T), out var dispatcher))
            listenersByEventType[typeof(T)] = dispatcher = new TypedDispatcher<T>();
        dispatcher.AddListener(listener);
    }

    public EventBusSubscriptionToken AddListenerWithToken<T>(Action<T> listener)
    {
        AddListener(listener);
        return new EventBusSubscriptionToken(this, listener, typeof(T));
    }

    public void AddOneShotListener<T>(Action<T> listener)
    {
        void Once(T event_)
        {
            listener(event_);
            // Removes the wrapper, since that is what was added. The caller's own delegate is not
            // in the list.
            RemoveListener<T>(Once);
        }
        AddListener<T>(Once);
    }

    public void RemoveListener<T>(Action<T> listener) => RemoveListener(listener, typeof(T));

    public void RemoveListener(Delegate listener, Type eventType)
    {
        if (!listenersByEventType.TryGetValue(eventType, out var dispatcher)) return;
        dispatcher.RemoveListener(listener);
        // Keeps GetTypesListenedTo to types that have listeners. A delivery under way still holds
        // its dispatcher and isn't disturbed.
        if (dispatcher.IsEmpty())
            listenersByEventType.Remove(eventType);
    }

    public void AddChildBusListener(IEventBus child) => childBuses.Add(child);

    public void RemoveChildBusListener(IEventBus child) => childBuses.Remove(child);

    public void GetListeners(Type eventType, List<Delegate> results, bool includeChildBuses)
    {
        if (listenersByEventType.TryGetValue(eventType, out var dispatcher))
            dispatcher.GetListeners(results);
        if (includeChildBuses)
            foreach (var child in childBuses)
                child.GetListeners(eventType, results, includeChildBuses: true);
    }

    public void GetTypesListenedTo(List<Type> result) => result.AddRange(listenersByEventType.Keys);

    void FailIfNested()
    {
        // Other buses stay open under this policy: a listener of bus A may fire on bus B, but if a
        // listener of B then fires on A, this throws.
        if (isLocalEventFiring && NestedEventPolicy == NestedEventsPolicy.DisallowFiringInSameEventBus)
            throw new NestedEventException(this,
                "Attempted to fired an event from inside the event handler of a previous event sent by this event bus.");
        if (isGlobalEventFiring && NestedEventPolicy == NestedEventsPolicy.DisallowFiringInAllEventBuses)
            throw new NestedEventException(this,
                "Attempted to fired an event from inside the event handler of a previous event sent by an event bus.");
    }
}
