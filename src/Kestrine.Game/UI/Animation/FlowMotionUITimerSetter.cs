namespace Kestrine.Game.UI.Animation;

/// <summary>Keeps a loop in step with all others of its length, whenever each of them began:
/// what glows on one screen breathes together.</summary>
public sealed class FlowMotionUITimerSetter : Component
{
    [Authored] FlowMotion? target = null;

    [Inject]
    void OnInject()
    {
        if (target) target.Settings.IsIndependentUpdate = true;
    }

    protected override void OnUpdate()
    {
        if (target && target.Enabled && target.IsPlaying) target.SetPosition(UITimers.GlobalTimer);
    }
}
