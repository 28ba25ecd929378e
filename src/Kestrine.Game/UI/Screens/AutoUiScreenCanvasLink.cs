/*
 * Switches a component or animation on and off with the nearest screen above it that has its own
 * canvas. Targets come from the authored field at start or from the static methods, and each path
 * ends in EnsureParent, which subscribes to the screen's events. A link holds one component and
 * one animation, so setting another replaces it.
 */
namespace Kestrine.Game.UI.Screens;

/// <summary>
/// Disables a component or an endless animation while its screen is closed. Needed for screens with their own canvas, whose objects stay
/// active.
/// </summary>
public sealed class AutoUiScreenCanvasLink : Component
{
    public static bool Debug_ForceDisableAll;

    [Authored] Component? autoTarget = null;

    UIScreen? parent;
    Component? target;
    FlowMotion? flowMotion;
    bool pausedFlowMotion;

    public Component? Target => autoTarget;

    public static void EnsureAttachedToTarget(Component behaviour) =>
        behaviour.Object.AddMissingComponent<AutoUiScreenCanvasLink>().SetTarget(behaviour);

    public static void EnsureAttachedToFlowMotion(FlowMotion motion) =>
        motion.Object.AddMissingComponent<AutoUiScreenCanvasLink>().SetFlowMotion(motion);

    public void SetTarget(Component behaviour)
    {
        target = behaviour;
        EnsureParent();
    }

    public void SetFlowMotion(FlowMotion motion)
    {
        flowMotion = motion;
        EnsureParent();
    }

    protected override void OnStarted()
    {
        if (autoTarget)
            SetTarget(autoTarget);
    }

    void EnsureParent()
    {
        // Once a screen is found it is kept, so setting a second target doesn't subscribe twice.
        if (parent || Debug_ForceDisableAll) return;
        var screen = Object.GetInParents<UIScreen>(true);
        // Skips nested screens without a canvas. The search resumes at the parent object, since
        // the same object would yield the same screen again.
        while (screen && !screen.HasDisplayCanvas)
            screen = screen.Object.Parent is { } above && above ? above.GetInParents<UIScreen>(true) : null;
        if (!screen) return;
        parent = screen;
        screen.OnScreenEnter += OnEnter;
        screen.OnScreenClose += OnClose;
        // The screen may have opened or closed before this subscription, so its present state is
        // applied at once.
        if (screen.State is ScreenState.Inactive or ScreenState.TransitioningOut)
            OnClose(screen);
        else
            OnEnter(screen);
    }

    void OnEnter(UIScreen screen)
    {
        if (target)
            target.Enabled = true;
        if (!pausedFlowMotion || !flowMotion) return;
        flowMotion.Enabled = true;
        flowMotion.PlayForward();
    }

    void OnClose(UIScreen screen)
    {
        if (target)
            target.Enabled = false;
        // Only a playing animation is marked as paused, so OnEnter doesn't start one that never
        // ran.
        if (!flowMotion || !flowMotion.IsPlaying) return;
        pausedFlowMotion = true;
        flowMotion.Pause();
        flowMotion.Enabled = false;
    }

    protected override void OnDestroyed()
    {
        if (!parent) return;
        parent.OnScreenEnter -= OnEnter;
        parent.OnScreenClose -= OnClose;
    }
}
