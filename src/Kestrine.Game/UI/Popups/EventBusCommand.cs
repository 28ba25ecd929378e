namespace Kestrine.Game.UI.Popups;

/// <summary>A service that answers one kind of event for as long as its context lives.</summary>
public abstract class EventBusCommand<T> : IDiDestroyedHandler
{
    [Inject] protected readonly EventBus eventBus = null!;

    [Inject]
    void PostInjectInitialise() => eventBus.AddListener<T>(Execute);

    public virtual void OnDiDestroyed() => eventBus.RemoveListener<T>(Execute);

    protected abstract void Execute(T evt);
}
