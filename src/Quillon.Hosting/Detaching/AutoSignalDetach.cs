namespace Quillon.Hosting.Detaching;

/// <summary>Ends subscriptions to signals when a scene object is destroyed or returned to its pool.</summary>
public sealed class AutoSignalDetach : AutoDetach<AutoSignalDetach>;

public static class AutoSignalDetachExtensions
{
    /// <summary>Adds a callback, which is removed when the component's scene object is destroyed or returned to its pool.</summary>
    public static void Add<TCallback>(
        this BaseSignal<TCallback> signal, TCallback callback, Component component) where TCallback : Delegate =>
        AutoSignalDetach.Get(component).Add(signal, callback);
}
