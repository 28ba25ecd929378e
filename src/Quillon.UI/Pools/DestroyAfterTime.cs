namespace Quillon.UI.Pools;

/// <summary>Takes its object away some time after it appeared: back to its pool, if it came from one.</summary>
public sealed class DestroyAfterTime : Component
{
    /// <summary>In seconds.</summary>
    [Authored] float destroyInSeconds = 1.5f;
    /// <summary>Whether this component is removed as well, so that the pooled object is released automatically only this once.</summary>
    [Authored] bool removeComponent = false;

    double releaseTime;

    public static DestroyAfterTime? Add(SceneObject? sceneObject, float time, bool removeComponent)
    {
        if (!sceneObject) return null;
        var timer = sceneObject.AddMissingComponent<DestroyAfterTime>();
        timer.destroyInSeconds = time;
        timer.removeComponent = removeComponent;
        timer.OnEnabled();
        return timer;
    }

    protected override void OnEnabled() => releaseTime = Time.Now + destroyInSeconds;

    protected override void OnUpdate()
    {
        if (Time.Now < releaseTime) return;
        if (Get<PooledGameObject>() is not { } pooled || !pooled)
        {
            Object.Destroy();
            return;
        }
        if (removeComponent)
            Destroy();
        pooled.Release();
    }
}
