namespace Quillon.Base.Signals;

public interface ISignalProducer
{
    void Dispatch();
}

public interface ISignalConsumer : IBaseSignalConsumer
{
    void Add(Action callback);
    void AddUnique(Action callback);
    SignalSubscriptionToken AddWithToken(Action callback);
    /// <summary>The token is empty when the callback was there already.</summary>
    SignalSubscriptionToken AddUniqueWithToken(Action callback);
    void Remove(Action callback);
}

/// <summary>
/// An event that any part of the system may announce and any other may listen to. A dispatch calls those who listened when it began,
/// in the order in which they came. Adding and removing is safe on any thread and from inside a callback.
/// </summary>
public class Signal : BaseSignal, ISignalProducer, ISignalConsumer
{
    // Always first in the list, so that a dispatch needs no test for an empty one.
    static readonly Action nothing = static () => { };

    // The compiler's add and remove exchange immutable lists without a lock.
    event Action callbacks = nothing;

    public void Dispatch()
    {
        OnPreDispatched();
        callbacks();
    }

    public void Add(Action callback)
    {
        OnPreAdd(callback);
        callbacks += callback;
    }

    public void AddUnique(Action callback)
    {
        if (!Contains(callback))
            Add(callback);
    }

    public SignalSubscriptionToken AddWithToken(Action callback)
    {
        Add(callback);
        return new SignalSubscriptionToken(this, callback);
    }

    public SignalSubscriptionToken AddUniqueWithToken(Action callback) => Contains(callback) ? default : AddWithToken(callback);

    /// <summary>Takes away the latest of equal callbacks.</summary>
    public void Remove(Action callback) => callbacks -= callback;

    public void RemoveDelegate(Delegate? callback) => callbacks -= (Action?)callback;

    public void RemoveAll() => callbacks = nothing;

    public override Delegate[] GetInvocationList() => callbacks.GetInvocationList();

    public static Signal operator +(Signal signal, Action callback)
    {
        signal.Add(callback);
        return signal;
    }

    public static Signal operator -(Signal signal, Action callback)
    {
        signal.Remove(callback);
        return signal;
    }
}

/// <summary>Remembers a callback and its signal, to part them later.</summary>
public readonly record struct SignalSubscriptionToken(Signal? signal, Action? callback) : ISubscriptionToken
{
    public void Unsubscribe()
    {
        if (callback != null)
            signal?.Remove(callback);
    }
}
