namespace Quillon.Hosting.Detaching;

/// <summary>Ends subscriptions to chains when a scene object is destroyed or returned to its pool.</summary>
public sealed class AutoChainDetach : AutoDetach<AutoChainDetach>;

public static class AutoChainDetachExtensions
{
    /// <summary>Adds a callback, which is removed when the component's scene object is destroyed or returned to its pool.</summary>
    public static void Add<TCallback>(
        this BaseChain<TCallback> chain, TCallback callback, Component component) where TCallback : Delegate =>
        AutoChainDetach.Get(component).Add(chain, callback);
}
