namespace Quillon.Base.Signals;

/// <summary>The base of all signals, with callbacks for debugging.</summary>
public abstract class BaseSignal
{
    public static Action<BaseSignal>? DebugInstanceCreated;
    public static Action<BaseSignal, Delegate>? DebugPreAdd;
    public static Action<BaseSignal>? DebugPreDispatch;

    protected BaseSignal() => DebugInstanceCreated?.Invoke(this);

    /// <summary>Returns the callbacks in call order. The first is always a callback that does nothing.</summary>
    public abstract Delegate[] GetInvocationList();

    /// <summary>Callbacks are equal when they call the same method of the same object.</summary>
    public virtual bool Contains(Delegate? callback) => callback != null && Array.IndexOf(GetInvocationList(), callback) >= 0;

    /// <summary>Calls <paramref name="failedDelegate"/> with each callback whose object was destroyed.</summary>
    public void Validate(Action<Delegate> failedDelegate)
    {
        foreach (var callback in GetInvocationList())
            if (callback.Target is { } target && target.Equals(null))
                failedDelegate(callback);
    }

    protected virtual void OnPreAdd(Delegate callback) => DebugPreAdd?.Invoke(this, callback);

    protected virtual void OnPreDispatched() => DebugPreDispatch?.Invoke(this);
}

/// <summary>The parts of a signal that don't depend on the number of values: everything except the dispatch.</summary>
public abstract class BaseSignal<TCallback> : BaseSignal, IBaseSignalConsumer<TCallback> where TCallback : Delegate
{
    protected TCallback? callbacks;

    /// <summary>
    /// The callback that does nothing, for <see cref="GetInvocationList"/>. Created on demand, since compiling it for hundreds of signals
    /// would delay the game's start.
    /// </summary>
    protected abstract TCallback Nothing { get; }

    public void Add(TCallback callback)
    {
        OnPreAdd(callback);
        Change(callback, add: true);
    }

    public void AddUnique(TCallback callback)
    {
        if (!Contains(callback))
            Add(callback);
    }

    public SignalSubscriptionToken<TCallback> AddWithToken(TCallback callback)
    {
        Add(callback);
        return new(this, callback);
    }

    public SignalSubscriptionToken<TCallback> AddUniqueWithToken(TCallback callback) =>
        Contains(callback) ? default : AddWithToken(callback);

    /// <summary>Removes a callback. If it was added several times, the latest one is removed.</summary>
    public void Remove(TCallback callback) => Change(callback, add: false);

    public void RemoveDelegate(Delegate? callback) => Change((TCallback?)callback, add: false);

    public void RemoveAll() => callbacks = null;

    public override Delegate[] GetInvocationList() => [Nothing, .. callbacks?.GetInvocationList() ?? []];

    public override bool Contains(Delegate? callback) =>
        callback != null && callbacks is { } known && Array.IndexOf(known.GetInvocationList(), callback) >= 0;

    public void operator +=(TCallback callback) => Add(callback);

    public void operator -=(TCallback callback) => Remove(callback);

    // Delegates are immutable. If another thread has replaced the delegate meanwhile, the change is repeated with the new one.
    void Change(TCallback? callback, bool add)
    {
        TCallback? known, changed;
        do
        {
            known = callbacks;
            changed = (TCallback?)(add ? Delegate.Combine(known, callback) : Delegate.Remove(known, callback));
        }
        while (!ReferenceEquals(Interlocked.CompareExchange(ref callbacks, changed, known), known));
    }
}

/// <summary>A callback and its signal, so that the callback can be removed later.</summary>
public readonly record struct SignalSubscriptionToken<TCallback>(BaseSignal<TCallback>? signal, TCallback? callback) : ISubscriptionToken
    where TCallback : Delegate
{
    public void Unsubscribe()
    {
        if (callback != null)
            signal?.Remove(callback);
    }
}
