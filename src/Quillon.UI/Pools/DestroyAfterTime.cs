namespace Quillon.UI.Pools;

/// <summary>Removes its object some time after it has appeared. A pooled object is returned to its pool, any other is destroyed.</summary>
public sealed class DestroyAfterTime : Component
{
    /// <summary>The time until the object is destroyed or released, in seconds.</summary>
    [Authored] float destroyInSeconds = 1.5f;
    /// <summary>Whether a pooled object loses this component when it is released, so that its next use isn't limited in time.</summary>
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
