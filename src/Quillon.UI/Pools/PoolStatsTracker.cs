/*
 * Keeps usage counts per pool, keyed by the template's instance id. PrefabPoolCreated must run
 * first for an id, because the other callbacks index Stats directly and throw KeyNotFoundException
 * for an unknown one. After that, each event moves an instance between NumAsleep and NumAwake,
 * while MaxAwake and NumCacheMisses show how large a pool would have had to be.
 * StatCountingPoolable counts separately, in static fields.
 */
namespace Quillon.UI.Pools;

public sealed class PoolStats(string prefabName)
{
    public string PrefabName => prefabName;
    public int NumPrepooled, MaxAwake, NumAwake, NumAsleep, NumCacheMisses;

    /// <summary>
    /// Increments first, so the new instance is part of the peak. With NumAwake 2 and MaxAwake 2,
    /// both become 3, and a later return lowers only NumAwake.
    /// </summary>
    internal void Wake() => MaxAwake = Math.Max(MaxAwake, ++NumAwake);
}

/// <summary>Collects statistics about pools, to find good limits for them.</summary>
public sealed class PoolStatsTracker : IPoolTracker
{
    public Dictionary<int, PoolStats> Stats { get; } = new(32);

    public void PrefabPoolCreated(int instanceId, SceneObject template) => Stats[instanceId] = new(template.Name);
    public void PoolInstancePrepooled(int templateId, PooledGameObject instance)
    {
        Stats[templateId].NumPrepooled++;
        Stats[templateId].NumAsleep++;
    }

    public void PoolInstanceCreated(int templateId, PooledGameObject instance)
    {
        // The pool had no unused instance, so NumAsleep stays as it is.
        Stats[templateId].NumCacheMisses++;
        Stats[templateId].Wake();
    }

    public void PoolInstanceUsed(int templateId, PooledGameObject instance)
    {
        Stats[templateId].NumAsleep--;
        Stats[templateId].Wake();
    }

    public void PoolInstanceReleasing(int templateId, PooledGameObject instance)
    {
        Stats[templateId].NumAwake--;
        Stats[templateId].NumAsleep++;
    }

    /// <summary>
    /// PrefabPool.Release reports this instead of PoolInstanceReleasing when the pool is full, so
    /// the instance leaves NumAwake without joining NumAsleep.
    /// </summary>
    public void PoolInstanceDestroying(int templateId, PooledGameObject instance) => Stats[templateId].NumAwake--;

    public void Reset()
    {
        // The entries themselves stay, as later events still look them up.
        foreach (var stats in Stats.Values)
        {
            stats.NumPrepooled = 0;
            stats.MaxAwake = 0;
            stats.NumAwake = 0;
            stats.NumAsleep = 0;
            stats.NumCacheMisses = 0;
        }
    }

    public void ResetHighWater()
    {
        foreach (var stats in Stats.Values)
        {
            // Instances still in use count towards the new peak, so it starts at NumAwake and not
            // at 0.
            stats.MaxAwake = stats.NumAwake;
            stats.NumCacheMisses = 0;
        }
    }
}

/// <summary>
/// Counts how often objects with this component are taken from their pool, returned and moved. All these objects are counted together.
/// </summary>
public sealed class StatCountingPoolable : Component, IPoolableGameObject
{
    public static int NumWakes { get; private set; }
    public static int NumSleeps { get; private set; }
    public static int NumReparents { get; private set; }
    public SceneObject gameObject => Object;

    public static void ResetPoolStats()
    {
        NumWakes = 0;
        NumSleeps = 0;
        NumReparents = 0;
    }

    public void OnPoolAwake() => NumWakes++;
    public void OnPoolSleep() => NumSleeps++;
    protected override void OnParentChanged() => NumReparents++;
}
