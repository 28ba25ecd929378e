namespace Kestrine.Game.UI.Animation;

/// <summary>Synchronises a looping animation with all others of the same length, whenever they were started.</summary>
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
