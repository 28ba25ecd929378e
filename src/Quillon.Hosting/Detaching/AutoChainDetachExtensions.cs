namespace Quillon.Hosting.Detaching;

public static class AutoChainDetachExtensions
{
    // Each subscribes for as long as the component's scene object lives.

    public static void Add(this Chain chain, Func<bool> callback, Component component) =>
        AutoChainDetach.Get(component).Add(chain, callback);

    public static void Add<T1>(this Chain<T1> chain, Func<T1, bool> callback, Component component) =>
        AutoChainDetach.Get(component).Add(chain, callback);

    public static void Add<T1, T2>(this Chain<T1, T2> chain, Func<T1, T2, bool> callback, Component component) =>
        AutoChainDetach.Get(component).Add(chain, callback);

    public static void Add<T1, T2, T3>(this Chain<T1, T2, T3> chain, Func<T1, T2, T3, bool> callback, Component component) =>
        AutoChainDetach.Get(component).Add(chain, callback);

    public static void Add<T1, T2, T3, T4>(this Chain<T1, T2, T3, T4> chain, Func<T1, T2, T3, T4, bool> callback, Component component) =>
        AutoChainDetach.Get(component).Add(chain, callback);
}
