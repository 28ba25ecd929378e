using System.Collections;

namespace Quillon.Base.Collections;

/// <summary>An object that is notified when it is taken from a pool and when it is returned.</summary>
public interface IInstancePoolable
{
    void OnPoolAwake();
    void OnPoolSleep();
}

public interface IInstancePool
{
    int Count { get; }
    object? Get();
    void Return(object? pooledObject);
}

public interface IInstancePools
{
    /// <summary>The maximum number of objects that each pool keeps.</summary>
    int MaxInstances { get; set; }
    void Clear();
    void CreatePool<T>(int count) where T : class, new();
    T GetOrCreate<T>() where T : class, new();
    void Return(object? pooledObject);
}

/// <summary>A pool that first reuses the object that was returned last.</summary>
public sealed class InstancePool(int initialCapacity) : IInstancePool
{
    readonly List<object> pooledObjects = new(initialCapacity);

    public int Count => pooledObjects.Count;

    public object? Get() => pooledObjects.Count == 0 ? null : pooledObjects.Pop();

    public void Return(object? pooledObject)
    {
        if (pooledObject != null)
            pooledObjects.Push(pooledObject);
    }
}

/// <summary>
/// Keeps reusable objects, in one pool for each exact type. Lists are cleared when they are taken and when they are returned. Only for the
/// main thread.
/// </summary>
public class InstancePools : IInstancePools
{
    protected static IInstancePools? sharedInstancePools;

    protected readonly Dictionary<Type, IInstancePool> poolsByType = new(64);

    public static IInstancePools Shared => sharedInstancePools ??= new InstancePools();

    public int MaxInstances { get; set; } = 128;

    public void Clear() => poolsByType.Clear();

    public virtual void CreatePool<T>(int count) where T : class, new()
    {
        var pool = GetOrCreatePool(typeof(T), count);
        while (pool.Count < count)
            pool.Return(Create<T>());
    }

    public virtual T GetOrCreate<T>() where T : class, new()
    {
        var instance = poolsByType.GetValueOrDefault(typeof(T))?.Get() as T ?? Create<T>();
        AwakenPooledObject(instance);
        return instance;
    }

    public virtual void Return(object? pooledObject)
    {
        if (pooledObject == null) return;
        var pool = GetOrCreatePool(pooledObject.GetType(), MaxInstances);
        if (pool.Count < MaxInstances)
            pool.Return(pooledObject);
        PutObjectToSleep(pooledObject);
    }

    protected virtual T Create<T>() where T : class, new() => new();

    protected virtual void AwakenPooledObject<T>(T pooledObject) where T : class
    {
        if (pooledObject is IInstancePoolable poolable)
            poolable.OnPoolAwake();
        else
            (pooledObject as IList)?.Clear();
    }

    protected virtual void PutObjectToSleep(object pooledObject)
    {
        if (pooledObject is IInstancePoolable poolable)
            poolable.OnPoolSleep();
        else
            (pooledObject as IList)?.Clear();
    }

    protected virtual IInstancePool GetOrCreatePool(Type objectType, int initialPoolCapacity)
    {
        if (!poolsByType.TryGetValue(objectType, out var pool))
            poolsByType[objectType] = pool = CreatePool(initialPoolCapacity);
        return pool;
    }

    protected virtual IInstancePool CreatePool(int initialPoolCapacity) => new InstancePool(initialPoolCapacity);
}
