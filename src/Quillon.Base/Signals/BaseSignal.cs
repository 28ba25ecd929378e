namespace Quillon.Base.Signals;

/// <summary>Something that callbacks are subscribed to.</summary>
public interface IDelegateSource
{
    void RemoveDelegate(Delegate? callback);
}

/// <summary>Lets code that doesn't know a signal's type part it from a callback.</summary>
public interface IBaseSignalConsumer : IDelegateSource;

/// <summary>A subscription that can be ended.</summary>
public interface ISubscriptionToken
{
    void Unsubscribe();
}

/// <summary>What all signals share: their hooks for debugging.</summary>
public abstract class BaseSignal
{
    public static Action<BaseSignal>? DebugInstanceCreated;
    public static Action<BaseSignal, Delegate>? DebugPreAdd;
    public static Action<BaseSignal>? DebugPreDispatch;

    protected BaseSignal() => DebugInstanceCreated?.Invoke(this);

    /// <summary>The single callbacks in call order, after one that does nothing.</summary>
    public abstract Delegate[] GetInvocationList();

    /// <summary>Callbacks are equal when they call the same method of the same object.</summary>
    public virtual bool Contains(Delegate? callback) => callback != null && Array.IndexOf(GetInvocationList(), callback) >= 0;

    /// <summary>Names the callbacks whose object was destroyed.</summary>
    public void Validate(Action<Delegate> failedDelegate)
    {
        foreach (var callback in GetInvocationList())
            if (callback.Target is { } target && target.Equals(null))
                failedDelegate(callback);
    }

    protected virtual void OnPreAdd(Delegate callback) => DebugPreAdd?.Invoke(this, callback);

    protected virtual void OnPreDispatched() => DebugPreDispatch?.Invoke(this);
}
