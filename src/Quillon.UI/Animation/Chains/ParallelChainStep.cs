using System.Collections;

namespace Quillon.UI.Animation.Chains;

/// <summary>Starts its child steps together, or each a little after the previous one. It ends when all of them have ended.</summary>
public sealed class ParallelChainStep : MultiChainStep
{
    /// <summary>Shorthand for an <see cref="interStepWait"/> of this many seconds.</summary>
    [Authored] float staggerDelay = 0;
    /// <summary>Each step is played faster than the previous one by this factor. The waits are shortened by the same factor.</summary>
    [Authored] float hasteMultiplier = 1;
    [Authored] ConfigurableWaiter interStepWait = new();
    [Authored] bool interStepWaitBeforeFirst = false;

    public bool IsInterStepWaiting { get; private set; }

    protected override void OnValidate()
    {
        if (staggerDelay > 0)
        {
            interStepWait = ConfigurableWaiter.After(staggerDelay);
            staggerDelay = 0;
        }
        base.OnValidate();
    }

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        Begin(skipSettings);
        IsInterStepWaiting = false;
        var started = new List<BaseChainStep>();
        foreach (var step in Present.ToArray())
        {
            if (interStepWait.AwaitInput && (started.Count > 0 || interStepWaitBeforeFirst) && !IsSkipped)
            {
                IsInterStepWaiting = true;
                interStepWait.StartWait();
                do yield return null;
                while (!IsSkipped && !interStepWait.DidContinueInputOccur(Time.Delta * speed));
                interStepWait.EndWait();
                IsInterStepWaiting = false;
            }
            if (step == null) continue;
            step.SetStep(PlaySteps.Playing);
            started.Add(step);
            StartRoutine(PlayChild(step, speed));
            speed *= hasteMultiplier;
        }

        // All steps are checked in each frame: a short one mustn't wait for a longer one before it.
        for (started.RemoveAll(TryFinish); started.Count > 0; started.RemoveAll(TryFinish)) yield return null;
        IsSkipped = false;
        IsActive = false;
    }

    IEnumerator PlayChild(BaseChainStep step, float speed)
    {
        step.IsActive = true;
        try
        {
            step.OnStart.Invoke();
            yield return step.Play(activeSkipSettings, speed);
        }
        finally
        {
            // Reset even if the step fails: otherwise, the whole group would wait for it forever.
            if (step != null) step.IsActive = false;
        }
    }

    static bool TryFinish(BaseChainStep step)
    {
        if (step == null || step.CurrentStep == PlaySteps.Finished) return true;
        if (!step.IsActive && step.CurrentStep == PlaySteps.Playing) step.SetStep(PlaySteps.Waiting);
        if (step.CurrentStep != PlaySteps.Waiting || !step.DidContinueInputOccur()) return false;
        step.OnFinish.Invoke();
        step.SetStep(PlaySteps.Finished);
        return true;
    }

    public override void ContinueEvent()
    {
        base.ContinueEvent();
        interStepWait.ContinueEvent();
    }

    public override bool TryFindSkippableStep(out BaseChainStep? skippableStep)
    {
        if (base.TryFindSkippableStep(out skippableStep)) return true;
        foreach (var step in Present) if (step.TryFindSkippableStep(out skippableStep)) return true;
        return false;
    }

    /// <summary>Returns the seconds until the last step starts, plus one more wait.</summary>
    public float GetTotalStaggerDelay()
    {
        float total = 0, delay = interStepWait.Delay;
        foreach (var _ in Present)
        {
            total += delay;
            delay /= hasteMultiplier;
        }
        return total;
    }
}
