namespace Quillon.UI.Pools;

/// <summary>
/// Destroys its object after it has been active for some seconds in total. For pooled objects, use <see cref="DestroyAfterTime"/>.
/// </summary>
public sealed class DestroyAfterSeconds : Component
{
    /// <summary>The remaining time in seconds.</summary>
    [Authored] public float Seconds = 1;

    protected override void OnUpdate()
    {
        Seconds -= Time.Delta;
        if (Seconds <= 0) Object.Destroy();
    }
}
