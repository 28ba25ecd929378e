namespace Quillon.Hosting.Detaching;

/// <summary>Subscribes to chains for as long as a scene object lives.</summary>
public sealed class AutoChainDetach : AutoDetach<AutoChainDetach>;

public static class AutoChainDetachExtensions
{
    /// <summary>Subscribes for as long as the component's scene object lives.</summary>
    public static void Add<TCallback>(
        this BaseChain<TCallback> chain, TCallback callback, Component component) where TCallback : Delegate =>
        AutoChainDetach.Get(component).Add(chain, callback);
}
