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
        // One that is handed out is seen, also when somebody had deactivated it.
        if (active || !canvas)
            base.SetActive(active);
    }
}
