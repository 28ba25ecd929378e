namespace Quillon.Framework.Events;

/// <summary>A service that answers one kind of event for as long as its context lives.</summary>
public abstract class EventBusCommand<T> : IDiDestroyedHandler
{
    [Inject] protected readonly EventBus eventBus = null!;

    [Inject]
    void PostInjectInitialise() => eventBus.AddListener<T>(Execute);

    public virtual void OnDiDestroyed() => eventBus.RemoveListener<T>(Execute);

    protected virtual void Execute(T evt) { }
}

/// <summary>A service that answers two kinds of events for as long as its context lives.</summary>
public abstract class EventBusCommand<T, U> : EventBusCommand<T>
{
    [Inject]
    void PostInjectInitialise() => eventBus.AddListener<U>(Execute);

    public override void OnDiDestroyed()
    {
        base.OnDiDestroyed();
        eventBus.RemoveListener<U>(Execute);
    }

    protected virtual void Execute(U evt) { }
}

/// <summary>A service that answers three kinds of events for as long as its context lives.</summary>
public abstract class EventBusCommand<T, U, V> : EventBusCommand<T, U>
{
    [Inject]
    void PostInjectInitialise() => eventBus.AddListener<V>(Execute);

    public override void OnDiDestroyed()
    {
        base.OnDiDestroyed();
        eventBus.RemoveListener<V>(Execute);
    }

    protected virtual void Execute(V evt) { }
}
