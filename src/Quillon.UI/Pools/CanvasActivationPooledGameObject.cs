namespace Quillon.UI.Pools;

/// <summary>Hides a pooled object by its canvas, which is far cheaper than deactivating all that is on it.</summary>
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
        // An instance that is handed out must be visible, even if other code has deactivated it.
        if (active || !canvas)
            base.SetActive(active);
    }
}
