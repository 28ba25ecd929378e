namespace Quillon.UI.Pools;

public enum PrePoolMode { EnsureCapacity = 0, EnsureAvailability = 1, IncreaseCapacity = 2 }

public enum ReleaseOption { DefaultBehavior = 0, ForceNoReparent = 1, ForceReparentToPool = 2 }

public sealed class GameObjectPoolException(string message) : Exception(message);

/// <summary>
/// Provides instances of any template. All TryGet methods return null without a template, or if the template's limit is reached.
/// </summary>
public interface IGameObjectPool
{
    int DefaultMaxPoolSize { get; set; }
    int DefaultMaxCreateSize { get; set; }
    ICollection<IPrefabPool> PrefabPools { get; }
    SceneObject SleptContainer { get; }
    SceneObject AwakeContainer { get; }
    IPooledObjectFactory Factory { get; }
    bool ReparentInPool { get; set; }

    void PrePool(SceneObject? template, int count, PrePoolMode mode);
    IPrefabPool GetOrCreatePool(SceneObject template);

    PooledGameObject? TryGet(SceneObject? template, SceneObject? parent = null, bool worldPositionStays = true);
    PooledGameObject? TryGet(
        SceneObject? template, Vector3 worldPos, Quaternion worldRotation, SceneObject? parent = null, bool worldPositionStays = true);
    PooledGameObject? TryGet(
        SceneObject? template, SceneObject? parent, Vector3 position, Quaternion rotation, bool posIsLocal, bool rotIsLocal,
        bool worldPositionStays);

    T? TryGet<T>(T? template, SceneObject? parent = null, bool worldPositionStays = true) where T : Component;
    T? TryGet<T>(
        T? template, SceneObject? parent, Vector3 position, Quaternion rotation, bool posIsLocal, bool rotIsLocal,
        bool worldPositionStays) where T : Component;

    PooledParticle? TryGetParticle(SceneObject? template, SceneObject? parent = null);
    PooledParticle? TryGetParticle(
        SceneObject? template, Vector3 worldPos, Quaternion worldRotation, SceneObject? parent = null, bool worldPositionStays = true);
    PooledParticle? TryGetParticle(
        SceneObject? template, SceneObject? parent, Vector3 position, Quaternion rotation, bool posIsLocal, bool rotIsLocal,
        bool worldPositionStays);
}

/// <summary>Provides instances of one template, and keeps those that are returned.</summary>
public interface IPrefabPool : IDisposable
{
    bool IsAcceptingReturnedObjects { get; }
    int MaxCreateSize { get; set; }
    int MaxPoolSize { get; set; }
    bool SimulateAwakeStart { get; set; }
    bool HasPoolInterface { get; set; }
    int CreatedCount { get; }
    int AsleepCount { get; }

    void PrePool(SceneObject template, int count);
    PooledGameObject? TryGet(
        SceneObject template, SceneObject? instanceParent, Vector3 worldPos, Quaternion worldRotation, bool worldPositionStays);
    void SetUseSleepHashSet();
    void Release(PooledGameObject instance);
}

/// <summary>Creates a pool's instances. Replaced if instances need dependency injection.</summary>
public interface IPooledObjectFactory
{
    SceneObject Instantiate(SceneObject template, Vector3 worldPos, Quaternion worldRotation, SceneObject? parent);
}

public sealed class DefaultPooledObjectFactory : IPooledObjectFactory
{
    public SceneObject Instantiate(SceneObject template, Vector3 worldPos, Quaternion worldRotation, SceneObject? parent)
    {
        // The instance is placed before its components are created, since they may need their position at once.
        var made = template.Instantiate(parent, prepare: copy => (copy.LocalPosition, copy.LocalRotation) = parent
            ? (parent.ToLocal(worldPos), Quaternion.Inverse(parent.Rotation) * worldRotation) : (worldPos, worldRotation));
        // The position of UI objects is set again, since it depends on their anchors, which are only set now.
        if (made.Rect) made.Position = worldPos;
        return made;
    }
}

/// <summary>Notified when instances are created, taken and returned. Each template is identified by its instance id.</summary>
public interface IPoolTracker
{
    void PrefabPoolCreated(int instanceId, SceneObject template);
    void PoolInstancePrepooled(int templateId, PooledGameObject instance);
    void PoolInstanceCreated(int templateId, PooledGameObject instance);
    void PoolInstanceUsed(int templateId, PooledGameObject instance);
    void PoolInstanceReleasing(int templateId, PooledGameObject instance);
    void PoolInstanceDestroying(int templateId, PooledGameObject instance);
}

/// <summary>The limits for a template's instances, set by a component on the template. 0 means no limit.</summary>
public interface IPoolingSettings
{
    int MaximumCreateSize { get; }
    int MaximimPoolSize { get; }
    bool SimulateAwakeAndStart { get; }
}

public sealed class PoolingSettings : Component, IPoolingSettings
{
    [Authored] public int MaxCreateSize { get; set; }
    [Authored] public int MaxPoolSize { get; set; }
    /// <summary>Whether an instance's components get their created and started callbacks again at each use.</summary>
    [Authored] public bool SimulateAwakeStart { get; set; }

    int IPoolingSettings.MaximumCreateSize => MaxCreateSize;
    int IPoolingSettings.MaximimPoolSize => MaxPoolSize;
    bool IPoolingSettings.SimulateAwakeAndStart => SimulateAwakeStart;
}
