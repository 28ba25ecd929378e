namespace Quillon.Base.Signals;

public interface ISignalProducer<in T1, in T2>
{
    void Dispatch(T1 a, T2 b);
}

public interface ISignalConsumer<T1, T2> : IBaseSignalConsumer
{
    void Add(Action<T1, T2> callback);
    void AddUnique(Action<T1, T2> callback);
    SignalSubscriptionToken<T1, T2> AddWithToken(Action<T1, T2> callback);
    /// <summary>The token is empty when the callback was there already.</summary>
    SignalSubscriptionToken<T1, T2> AddUniqueWithToken(Action<T1, T2> callback);
    void Remove(Action<T1, T2> callback);
}

/// <summary>A <see cref="Signal"/> whose listeners get two values.</summary>
public class Signal<T1, T2> : BaseSignal, ISignalProducer<T1, T2>, ISignalConsumer<T1, T2>
{
    // Always first in the list, so that a dispatch needs no test for an empty one.
    static readonly Action<T1, T2> nothing = static (_, _) => { };

    // The compiler's add and remove exchange immutable lists without a lock.
    event Action<T1, T2> callbacks = nothing;

    public void Dispatch(T1 a, T2 b)
    {
        OnPreDispatched();
        callbacks(a, b);
    }

    public void Add(Action<T1, T2> callback)
    {
        OnPreAdd(callback);
        callbacks += callback;
    }

    public void AddUnique(Action<T1, T2> callback)
    {
        if (!Contains(callback))
            Add(callback);
    }

    public SignalSubscriptionToken<T1, T2> AddWithToken(Action<T1, T2> callback)
    {
        Add(callback);
        return new SignalSubscriptionToken<T1, T2>(this, callback);
    }

    public SignalSubscriptionToken<T1, T2> AddUniqueWithToken(Action<T1, T2> callback) => Contains(callback) ? default : AddWithToken(callback);

    /// <summary>Takes away the latest of equal callbacks.</summary>
    public void Remove(Action<T1, T2> callback) => callbacks -= callback;

    public void RemoveDelegate(Delegate? callback) => callbacks -= (Action<T1, T2>?)callback;

    public void RemoveAll() => callbacks = nothing;

    public override Delegate[] GetInvocationList() => callbacks.GetInvocationList();

    public static Signal<T1, T2> operator +(Signal<T1, T2> signal, Action<T1, T2> callback)
    {
        signal.Add(callback);
        return signal;
    }

    public static Signal<T1, T2> operator -(Signal<T1, T2> signal, Action<T1, T2> callback)
    {
        signal.Remove(callback);
        return signal;
    }
}

/// <summary>Remembers a callback and its signal, to part them later.</summary>
public readonly record struct SignalSubscriptionToken<T1, T2>(Signal<T1, T2>? signal, Action<T1, T2>? callback) : ISubscriptionToken
{
    public void Unsubscribe()
    {
        if (callback != null)
            signal?.Remove(callback);
    }
}
