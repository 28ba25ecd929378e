namespace Quillon.Base.Signals;

/// <summary>Lets code that doesn't know a chain's type part it from a callback.</summary>
public interface IBaseChainConsumer : IDelegateSource;

public interface IChainProducer
{
    void Dispatch();
}

public interface IChainConsumer : IBaseChainConsumer
{
    void Add(Func<bool> callback);
    void AddUnique(Func<bool> callback);
    void Remove(Func<bool> callback);
}

/// <summary>
/// Asks its callbacks one after another, in the order in which they came, until one says that it has dealt with the event.
/// </summary>
public class Chain : IChainProducer, IChainConsumer
{
    // Replaced by every change, so that a dispatch goes on with the callbacks that it began with.
    Func<bool>[] callbacks = [];

    public void Dispatch()
    {
        foreach (var callback in callbacks)
            if (callback()) return;
    }

    public void Add(Func<bool> callback) => callbacks = [.. callbacks, callback];

    public void AddUnique(Func<bool> callback)
    {
        if (!callbacks.Contains(callback))
            Add(callback);
    }

    public void Remove(Func<bool> callback) => callbacks = callbacks.Without(callback);

    public void RemoveDelegate(Delegate? callback)
    {
        if (callback is Func<bool> typed)
            Remove(typed);
    }
}
