namespace Quillon.Hosting.Detaching;

/// <summary>Subscribes to signals for as long as a scene object lives.</summary>
public sealed class AutoSignalDetach : AutoDetach<AutoSignalDetach>;

public static class AutoSignalDetachExtensions
{
    /// <summary>Subscribes for as long as the component's scene object lives.</summary>
    public static void Add<TCallback>(
        this BaseSignal<TCallback> signal, TCallback callback, Component component) where TCallback : Delegate =>
        AutoSignalDetach.Get(component).Add(signal, callback);
}
