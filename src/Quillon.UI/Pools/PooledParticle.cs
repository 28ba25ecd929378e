namespace Quillon.UI.Pools;

/// <summary>Plays a particle effect when it is taken from its pool, and returns it when all particles have disappeared.</summary>
public class PooledParticle : Component, IPoolableGameObject
{
    ParticleSystem[] particles = [];

    /// <summary>
    /// Whether effects are returned to their pools immediately, without waiting for their particles to disappear. For debugging.
    /// </summary>
    public static bool StopAllForDebug { get; set; }

    [Authored] public bool AutoRelease { get; set; } = true;
    public SceneObject gameObject => Object;

    protected override void OnCreated()
    {
        particles = GetAllInChildren<ParticleSystem>();
        // The order is reversed, so that children start and stop before their parents.
        Array.Reverse(particles);
    }

    public void DisableAutoRelease() => AutoRelease = false;

    public virtual void OnPoolAwake()
    {
        foreach (var system in particles)
        {
            if (system && !system.IsPlaying) system.Play(withChildren: false);
        }
    }

    public virtual void OnPoolSleep() => AutoRelease = true;

    /// <summary>Stops emitting particles. Existing ones remain until they fade.</summary>
    public virtual void Stop()
    {
        AutoRelease = true;
        if (particles.Length == 0) Release();
        foreach (var system in particles)
        {
            if (system && system.IsPlaying) system.Stop(withChildren: false);
        }
    }

    protected override void OnLateUpdate()
    {
        if (!AutoRelease) return;
        foreach (var system in particles)
        {
            if (!StopAllForDebug && system && (system.IsPlaying || system.AliveCount > 0)) return;
        }
        Release();
    }

    /// <summary>Returns the effect to its pool. If it doesn't belong to one, it is destroyed.</summary>
    public virtual void Release()
    {
        if (Get<PooledGameObject>() is { } pooled && pooled) pooled.Release();
        else Object.Destroy();
    }
}
