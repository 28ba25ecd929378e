namespace Quillon.Base.Signals;

/// <summary>Something that callbacks are subscribed to. Whoever doesn't know of which type can part it from one.</summary>
public interface IDelegateSource
{
    void RemoveDelegate(Delegate? callback);
}

public interface ICallbackSource<TCallback> : IDelegateSource where TCallback : Delegate
{
    void Add(TCallback callback);
    void AddUnique(TCallback callback);
    void Remove(TCallback callback);
}

/// <summary>A subscription that can be ended.</summary>
public interface ISubscriptionToken
{
    void Unsubscribe();
}
