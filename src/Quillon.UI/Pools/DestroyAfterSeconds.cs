namespace Quillon.UI.Pools;

/// <summary>Destroys its object once that has been active for so long in all. Pooled ones have <see cref="DestroyAfterTime"/>.</summary>
public sealed class DestroyAfterSeconds : Component
{
    /// <summary>Those that are left.</summary>
    [Authored] public float Seconds = 1;

    protected override void OnUpdate()
    {
        Seconds -= Time.Delta;
        if (Seconds <= 0) Object.Destroy();
    }
}
