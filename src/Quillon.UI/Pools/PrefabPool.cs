/*
 * Creates, hands out and takes back the instances of one template. TryGet pops an unused instance
 * or creates one, places and activates it, and wakes it last. Release puts it to sleep and stores
 * it again, or destroys it when there is no room. The list, the optional set and CreatedCount must
 * agree, so each instance gets a Destroyed handler in Create that corrects them when it is
 * destroyed from elsewhere.
 */
namespace Quillon.UI.Pools;

/// <summary>The instances of one template. The one that was returned last is reused first.</summary>
public sealed class PrefabPool(GameObjectPool parent, int prefabId) : IPrefabPool
{
    /// <summary>
    /// Used as a stack whose top is the end of the list.
    /// </summary>
    readonly List<PooledGameObject> asleepPool = new(16);
    /// <summary>The unused instances as a set, for pools so large that searching the list would take long.</summary>
    HashSet<PooledGameObject>? asleepHashSet;
    /// <summary>
    /// Never becomes false again. Check then throws, and Release destroys what is returned.
    /// </summary>
    bool isDisposed;

    public int PrefabId => prefabId;
    public GameObjectPool Parent => parent;
    /// <summary>The maximum number of instances, used or unused. 0 means no limit.</summary>
    public int MaxCreateSize { get; set; }
    /// <summary>The maximum number of unused instances. 0 means no limit.</summary>
    public int MaxPoolSize { get; set; }
    /// <summary>Whether an instance's components get their created and started callbacks again at each use.</summary>
    public bool SimulateAwakeStart { get; set; }
    /// <summary>Whether the instances have components that are notified when they are taken and returned.</summary>
    public bool HasPoolInterface { get; set; }
    /// <summary>
    /// Counts used and unused instances. Create raises it, and only the instance's Destroyed event
    /// lowers it.
    /// </summary>
    public int CreatedCount { get; private set; }
    public int AsleepCount => asleepPool.Count;
    public bool IsAcceptingReturnedObjects => !isDisposed && parent.IsAcceptingReturnedObjects;

    /// <summary>
    /// Starts with the instances that are asleep now, so the set matches the list from the
    /// beginning. Further calls change nothing.
    /// </summary>
    public void SetUseSleepHashSet() => asleepHashSet ??= [.. asleepPool];

    public void PrePool(SceneObject template, int count)
    {
        Check(template, "PrePool");
        for (var i = 0; i < count; i++)
        {
            var instance = Create(template, parent.ReparentInPool ? parent.SleptContainer : null, Vector3.Zero, Quaternion.Identity);
            // InstanceSlept is dispatched in here, so for these instances it comes before
            // InstanceCreated. They aren't woken, so Alive stays false until their first use.
            Enqueue(instance);
            parent.InstanceCreated.Dispatch(instance);
            parent.PoolTracker?.PoolInstancePrepooled(prefabId, instance);
        }
    }

    /// <summary>Returns an instance. Null if the limit is reached.</summary>
    public PooledGameObject? TryGet(
        SceneObject template, SceneObject? instanceParent, Vector3 worldPos, Quaternion worldRotation, bool worldPositionStays)
    {
        Check(template, "TryGet");
        if (!instanceParent && parent.ReparentInPool) instanceParent = parent.AwakeContainer;

        var instance = Dequeue();
        if (instance)
        {
            var go = instance.Object;
            if (go.Parent != instanceParent) go.SetParent(instanceParent, worldPositionStays);
            // Set after the move to the new parent, which could otherwise change them, and before
            // activation, so that code running on activation finds the instance in place.
            go.Position = worldPos;
            go.Rotation = worldRotation;
            instance.SetActive(true);
            if (SimulateAwakeStart) go.RestartComponents();
            parent.InstanceReused.Dispatch(instance);
            parent.PoolTracker?.PoolInstanceUsed(prefabId, instance);
        }
        else if (MaxCreateSize <= 0 || CreatedCount < MaxCreateSize)
        {
            instance = Create(template, instanceParent, worldPos, worldRotation);
            instance.SetActive(true);
            parent.InstanceCreated.Dispatch(instance);
            parent.PoolTracker?.PoolInstanceCreated(prefabId, instance);
        }
        else return null;

        // Comes after the dispatches, so their listeners still see Alive as false, and a Release
        // from them is ignored. The new Uid is set before the components are notified.
        instance.Wake(HasPoolInterface);
        return instance;
    }

    /// <summary>Returns an instance to the pool, if it is in use. If the pool is full or disposed, the instance is destroyed.</summary>
    public void Release(PooledGameObject instance)
    {
        // Without the test of Alive, a second release would put the instance into the list twice,
        // and two users would get the same one.
        if (!instance || !instance.Alive) return;
        if (!IsAcceptingReturnedObjects)
        {
            instance.Object.Destroy();
            return;
        }

        instance.Sleep(HasPoolInterface);
        // A component may have destroyed the instance in OnPoolSleep. Its Destroyed handler has
        // the counts then, so nothing is left to do.
        if (!instance) return;
        // With MaxPoolSize 2, an instance returned while one is asleep is kept, and one returned
        // while two are asleep is destroyed.
        if (MaxPoolSize > 0 && AsleepCount >= MaxPoolSize)
        {
            parent.PoolTracker?.PoolInstanceDestroying(prefabId, instance);
            instance.Object.Destroy();
            return;
        }

        parent.PoolTracker?.PoolInstanceReleasing(prefabId, instance);
        Enqueue(instance);
    }

    public void Dispose()
    {
        // Instances in use are not touched here. They are destroyed when they are returned.
        isDisposed = true;
        foreach (var instance in asleepPool)
        {
            if (instance) instance.Object.Destroy();
        }
        asleepPool.Clear();
        asleepHashSet?.Clear();
    }

    /// <summary>
    /// Throws if the parent or this pool no longer works, or if the template is not the one this
    /// pool was made for, as its instances would be mixed with copies of another.
    /// </summary>
    void Check(SceneObject template, string purpose)
    {
        if (!parent.IsAcceptingReturnedObjects) throw new GameObjectPoolException("Game Object Pool already disposed");
        if (isDisposed) throw new GameObjectPoolException("Game Object Pool already destroyed");
        if (template.InstanceId != prefabId)
            throw new GameObjectPoolException($"Instance ids do not match: {prefabId} vs {template.InstanceId} to {purpose} {template}");
    }

    PooledGameObject Create(SceneObject template, SceneObject? under, Vector3 worldPos, Quaternion worldRotation)
    {
        var made = parent.Factory.Instantiate(template, worldPos, worldRotation, under);
        if (made.Get<PoolingSettings>() is { } settings && settings) settings.Destroy();
        // A template can bring its own PooledGameObject, with an authored ReleaseOption or a
        // derived type. Others get a plain one.
        var instance = made.Get<PooledGameObject>() is { } found && found ? found : made.Add<PooledGameObject>();
        // Connects the scene object's destruction to the Destroyed event, on which the handler
        // below depends.
        instance.Join(this);
        CreatedCount++;
        instance.Destroyed += () =>
        {
            CreatedCount--;
            // For an instance in use, the set's Remove returns false and the slow search of the
            // list is skipped. Without a set, the list is searched each time.
            if (asleepHashSet is null || asleepHashSet.Remove(instance)) asleepPool.Remove(instance);
        };
        return instance;
    }

    PooledGameObject? Dequeue()
    {
        while (asleepPool.Count > 0)
        {
            var instance = asleepPool[^1];
            asleepPool.RemoveAt(asleepPool.Count - 1);
            asleepHashSet?.Remove(instance);
            // Destroyed instances are dropped, and the loop goes on to the next.
            if (instance) return instance;
        }
        return null;
    }

    void Enqueue(PooledGameObject instance)
    {
        instance.SetActive(false);
        // The && binds more tightly than the ||: ForceReparentToPool moves the instance regardless
        // of the parent's setting, DefaultBehavior only if ReparentInPool is set, and other
        // options leave it where it is.
        var moves = instance.ReleaseOption == ReleaseOption.ForceReparentToPool || instance.ReleaseOption == ReleaseOption.DefaultBehavior
            && parent.ReparentInPool;
        if (moves && instance.Object.Parent != parent.SleptContainer) instance.Object.SetParent(parent.SleptContainer, false);
        parent.InstanceSlept.Dispatch(instance);
        // A listener may have destroyed the instance. Its Destroyed handler has already run, so
        // adding it now would leave a dead entry that AsleepCount includes.
        if (!instance) return;
        asleepPool.Add(instance);
        asleepHashSet?.Add(instance);
    }
}
