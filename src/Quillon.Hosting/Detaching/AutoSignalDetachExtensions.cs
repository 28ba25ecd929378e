namespace Quillon.Hosting.Detaching;

public static class AutoSignalDetachExtensions
{
    // Each subscribes for as long as the component's scene object lives.

    public static void Add(this Signal signal, Action callback, Component component) =>
        AutoSignalDetach.Get(component).Add(signal, callback);

    public static void Add<T1>(this Signal<T1> signal, Action<T1> callback, Component component) =>
        AutoSignalDetach.Get(component).Add(signal, callback);

    public static void Add<T1, T2>(this Signal<T1, T2> signal, Action<T1, T2> callback, Component component) =>
        AutoSignalDetach.Get(component).Add(signal, callback);

    public static void Add<T1, T2, T3>(this Signal<T1, T2, T3> signal, Action<T1, T2, T3> callback, Component component) =>
        AutoSignalDetach.Get(component).Add(signal, callback);

    public static void Add<T1, T2, T3, T4>(this Signal<T1, T2, T3, T4> signal, Action<T1, T2, T3, T4> callback, Component component) =>
        AutoSignalDetach.Get(component).Add(signal, callback);
}
