namespace Quillon.Framework.Events;

/// <summary>A service that handles one type of event until its context ends.</summary>
public abstract class EventBusCommand<T> : IDiDestroyedHandler
{
    [Inject] protected readonly EventBus eventBus = null!;

    [Inject]
    void PostInjectInitialise() => eventBus.AddListener<T>(Execute);

    public virtual void OnDiDestroyed() => eventBus.RemoveListener<T>(Execute);

    protected virtual void Execute(T evt) { }
}

/// <summary>A service that handles two types of events until its context ends.</summary>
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

/// <summary>A service that handles three types of events until its context ends.</summary>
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
