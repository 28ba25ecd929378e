namespace Quillon.Base.Signals;

// Signals differ only in the number of values that they pass on.

public interface IBaseSignalConsumer : IDelegateSource;

public interface IBaseSignalConsumer<TCallback> : IBaseSignalConsumer, ICallbackSource<TCallback> where TCallback : Delegate
{
    SignalSubscriptionToken<TCallback> AddWithToken(TCallback callback);
    /// <summary>Adds a callback. If it was already added, does nothing, and returns an empty token.</summary>
    SignalSubscriptionToken<TCallback> AddUniqueWithToken(TCallback callback);
}

public interface ISignalConsumer : IBaseSignalConsumer<Action>;
public interface ISignalConsumer<T1> : IBaseSignalConsumer<Action<T1>>;
public interface ISignalConsumer<T1, T2> : IBaseSignalConsumer<Action<T1, T2>>;
public interface ISignalConsumer<T1, T2, T3> : IBaseSignalConsumer<Action<T1, T2, T3>>;
public interface ISignalConsumer<T1, T2, T3, T4> : IBaseSignalConsumer<Action<T1, T2, T3, T4>>;

public interface ISignalProducer
{
    void Dispatch();
}

public interface ISignalProducer<in T1>
{
    void Dispatch(T1 a);
}

public interface ISignalProducer<in T1, in T2>
{
    void Dispatch(T1 a, T2 b);
}

public interface ISignalProducer<in T1, in T2, in T3>
{
    void Dispatch(T1 a, T2 b, T3 c);
}

public interface ISignalProducer<in T1, in T2, in T3, in T4>
{
    void Dispatch(T1 a, T2 b, T3 c, T4 d);
}

/// <summary>
/// An event with callbacks. A dispatch calls the callbacks that were added before it began, in the order in which they were added. They can
/// be added and removed on any thread, even during a dispatch.
/// </summary>
public class Signal : BaseSignal<Action>, ISignalProducer, ISignalConsumer
{
    protected override Action Nothing => static () => { };

    public void Dispatch()
    {
        OnPreDispatched();
        callbacks?.Invoke();
    }
}

/// <summary>A <see cref="Signal"/> whose listeners get a value, usually an event record.</summary>
public class Signal<T1> : BaseSignal<Action<T1>>, ISignalProducer<T1>, ISignalConsumer<T1>
{
    protected override Action<T1> Nothing => static _ => { };

    public void Dispatch(T1 a)
    {
        OnPreDispatched();
        callbacks?.Invoke(a);
    }
}

/// <summary>A <see cref="Signal"/> whose listeners get two values.</summary>
public class Signal<T1, T2> : BaseSignal<Action<T1, T2>>, ISignalProducer<T1, T2>, ISignalConsumer<T1, T2>
{
    protected override Action<T1, T2> Nothing => static (_, _) => { };

    public void Dispatch(T1 a, T2 b)
    {
        OnPreDispatched();
        callbacks?.Invoke(a, b);
    }
}

/// <summary>A <see cref="Signal"/> whose listeners get three values.</summary>
public class Signal<T1, T2, T3>
    : BaseSignal<Action<T1, T2, T3>>, ISignalProducer<T1, T2, T3>, ISignalConsumer<T1, T2, T3>
{
    protected override Action<T1, T2, T3> Nothing => static (_, _, _) => { };

    public void Dispatch(T1 a, T2 b, T3 c)
    {
        OnPreDispatched();
        callbacks?.Invoke(a, b, c);
    }
}

/// <summary>A <see cref="Signal"/> whose listeners get four values.</summary>
public class Signal<T1, T2, T3, T4>
    : BaseSignal<Action<T1, T2, T3, T4>>, ISignalProducer<T1, T2, T3, T4>, ISignalConsumer<T1, T2, T3, T4>
{
    protected override Action<T1, T2, T3, T4> Nothing => static (_, _, _, _) => { };

    public void Dispatch(T1 a, T2 b, T3 c, T4 d)
    {
        OnPreDispatched();
        callbacks?.Invoke(a, b, c, d);
    }
}
