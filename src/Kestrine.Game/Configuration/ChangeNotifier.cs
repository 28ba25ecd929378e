namespace Kestrine.Game.Configuration;

/// <summary>Calls its listeners whenever a signal is dispatched. A new listener can be called at once with the latest state.</summary>
public abstract class ChangeNotifier<T, U> : IDiDestroyedHandler where T : class
{
    [Inject] readonly Signal<U> changedEvent = null!;
    /// <summary>The capacity suffices for all notes of a song, which become listeners while the song is played.</summary>
    readonly ListenerList<T> listeners = new(1024);

    [Inject]
    void Listen(IDiDestroyer destroyer)
    {
        destroyer.AddDestroyable(this);
        changedEvent.Add(OnChangedEvent);
    }

    public virtual void OnDiDestroyed()
    {
        changedEvent.Remove(OnChangedEvent);
        listeners.Clear();
    }

    public void AddChangeListener(T? listener, bool notifyImmediately)
    {
        listeners.Add(listener);
        if (notifyImmediately && listener != null) NotifyListener(listener, true);
    }

    public void RemoveChangeListener(T? listener) => listeners.Remove(listener);

    public void NotifyImmediately(T listener) => NotifyListener(listener, true);

    protected void NotifyAllListeners()
    {
        foreach (var listener in listeners) NotifyListener(listener, false);
    }

    protected abstract void OnChangedEvent(U evt);
    protected abstract void NotifyListener(T listener, bool immediateNotification);
}
