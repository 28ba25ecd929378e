/*
 * Offers an event with one value to its callbacks, oldest first, until one returns true. Adding
 * and removing assign a new array to the shared field, which a dispatch reads once as it begins.
 * The result isn't reported to the dispatcher.
 */
namespace Quillon.Base.Signals;

public interface IChainProducer<in T1>
{
    void Dispatch(T1 obj1);
}

public interface IChainConsumer<T1> : IBaseChainConsumer
{
    void Add(Func<T1, bool> callback);
    void AddUnique(Func<T1, bool> callback);
    void Remove(Func<T1, bool> callback);
}

/// <inheritdoc cref="Chain"/>
public class Chain<T1> : IChainProducer<T1>, IChainConsumer<T1>
{
    // Replaced by every change, so that a dispatch goes on with the callbacks that it began with.
    Func<T1, bool>[] callbacks = [];

    public void Dispatch(T1 obj1)
    {
        foreach (var callback in callbacks)
            if (callback(obj1)) return;
    }

    public void Add(Func<T1, bool> callback) => callbacks = [.. callbacks, callback];

    public void AddUnique(Func<T1, bool> callback)
    {
        if (!callbacks.Contains(callback))
            Add(callback);
    }

    public void Remove(Func<T1, bool> callback) => callbacks = callbacks.Without(callback);

    public void RemoveDelegate(Delegate? callback)
    {
        // Null or a delegate of another type fails this test, so the call changes nothing.
        if (callback is Func<T1, bool> typed)
            Remove(typed);
    }
}
