namespace Quillon.Hosting.Detaching;

/// <summary>Subscribes to chains for as long as a scene object lives.</summary>
public sealed class AutoChainDetach : AutoDetach<IBaseChainConsumer, AutoChainDetach>
{
    public AutoChainDetach Add(Chain chain, Func<bool> callback)
    {
        chain.Add(callback);
        return Keep(chain, callback);
    }

    public AutoChainDetach Add<T1>(Chain<T1> chain, Func<T1, bool> callback)
    {
        chain.Add(callback);
        return Keep(chain, callback);
    }

    public AutoChainDetach Add<T1, T2>(Chain<T1, T2> chain, Func<T1, T2, bool> callback)
    {
        chain.Add(callback);
        return Keep(chain, callback);
    }

    public AutoChainDetach Add<T1, T2, T3>(Chain<T1, T2, T3> chain, Func<T1, T2, T3, bool> callback)
    {
        chain.Add(callback);
        return Keep(chain, callback);
    }

    public AutoChainDetach Add<T1, T2, T3, T4>(Chain<T1, T2, T3, T4> chain, Func<T1, T2, T3, T4, bool> callback)
    {
        chain.Add(callback);
        return Keep(chain, callback);
    }
}
