namespace Quillon.Hosting.Detaching;

/// <summary>Subscribes to signals for as long as a scene object lives.</summary>
public sealed class AutoSignalDetach : AutoDetach<IBaseSignalConsumer, AutoSignalDetach>
{
    public AutoSignalDetach Add(Signal signal, Action callback)
    {
        signal.Add(callback);
        return Keep(signal, callback);
    }

    public AutoSignalDetach Add<T1>(Signal<T1> signal, Action<T1> callback)
    {
        signal.Add(callback);
        return Keep(signal, callback);
    }

    public AutoSignalDetach Add<T1, T2>(Signal<T1, T2> signal, Action<T1, T2> callback)
    {
        signal.Add(callback);
        return Keep(signal, callback);
    }

    public AutoSignalDetach Add<T1, T2, T3>(Signal<T1, T2, T3> signal, Action<T1, T2, T3> callback)
    {
        signal.Add(callback);
        return Keep(signal, callback);
    }

    public AutoSignalDetach Add<T1, T2, T3, T4>(Signal<T1, T2, T3, T4> signal, Action<T1, T2, T3, T4> callback)
    {
        signal.Add(callback);
        return Keep(signal, callback);
    }
}
