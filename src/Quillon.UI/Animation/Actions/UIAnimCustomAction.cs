/*
 * Drives each authored component by a tween of its own, all starting at the step's time. Cache
 * lets the components store their values and registers their resets, Prepare hands them the step's
 * times and registers their start states, and Perform inserts the tweens and the optional
 * callbacks. Null entries are skipped in each of these passes.
 */
namespace Quillon.UI.Animation.Actions;

/// <summary>Plays any number of custom animations.</summary>
public sealed class UIAnimCustomAction : UIAnimAction
{
    const string CustomActionTag = "CustomAction";

    [Authored] EaseSettings ease = new();
    [Authored] UIAnimCustomActionComponent[] customActions = [];

    public void AddCustomAction(UIAnimCustomActionComponent component) => customActions = [.. customActions, component];

    public override void Cache(ObjectActionMap resetMap)
    {
        foreach (var component in customActions)
        {
            if (component == null) continue;
            component.CacheValues();
            Register(resetMap, CustomActionTag, component.ResetToCache, component);
        }
    }

    public override void Prepare(ObjectActionMap preparationMap)
    {
        foreach (var component in customActions)
        {
            if (component == null) continue;
            // The end time covers one pass only, without loops.
            component.SetupTimings(Step.StartTime, Step.StartTime + Step.Duration);
            Register(preparationMap, CustomActionTag, component.PrepareState, component);
        }
    }

    public override void Perform(float time, TweenSequence sequence)
    {
        foreach (var component in customActions)
        {
            if (component == null) continue;
            var progress = 0f;
            // The tween reads back what it last wrote. Each component has its own progress, since
            // the variable is declared inside the loop.
            var tween = Tweens.To(() => progress, value => component.PerformAction(progress = value), 1, Step.Duration);
            tween.StartValue = 0;
            SetStepSettings(tween, ease);
            var loops = Step.LoopSettings is { Enabled: true, LoopCount: >= 2 } settings ? settings.LoopCount : 1;
            if (component is ICustomActionStartAction starting) InsertCallback(time, sequence, starting.StartAction);
            // Completion waits for all loops: a step at 1 s that lasts 0.5 s and loops 3 times
            // completes at 2.5 s.
            if (component is ICustomActionCompleteAction completing)
                InsertCallback(time + Step.Duration * loops, sequence, completing.CompleteAction);
            sequence.Insert(time, tween);
        }
    }
}
