namespace Quillon.UI.Pools;

/// <summary>
/// Keeps unused instances of templates for later, so that none have to be created during the game. Callers return an instance with <see
/// cref="Release(SceneObject)"/>.
/// </summary>
public class GameObjectPool : IGameObjectPool, IDisposable
{
    public const string LogCh = "Pool";

    readonly Dictionary<int, IPrefabPool> poolsByInstanceId = new(64);
    SceneObject? sleptContainer, awakeContainer;
    bool autoManagedSleptContainer = true, autoManagedAwakeContainer = true;
    readonly List<SceneObject> templates = [];
    bool isDisposed;

    public readonly Signal<PooledGameObject> InstanceCreated = new(), InstanceReused = new(), InstanceSlept = new();

    /// <summary>The maximum number of unused instances, for templates without settings of their own. 0 means no limit.</summary>
    public int DefaultMaxPoolSize { get; set; }
    /// <summary>The maximum number of instances, used or unused, for templates without settings of their own. 0 means no limit.</summary>
    public int DefaultMaxCreateSize { get; set; }

    /// <summary>Observes the pools. It is also notified of the pools that already exist when it is set.</summary>
    public IPoolTracker? PoolTracker
    {
        get;
        set
        {
            field = value;
            foreach (var template in templates) value?.PrefabPoolCreated(template.InstanceId, template);
        }
    }

    public ICollection<IPrefabPool> PrefabPools => poolsByInstanceId.Values;
    public virtual IPooledObjectFactory Factory { get => field ??= new DefaultPooledObjectFactory(); set; }
    /// <summary>
    /// Whether unused instances are moved to the pool's own object. If not, they keep their parent, which is faster if they are used there
    /// again.
    /// </summary>
    public bool ReparentInPool { get; set; } = true;
    public bool IsAcceptingReturnedObjects => !isDisposed;

    public virtual SceneObject SleptContainer
    {
        get
        {
            if (!sleptContainer)
            {
                sleptContainer = new("SleepingPooledGameObjects", active: false);
                autoManagedSleptContainer = true;
            }
            return sleptContainer;
        }
        set
        {
            sleptContainer = value;
            autoManagedSleptContainer = false;
        }
    }

    public virtual SceneObject AwakeContainer
    {
        get
        {
            if (!awakeContainer)
            {
                awakeContainer = new("AwakePooledGameObjects");
                autoManagedAwakeContainer = true;
            }
            return awakeContainer;
        }
        set
        {
            awakeContainer = value;
            autoManagedAwakeContainer = false;
        }
    }

    public void PrePool(SceneObject? template, int count, PrePoolMode mode)
    {
        if (!template) return;
        var pool = GetOrCreatePool(template);
        count -= mode switch
        {
            PrePoolMode.EnsureCapacity => pool.CreatedCount,
            PrePoolMode.EnsureAvailability => pool.AsleepCount,
            PrePoolMode.IncreaseCapacity => 0,
            _ => throw new ArgumentOutOfRangeException(nameof(mode)),
        };
        if (count > 0) pool.PrePool(template, count);
    }

    public virtual PooledGameObject? TryGet(
        SceneObject? template, Vector3 worldPos, Quaternion worldRotation, SceneObject? parent = null, bool worldPositionStays = true) =>
        template ? GetOrCreatePool(template).TryGet(template, parent, worldPos, worldRotation, worldPositionStays) : null;

    public PooledGameObject? TryGet(SceneObject? template, SceneObject? parent = null, bool worldPositionStays = true) => parent
        ? TryGet(template, parent.Position, parent.Rotation, parent, worldPositionStays)
        : TryGet(template, Vector3.Zero, Quaternion.Identity);

    public PooledGameObject? TryGet(
        SceneObject? template, SceneObject? parent, Vector3 position, Quaternion rotation, bool posIsLocal, bool rotIsLocal,
        bool worldPositionStays)
    {
        if (parent && posIsLocal) position = parent.ToWorld(position);
        if (parent && rotIsLocal) rotation = parent.Rotation * rotation;
        return TryGet(template, position, rotation, parent, worldPositionStays);
    }

    /// <summary>
    /// Provides an instance of the template to which a component belongs, and returns the same component of the instance. Null without a
    /// template, or if the limit is reached.
    /// </summary>
    public T? TryGet<T>(T? template, SceneObject? parent = null, bool worldPositionStays = true) where T : Component =>
        template ? Find<T>(TryGet(template.Object, parent, worldPositionStays), template) : null;

    public T? TryGet<T>(
        T? template, SceneObject? parent, Vector3 position, Quaternion rotation, bool posIsLocal, bool rotIsLocal,
        bool worldPositionStays) where T : Component =>
        template
            ? Find<T>(TryGet(template.Object, parent, position, rotation, posIsLocal, rotIsLocal, worldPositionStays), template) : null;

    static T? Find<T>(PooledGameObject? instance, T template) where T : Component
    {
        if (!instance) return null;
        if (instance.Get<T>() is { } found && found) return found;
        Logger.WarnCh(LogCh, "Missing component", typeof(T).FullName, "in", template.Name);
        return null;
    }

    public PooledParticle? TryGetParticle(SceneObject? template, SceneObject? parent = null) => GetParticle(TryGet(template, parent));

    public PooledParticle? TryGetParticle(
        SceneObject? template, Vector3 worldPos, Quaternion worldRotation, SceneObject? parent = null, bool worldPositionStays = true) =>
        GetParticle(TryGet(template, worldPos, worldRotation, parent, worldPositionStays));

    public PooledParticle? TryGetParticle(
        SceneObject? template, SceneObject? parent, Vector3 position, Quaternion rotation, bool posIsLocal, bool rotIsLocal,
        bool worldPositionStays) =>
        GetParticle(TryGet(template, parent, position, rotation, posIsLocal, rotIsLocal, worldPositionStays));

    static PooledParticle? GetParticle(PooledGameObject? instance)
    {
        if (!instance) return null;
        if (instance.Get<PooledParticle>() is { } found && found) return found;
        var particle = instance.Object.Add<PooledParticle>();
        particle.OnPoolAwake();
        instance.Pool!.HasPoolInterface = true;
        return particle;
    }

    public static void Release(SceneObject? go) => PooledGameObject.Release(go);

    public static void Release(IPoolableGameObject? poolable)
    {
        if (poolable.Exists()) PooledGameObject.Release(poolable.gameObject);
    }

    public virtual IPrefabPool GetOrCreatePool(SceneObject template) =>
        poolsByInstanceId.TryGetValue(template.InstanceId, out var pool) ? pool : CreatePool(template);

    PrefabPool CreatePool(SceneObject template)
    {
        PrefabPool pool = new(this, template.InstanceId) { HasPoolInterface = template.Get<IPoolableGameObject>() is not null };
        SetupPoolSettings(pool, template);
        poolsByInstanceId.Add(template.InstanceId, pool);
        template.Destroyed += Drop;
        templates.Add(template);
        PoolTracker?.PrefabPoolCreated(template.InstanceId, template);
        return pool;
    }

    /// <summary>Removes the pool of a destroyed template, since its instances can't be requested any more.</summary>
    void Drop(SceneObject template)
    {
        templates.Remove(template);
        if (poolsByInstanceId.Remove(template.InstanceId, out var pool)) pool.Dispose();
    }

    protected virtual void SetupPoolSettings(IPrefabPool pool, SceneObject template)
    {
        var settings = template.Get<IPoolingSettings>();
        pool.MaxCreateSize = settings?.MaximumCreateSize ?? DefaultMaxCreateSize;
        pool.MaxPoolSize = settings?.MaximimPoolSize ?? DefaultMaxPoolSize;
        pool.SimulateAwakeStart = settings?.SimulateAwakeAndStart ?? false;
    }

    /// <summary>Destroys unused instances at once. Instances in use are destroyed when they are released, if not before.</summary>
    public virtual void Dispose()
    {
        isDisposed = true;
        foreach (var pool in poolsByInstanceId.Values) pool.Dispose();
        poolsByInstanceId.Clear();
        // Templates exist longer than the pool, and their event would keep it in memory.
        foreach (var template in templates) template.Destroyed -= Drop;
        templates.Clear();
        if (autoManagedAwakeContainer) Remove(ref awakeContainer);
        if (autoManagedSleptContainer) Remove(ref sleptContainer);
        GC.SuppressFinalize(this);

        static void Remove(ref SceneObject? container)
        {
            if (container) container.Destroy();
            container = null;
        }
    }
}
