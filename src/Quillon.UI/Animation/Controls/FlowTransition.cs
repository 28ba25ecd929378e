using System.Collections;
using Quillon.UI.Animation.Chains;

namespace Quillon.UI.Animation.Controls;

/// <summary>Shows and hides its object with a fade, one or two sequencers, or chains.</summary>
public class FlowTransition : Component
{
    public enum TransitionTypes { None, Fade, FlowMotion, FlowMotionYoyo, FlowChain }

    [Authored] bool transitionInOnEnable = true;
    [Authored] bool suspendInputDuringTransition = true;
    /// <summary>Whether the animations are built in advance, and not only when they are first played.</summary>
    [Authored] bool autoCreate = false;
    [Authored] TransitionTypes transitionType = default;
    /// <summary>The group that fades. By default, the one on the same object.</summary>
    [Authored] CanvasGroup? canvasGroup = null;
    [Authored] float fadeInDuration = 0.5f, fadeOutDuration = 0.5f;
    [Authored] AnimSequencer? transitionIn = null, transitionOut = null;
    /// <summary>The animation that is played forwards to show the object, and backwards to hide it.</summary>
    [Authored] AnimSequencer? transition = null;
    [Authored] FlowChain? chainIn = null, chainOut = null;

    Routine? running;

    public EventList transitionInComplete { get; } = new();
    public EventList transitionOutComplete { get; } = new();
    public bool IsTransitionActive { get; private set; }
    /// <summary>Whether the object is shown or being shown. Stays true if other code deactivates the object.</summary>
    public bool IsActive { get; private set; }

    public void SetActive(bool active)
    {
        // If other code has deactivated the object, it counts as hidden, so that it can be shown again.
        if (active == (IsActive && Object.Active)) return;
        if (active) TransitionIn();
        else TransitionOut();
    }

    public virtual void TransitionIn()
    {
        var wasOut = !IsActive;
        IsActive = true;
        if (wasOut && transitionType == TransitionTypes.FlowMotion) SkipToEnd(transitionOut, OnTransitionOutComplete);
        IsTransitionActive = true;
        IsActive = true;
        Object.Active = true;
        Run(Enter(), OnTransitionInComplete);
    }

    public virtual void TransitionOut()
    {
        if (IsActive && transitionType == TransitionTypes.FlowMotion) SkipToEnd(transitionIn, OnTransitionInComplete);
        if (IsActive && transitionType == TransitionTypes.FlowMotionYoyo) SkipToEnd(transition, OnTransitionInComplete);
        IsActive = false;
        Run(Leave(), OnTransitionOutComplete);
    }

    /// <summary>Completes the opposite transition before the next one begins, and notifies its listeners.</summary>
    void SkipToEnd(AnimSequencer? motion, Action complete)
    {
        if (!IsTransitionActive || motion == null) return;
        running?.Stop();
        motion.Skip();
        complete();
    }

    void Run(IEnumerator steps, Action complete)
    {
        if (!Enum.IsDefined(transitionType)) throw new NotSupportedException($"TransitionType: '{transitionType}' not Implemented");
        running?.Stop();
        IsTransitionActive = true;
        SetInteractable(false);
        // The routine doesn't belong to the object: if the object is deactivated meanwhile, the transition must still complete.
        var routine = Routine.Start(RunToEnd());
        // If the transition has ended at once, its listeners may already have started the next one.
        if (!routine.IsDone) running = routine;

        IEnumerator RunToEnd()
        {
            yield return steps;
            if (!IsDestroyed) complete();
        }
    }

    IEnumerator Enter()
    {
        switch (transitionType)
        {
            case TransitionTypes.Fade when canvasGroup != null:
                canvasGroup.Alpha = 0;
                yield return Fade(1, fadeInDuration);
                break;
            case TransitionTypes.FlowMotion when transitionIn != null:
                if (transitionOut != null) transitionOut.Skip();
                yield return transitionIn.PlayCoroutine(SequenceEventActions.PlayFromStart);
                break;
            case TransitionTypes.FlowMotionYoyo when transition != null:
                if (transition.IsPlaying) transition.Rewind(true);
                yield return transition.PlayCoroutine(SequenceEventActions.PlayForward);
                break;
            case TransitionTypes.FlowChain when chainIn != null:
                yield return Play(chainIn, chainOut);
                break;
        }
    }

    IEnumerator Leave()
    {
        switch (transitionType)
        {
            case TransitionTypes.Fade when canvasGroup != null:
                yield return Fade(0, fadeOutDuration);
                break;
            case TransitionTypes.FlowMotion when transitionOut != null:
                if (transitionIn != null) transitionIn.Skip();
                yield return transitionOut.PlayCoroutine(SequenceEventActions.PlayFromStart);
                break;
            case TransitionTypes.FlowMotionYoyo when transition != null:
                transition.Skip();
                yield return transition.PlayCoroutine(SequenceEventActions.PlayBackwards);
                break;
            case TransitionTypes.FlowChain when chainOut != null:
                yield return Play(chainOut, chainIn);
                break;
        }
    }

    /// <summary>
    /// Plays a chain to its end. If it is already playing, only waits for its end. The opposite chain is stopped, since its later steps
    /// would undo what this one does.
    /// </summary>
    static IEnumerator Play(FlowChain chain, FlowChain? opposite)
    {
        if (opposite != null && opposite != chain) opposite.Stop();
        chain.Play();
        while (chain != null && chain.IsPlaying) yield return null;
    }

    IEnumerator Fade(float alpha, float duration)
    {
        var tween = Tweens.To(() => canvasGroup!.Alpha, a => canvasGroup!.Alpha = a, alpha, duration).SetOwner(this);
        // If the opposite transition interrupts this one, two fades would change the alpha at the same time.
        try { yield return tween; }
        finally { tween.Kill(); }
    }

    protected virtual void OnTransitionInComplete()
    {
        IsTransitionActive = false;
        SetInteractable(true);
        transitionInComplete.Invoke();
    }

    protected virtual void OnTransitionOutComplete()
    {
        IsTransitionActive = false;
        transitionOutComplete.Invoke();
        // A listener may have shown the object again.
        if (IsActive) return;
        SetInteractable(true);
        Object.Active = false;
    }

    void SetInteractable(bool interactable)
    {
        if (suspendInputDuringTransition && canvasGroup != null) canvasGroup.Interactable = interactable;
    }

    protected override void OnCreated()
    {
        if (!autoCreate) return;
        AnimSequencer?[] played = transitionType switch
        {
            TransitionTypes.FlowMotion => [transitionIn, transitionOut],
            TransitionTypes.FlowMotionYoyo => [transition],
            _ => [],
        };
        foreach (var sequencer in played) if (sequencer != null) sequencer.Create(true);
    }

    protected override void OnEnabled()
    {
        if (transitionInOnEnable && !IsTransitionActive) TransitionIn();
    }

    protected override void OnValidate()
    {
        if (canvasGroup == null) canvasGroup = Get<CanvasGroup>();
        var problem = transitionType switch
        {
            TransitionTypes.FlowMotionYoyo when transition == null => $"No FlowMotion set for {Name} solo transition.",
            TransitionTypes.FlowMotion when transitionIn == null || transitionOut == null => $"No FlowMotion set for {Name} transition.",
            TransitionTypes.FlowChain when chainIn == null || chainOut == null => $"No FlowChain set for {Name} transition.",
            _ => null,
        };
        if (problem is null) return;
        EngineLog.Warning(problem + " Reverting TransitionType to None.");
        transitionType = TransitionTypes.None;
    }
}
