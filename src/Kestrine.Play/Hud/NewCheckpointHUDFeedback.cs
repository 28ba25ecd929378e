namespace Kestrine.Play.Hud;

/// <summary>The effect that is shown where a checkpoint's flag was collected.</summary>
public sealed class NewCheckpointHUDFeedback : Component
{
    [Inject] readonly GameCanvas gameCanvas = null!;

    [Authored] FlowMotion animation = null!;
    [Authored] UIRect visuals = null!;

    protected override void OnCreated()
    {
        animation.Create(invokeReset: false);
        animation.Prepare();
    }

    public void Play(Vector3 screenPosition)
    {
        Object.Active = true;
        visuals.Object.Position = gameCanvas.ScreenToWorldPoint(screenPosition);
        animation.PlayFromStart();
    }

    protected override void OnUpdate()
    {
        if (!animation.IsPlaying) Object.Active = false;
    }
}
