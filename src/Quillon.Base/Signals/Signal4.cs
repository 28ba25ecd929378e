namespace Quillon.Base.Signals;

public interface ISignalProducer<in T1, in T2, in T3, in T4>
{
    void Dispatch(T1 a, T2 b, T3 c, T4 d);
}

public interface ISignalConsumer<T1, T2, T3, T4> : IBaseSignalConsumer
{
    void Add(Action<T1, T2, T3, T4> callback);
    void AddUnique(Action<T1, T2, T3, T4> callback);
    SignalSubscriptionToken<T1, T2, T3, T4> AddWithToken(Action<T1, T2, T3, T4> callback);
    /// <summary>The token is empty when the callback was there already.</summary>
    SignalSubscriptionToken<T1, T2, T3, T4> AddUniqueWithToken(Action<T1, T2, T3, T4> callback);
    void Remove(Action<T1, T2, T3, T4> callback);
}

/// <summary>A <see cref="Signal"/> whose listeners get four values.</summary>
public class Signal<T1, T2, T3, T4> : BaseSignal, ISignalProducer<T1, T2, T3, T4>, ISignalConsumer<T1, T2, T3, T4>
{
    // Always first in the list, so that a dispatch needs no test for an empty one.
    static readonly Action<T1, T2, T3, T4> nothing = static (_, _, _, _) => { };

    // The compiler's add and remove exchange immutable lists without a lock.
    event Action<T1, T2, T3, T4> callbacks = nothing;

    public void Dispatch(T1 a, T2 b, T3 c, T4 d)
    {
        OnPreDispatched();
        callbacks(a, b, c, d);
    }

    public void Add(Action<T1, T2, T3, T4> callback)
    {
        OnPreAdd(callback);
        callbacks += callback;
    }

    public void AddUnique(Action<T1, T2, T3, T4> callback)
    {
        if (!Contains(callback))
            Add(callback);
    }

    public SignalSubscriptionToken<T1, T2, T3, T4> AddWithToken(Action<T1, T2, T3, T4> callback)
    {
        Add(callback);
        return new SignalSubscriptionToken<T1, T2, T3, T4>(this, callback);
    }

    public SignalSubscriptionToken<T1, T2, T3, T4> AddUniqueWithToken(Action<T1, T2, T3, T4> callback) => Contains(callback) ? default : AddWithToken(callback);

    /// <summary>Takes away the latest of equal callbacks.</summary>
    public void Remove(Action<T1, T2, T3, T4> callback) => callbacks -= callback;

    public void RemoveDelegate(Delegate? callback) => callbacks -= (Action<T1, T2, T3, T4>?)callback;

    public void RemoveAll() => callbacks = nothing;

    public override Delegate[] GetInvocationList() => callbacks.GetInvocationList();

    public static Signal<T1, T2, T3, T4> operator +(Signal<T1, T2, T3, T4> signal, Action<T1, T2, T3, T4> callback)
    {
        signal.Add(callback);
        return signal;
    }

    public static Signal<T1, T2, T3, T4> operator -(Signal<T1, T2, T3, T4> signal, Action<T1, T2, T3, T4> callback)
    {
        signal.Remove(callback);
        return signal;
    }
}

/// <summary>Remembers a callback and its signal, to part them later.</summary>
public readonly record struct SignalSubscriptionToken<T1, T2, T3, T4>(Signal<T1, T2, T3, T4>? signal, Action<T1, T2, T3, T4>? callback) : ISubscriptionToken
{
    public void Unsubscribe()
    {
        if (callback != null)
            signal?.Remove(callback);
    }
}
