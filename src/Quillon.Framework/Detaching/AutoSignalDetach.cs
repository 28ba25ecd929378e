namespace Quillon.Framework.Detaching;

/// <summary>
/// Ends the signal subscriptions of a scene object's components when the object is destroyed, and when it goes back to its pool.
/// An object that is only inactive keeps them.
/// </summary>
public sealed class AutoSignalDetach : Component, IPoolableGameObject
{
    private readonly List<(IBaseSignalConsumer Signal, Delegate Callback)> subscriptions = [];
    private bool hangsOnObject;

    [Authored] public bool RemoveOnPoolSleep = true;

    public SceneObject gameObject => Object;

    public static AutoSignalDetach Get(Component component) => Get(component.Object);

    public static AutoSignalDetach Get(SceneObject sceneObject)
    {
        if (!sceneObject.TryGet(out AutoSignalDetach? detach))
            detach = sceneObject.Add<AutoSignalDetach>();
        detach.HangOnObject();
        return detach;
    }

    public AutoSignalDetach Add(Signal signal, Action callback)
    {
        subscriptions.Add((signal, callback));
        signal.Add(callback);
        return this;
    }

    public AutoSignalDetach Add<T1>(Signal<T1> signal, Action<T1> callback)
    {
        subscriptions.Add((signal, callback));
        signal.Add(callback);
        return this;
    }

    public AutoSignalDetach Add<T1, T2>(Signal<T1, T2> signal, Action<T1, T2> callback)
    {
        subscriptions.Add((signal, callback));
        signal.Add(callback);
        return this;
    }

    public AutoSignalDetach Add<T1, T2, T3>(Signal<T1, T2, T3> signal, Action<T1, T2, T3> callback)
    {
        subscriptions.Add((signal, callback));
        signal.Add(callback);
        return this;
    }

    public AutoSignalDetach Add<T1, T2, T3, T4>(Signal<T1, T2, T3, T4> signal, Action<T1, T2, T3, T4> callback)
    {
        subscriptions.Add((signal, callback));
        signal.Add(callback);
        return this;
    }

    /// <summary>Ends every subscription of an equal callback that was made here.</summary>
    public AutoSignalDetach Remove(IBaseSignalConsumer signal, Delegate callback)
    {
        for (int i = subscriptions.Count - 1; i >= 0; i--)
        {
            if (subscriptions[i].Signal != signal || !subscriptions[i].Callback.Equals(callback))
                continue;
            signal.RemoveDelegate(callback);
            subscriptions.RemoveAt(i);
        }
        return this;
    }

    public void RemoveAll()
    {
        for (int i = subscriptions.Count - 1; i >= 0; i--)
            subscriptions[i].Signal.RemoveDelegate(subscriptions[i].Callback);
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
