namespace Quillon.UI.Pools;

/// <summary>Hides a pooled object by disabling its canvas, which is much faster than deactivating everything on it.</summary>
public sealed class CanvasActivationPooledGameObject : PooledGameObject
{
    Canvas? canvas;

    protected override void OnCreated() => ReleaseOption = ReleaseOption.ForceNoReparent;

    public override void SetActive(bool active)
    {
        if (!canvas)
            canvas = Get<Canvas>();
        if (canvas)
            canvas.Enabled = active;
        // An instance that is taken from the pool must be visible, even if other code has deactivated it.
        if (active || !canvas)
            base.SetActive(active);
    }
}
