namespace Quillon.UI.Pools;

/// <summary>A component that is added to each instance of a pool, and returns the instance to the pool.</summary>
public class PooledGameObject : Component
{
    static uint lastUid;

    /// <summary>Identifies the current use of the instance. It changes each time the instance is taken from the pool.</summary>
    public uint Uid { get; private set; }
    /// <summary>Whether the instance is in use.</summary>
    public bool Alive { get; private set; }
    public IPrefabPool? Pool { get; set; }
    [Authored] public ReleaseOption ReleaseOption { get; set; }
    /// <summary>Raised when the instance is destroyed, even if it was never active.</summary>
    public event Action? Destroyed;

    public virtual void SetActive(bool active) => Object.Active = active;

    public void Release()
    {
        if (Pool is { IsAcceptingReturnedObjects: true }) Pool.Release(this);
        else Object.Destroy();
    }

    public static void Release(SceneObject? go)
    {
        if (!go) return;
        if (go.Get<PooledGameObject>() is { } pooled && pooled)
        {
            pooled.Release();
            return;
        }
        Logger.WarnCh(GameObjectPool.LogCh, "Tried to release GameObject not in pool:", GameObjectUtils.GetHierarchicalPath(go));
        go.Destroy();
    }

    internal void Join(IPrefabPool pool)
    {
        Pool = pool;
        Object.Destroyed += _ => Destroyed?.Invoke();
    }

    internal void Wake(bool tellPoolables)
    {
        Alive = true;
        Uid = unchecked(++lastUid);
        if (!tellPoolables) return;
        var components = Object.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is IPoolableGameObject poolable) poolable.OnPoolAwake();
        }
    }

    internal void Sleep(bool tellPoolables)
    {
        Alive = false;
        if (!tellPoolables) return;
        var components = Object.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is IPoolableGameObject poolable) poolable.OnPoolSleep();
        }
    }
}
