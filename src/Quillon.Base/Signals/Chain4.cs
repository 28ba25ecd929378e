/*
 * Offers an event with four values to callbacks in turn, and a callback that returns true keeps it
 * from the later ones. Dispatch and the changes share only the array, which is replaced and not
 * edited.
 */
namespace Quillon.Base.Signals;

public interface IChainProducer<in T1, in T2, in T3, in T4>
{
    void Dispatch(T1 obj1, T2 obj2, T3 obj3, T4 obj4);
}

public interface IChainConsumer<T1, T2, T3, T4> : IBaseChainConsumer
{
    void Add(Func<T1, T2, T3, T4, bool> callback);
    void AddUnique(Func<T1, T2, T3, T4, bool> callback);
    void Remove(Func<T1, T2, T3, T4, bool> callback);
}

/// <inheritdoc cref="Chain"/>
public class Chain<T1, T2, T3, T4> : IChainProducer<T1, T2, T3, T4>, IChainConsumer<T1, T2, T3, T4>
{
    // Replaced by every change, so that a dispatch goes on with the callbacks that it began with.
    Func<T1, T2, T3, T4, bool>[] callbacks = [];

    public void Dispatch(T1 obj1, T2 obj2, T3 obj3, T4 obj4)
    {
        // With callbacks A, B and C, if B returns true, C isn't called. A callback that removes
        // itself here affects only later dispatches.
        foreach (var callback in callbacks)
            if (callback(obj1, obj2, obj3, obj4)) return;
    }

    public void Add(Func<T1, T2, T3, T4, bool> callback) => callbacks = [.. callbacks, callback];

    public void AddUnique(Func<T1, T2, T3, T4, bool> callback)
    {
        // Delegates are equal when method and target match.
        if (!callbacks.Contains(callback))
            Add(callback);
    }

    public void Remove(Func<T1, T2, T3, T4, bool> callback) => callbacks = callbacks.Without(callback);

    public void RemoveDelegate(Delegate? callback)
    {
        if (callback is Func<T1, T2, T3, T4, bool> typed)
            Remove(typed);
    }
}
