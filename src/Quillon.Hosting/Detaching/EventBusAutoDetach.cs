namespace Quillon.Hosting.Detaching;

/// <summary>Ends the event-bus subscriptions of a scene object's components when the object is destroyed, and not before.</summary>
public sealed class EventBusAutoDetach : Component
{
    readonly List<EventBusSubscriptionToken> subscribers = [];

    /// <summary>Removes a listener from the bus when the object is destroyed. The listener must already have been added.</summary>
    public static void Setup<T>(SceneObject sceneObject, IEventBus eventBus, Action<T> eventListener)
    {
        if (!sceneObject.TryGet(out EventBusAutoDetach? detach))
        {
            detach = sceneObject.Add<EventBusAutoDetach>();
            // Uses the object's own event, since a component that was never active isn't notified when it is destroyed.
            sceneObject.Destroyed += _ => detach.RemoveAll();
        }
        detach.subscribers.Add(new EventBusSubscriptionToken(eventBus, eventListener, typeof(T)));
    }

    void RemoveAll()
    {
        foreach (var subscriber in subscribers)
            subscriber.Unsubscribe();
        subscribers.Clear();
    }
}

public static class EventBusExtensions
{
    /// <summary>Adds a listener, which is removed when the object is destroyed. If no object is given, the caller must remove it.</summary>
    public static void AddListener<T>(this IEventBus eventBus, Action<T> listener, SceneObject? sceneObject)
    {
        eventBus.AddListener(listener);
        if (sceneObject)
            EventBusAutoDetach.Setup(sceneObject, eventBus, listener);
    }
}
