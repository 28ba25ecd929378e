namespace Quillon.Base.Signals;

public interface ISignalProducer<in T1>
{
    void Dispatch(T1 a);
}

public interface ISignalConsumer<T1> : IBaseSignalConsumer
{
    void Add(Action<T1> callback);
    void AddUnique(Action<T1> callback);
    SignalSubscriptionToken<T1> AddWithToken(Action<T1> callback);
    /// <summary>The token is empty when the callback was there already.</summary>
    SignalSubscriptionToken<T1> AddUniqueWithToken(Action<T1> callback);
    void Remove(Action<T1> callback);
}

/// <summary>A <see cref="Signal"/> whose listeners get one value, usually an event record.</summary>
public class Signal<T1> : BaseSignal, ISignalProducer<T1>, ISignalConsumer<T1>
{
    // Always first in the list, so that a dispatch needs no test for an empty one.
    static readonly Action<T1> nothing = static (_) => { };

    // The compiler's add and remove exchange immutable lists without a lock.
    event Action<T1> callbacks = nothing;

    public void Dispatch(T1 a)
    {
        OnPreDispatched();
        callbacks(a);
    }

    public void Add(Action<T1> callback)
    {
        OnPreAdd(callback);
        callbacks += callback;
    }

    public void AddUnique(Action<T1> callback)
    {
        if (!Contains(callback))
            Add(callback);
    }

    public SignalSubscriptionToken<T1> AddWithToken(Action<T1> callback)
    {
        Add(callback);
        return new SignalSubscriptionToken<T1>(this, callback);
    }

    public SignalSubscriptionToken<T1> AddUniqueWithToken(Action<T1> callback) => Contains(callback) ? default : AddWithToken(callback);

    /// <summary>Takes away the latest of equal callbacks.</summary>
    public void Remove(Action<T1> callback) => callbacks -= callback;

    public void RemoveDelegate(Delegate? callback) => callbacks -= (Action<T1>?)callback;

    public void RemoveAll() => callbacks = nothing;

    public override Delegate[] GetInvocationList() => callbacks.GetInvocationList();

    public static Signal<T1> operator +(Signal<T1> signal, Action<T1> callback)
    {
        signal.Add(callback);
        return signal;
    }

    public static Signal<T1> operator -(Signal<T1> signal, Action<T1> callback)
    {
        signal.Remove(callback);
        return signal;
    }
}

/// <summary>Remembers a callback and its signal, to part them later.</summary>
public readonly record struct SignalSubscriptionToken<T1>(Signal<T1>? signal, Action<T1>? callback) : ISubscriptionToken
{
    public void Unsubscribe()
    {
        if (callback != null)
            signal?.Remove(callback);
    }
}
