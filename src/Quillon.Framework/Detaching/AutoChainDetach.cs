namespace Quillon.Framework.Detaching;

/// <summary>
/// Ends the chain subscriptions of a scene object's components when the object is destroyed, and when it goes back to its pool.
/// An object that is only inactive keeps them.
/// </summary>
public sealed class AutoChainDetach : Component, IPoolableGameObject
{
    private readonly List<(IBaseChainConsumer Chain, Delegate Callback)> subscriptions = [];
    private bool hangsOnObject;

    [Authored] public bool RemoveOnPoolSleep = true;

    public SceneObject gameObject => Object;

    public static AutoChainDetach Get(Component component) => Get(component.Object);

    public static AutoChainDetach Get(SceneObject sceneObject)
    {
        if (!sceneObject.TryGet(out AutoChainDetach? detach))
            detach = sceneObject.Add<AutoChainDetach>();
        detach.HangOnObject();
        return detach;
    }

    public AutoChainDetach Add(Chain chain, Func<bool> callback)
    {
        subscriptions.Add((chain, callback));
        chain.Add(callback);
        return this;
    }

    public AutoChainDetach Add<T1>(Chain<T1> chain, Func<T1, bool> callback)
    {
        subscriptions.Add((chain, callback));
        chain.Add(callback);
        return this;
    }

    public AutoChainDetach Add<T1, T2>(Chain<T1, T2> chain, Func<T1, T2, bool> callback)
    {
        subscriptions.Add((chain, callback));
        chain.Add(callback);
        return this;
    }

    public AutoChainDetach Add<T1, T2, T3>(Chain<T1, T2, T3> chain, Func<T1, T2, T3, bool> callback)
    {
        subscriptions.Add((chain, callback));
        chain.Add(callback);
        return this;
    }

    public AutoChainDetach Add<T1, T2, T3, T4>(Chain<T1, T2, T3, T4> chain, Func<T1, T2, T3, T4, bool> callback)
    {
        subscriptions.Add((chain, callback));
        chain.Add(callback);
        return this;
    }

    /// <summary>Ends every subscription of an equal callback that was made here.</summary>
    public AutoChainDetach Remove(IBaseChainConsumer chain, Delegate callback)
    {
        for (int i = subscriptions.Count - 1; i >= 0; i--)
        {
            if (subscriptions[i].Chain != chain || !subscriptions[i].Callback.Equals(callback))
                continue;
            chain.RemoveDelegate(callback);
            subscriptions.RemoveAt(i);
        }
        return this;
    }

    public void RemoveAll()
    {
        for (int i = subscriptions.Count - 1; i >= 0; i--)
            subscriptions[i].Chain.RemoveDelegate(subscriptions[i].Callback);
        subscriptions.Clear();
    }

    public void OnPoolAwake() { }

    public void OnPoolSleep()
    {
        if (RemoveOnPoolSleep)
            RemoveAll();
    }

    // The object's own event: a component that was never active doesn't hear of its end.
    private void HangOnObject()
    {
        if (hangsOnObject)
            return;
        hangsOnObject = true;
        Object.Destroyed += _ => RemoveAll();
    }
}
