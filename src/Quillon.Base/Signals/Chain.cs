namespace Quillon.Base.Signals;

// Chains differ only in the number of values that they pass on.

public interface IBaseChainConsumer : IDelegateSource;

public interface IBaseChainConsumer<TCallback> : IBaseChainConsumer, ICallbackSource<TCallback> where TCallback : Delegate;

public interface IChainConsumer : IBaseChainConsumer<Func<bool>>;
public interface IChainConsumer<T1> : IBaseChainConsumer<Func<T1, bool>>;
public interface IChainConsumer<T1, T2> : IBaseChainConsumer<Func<T1, T2, bool>>;
public interface IChainConsumer<T1, T2, T3> : IBaseChainConsumer<Func<T1, T2, T3, bool>>;
public interface IChainConsumer<T1, T2, T3, T4> : IBaseChainConsumer<Func<T1, T2, T3, T4, bool>>;

public interface IChainProducer
{
    void Dispatch();
}

public interface IChainProducer<in T1>
{
    void Dispatch(T1 a);
}

public interface IChainProducer<in T1, in T2>
{
    void Dispatch(T1 a, T2 b);
}

public interface IChainProducer<in T1, in T2, in T3>
{
    void Dispatch(T1 a, T2 b, T3 c);
}

public interface IChainProducer<in T1, in T2, in T3, in T4>
{
    void Dispatch(T1 a, T2 b, T3 c, T4 d);
}

/// <summary>The parts of a chain that don't depend on the number of values: everything except the dispatch.</summary>
public abstract class BaseChain<TCallback> : IBaseChainConsumer<TCallback> where TCallback : Delegate
{
    /// <summary>
    /// The callbacks. Every change replaces the array, so that a running dispatch continues with the callbacks it began with.
    /// </summary>
    protected TCallback[] callbacks = [];

    public void Add(TCallback callback) => callbacks = [.. callbacks, callback];

    public void AddUnique(TCallback callback)
    {
        if (!callbacks.Contains(callback))
            Add(callback);
    }

    public void Remove(TCallback callback) => callbacks = callbacks.Without(callback);

    public void RemoveDelegate(Delegate? callback)
    {
        if (callback is TCallback typed)
            Remove(typed);
    }
}

/// <summary>
/// Calls its callbacks in the order in which they were added, until one returns true, which means that it has handled the event.
/// </summary>
public class Chain : BaseChain<Func<bool>>, IChainProducer, IChainConsumer
{
    public void Dispatch()
    {
        foreach (var callback in callbacks)
            if (callback()) return;
    }
}

/// <inheritdoc cref="Chain"/>
public class Chain<T1> : BaseChain<Func<T1, bool>>, IChainProducer<T1>, IChainConsumer<T1>
{
    public void Dispatch(T1 a)
    {
        foreach (var callback in callbacks)
            if (callback(a)) return;
    }
}

/// <inheritdoc cref="Chain"/>
public class Chain<T1, T2> : BaseChain<Func<T1, T2, bool>>, IChainProducer<T1, T2>, IChainConsumer<T1, T2>
{
    public void Dispatch(T1 a, T2 b)
    {
        foreach (var callback in callbacks)
            if (callback(a, b)) return;
    }
}

/// <inheritdoc cref="Chain"/>
public class Chain<T1, T2, T3> : BaseChain<Func<T1, T2, T3, bool>>, IChainProducer<T1, T2, T3>, IChainConsumer<T1, T2, T3>
{
    public void Dispatch(T1 a, T2 b, T3 c)
    {
        foreach (var callback in callbacks)
            if (callback(a, b, c)) return;
    }
}

/// <inheritdoc cref="Chain"/>
public class Chain<T1, T2, T3, T4> : BaseChain<Func<T1, T2, T3, T4, bool>>, IChainProducer<T1, T2, T3, T4>, IChainConsumer<T1, T2, T3, T4>
{
    public void Dispatch(T1 a, T2 b, T3 c, T4 d)
    {
        foreach (var callback in callbacks)
            if (callback(a, b, c, d)) return;
    }
}
