namespace Quillon.Base.Signals;

/// <summary>A source of events. Callbacks can be removed from it without knowing their type.</summary>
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
