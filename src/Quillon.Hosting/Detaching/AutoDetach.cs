namespace Quillon.Hosting.Detaching;

/// <summary>
/// Ends the subscriptions of a scene object's components when the object is destroyed or returned to its pool, but not when it is only
/// deactivated.
/// </summary>
public abstract class AutoDetach<TSelf> : Component, IPoolableGameObject where TSelf : AutoDetach<TSelf>, new()
{
    readonly List<(IDelegateSource Source, Delegate Callback)> subscriptions = [];
    bool hangsOnObject;

    [Authored] public bool RemoveOnPoolSleep = true;

    public SceneObject gameObject => Object;

    public static TSelf Get(Component component) => Get(component.Object);

    public static TSelf Get(SceneObject sceneObject)
    {
        if (!sceneObject.TryGet(out TSelf? detach))
            detach = sceneObject.Add<TSelf>();
        detach.HangOnObject();
        return detach;
    }

    public TSelf Add<TCallback>(ICallbackSource<TCallback> source, TCallback callback) where TCallback : Delegate
    {
        source.Add(callback);
        subscriptions.Add((source, callback));
        return (TSelf)this;
    }

    /// <summary>Ends all subscriptions of the callback to the source, if they were made through this object.</summary>
    public TSelf Remove(IDelegateSource source, Delegate callback)
    {
        for (var i = subscriptions.Count - 1; i >= 0; i--)
        {
            if (subscriptions[i].Source != source || !subscriptions[i].Callback.Equals(callback)) continue;
            source.RemoveDelegate(callback);
            subscriptions.RemoveAt(i);
        }
        return (TSelf)this;
    }

    public void RemoveAll()
    {
        for (var i = subscriptions.Count - 1; i >= 0; i--)
            subscriptions[i].Source.RemoveDelegate(subscriptions[i].Callback);
        subscriptions.Clear();
    }

    public void OnPoolAwake() { }

    public void OnPoolSleep()
    {
        if (RemoveOnPoolSleep)
            RemoveAll();
    }

    // Uses the object's own event, since a component that was never active isn't notified when it is destroyed.
    void HangOnObject()
    {
        if (hangsOnObject) return;
        hangsOnObject = true;
        Object.Destroyed += _ => RemoveAll();
    }
}
