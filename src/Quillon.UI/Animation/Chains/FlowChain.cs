using System.Collections;

namespace Quillon.UI.Animation.Chains;

/// <summary>Plays steps one after another, for a result, a reward or a tutorial, for example.</summary>
public class FlowChain : Component
{
    [Authored] List<BaseChainStep?> steps = [];
    [Authored] public SceneObject?[] ActivateOnPlay = [];
    [Authored] public SceneObject?[] DeactivateOnPlay = [];

    Routine? playingCoroutine;
    /// <summary>The number of runs so far. A run compares it to notice that a newer run has begun.</summary>
    int runs;

    public EventList OnStart { get; } = new();
    public EventList OnFinish { get; } = new();
    public EventList OnPrepared { get; } = new();
    public List<BaseChainStep?> Steps => steps;
    public BaseChainStep? ActiveStep { get; private set; }
    public bool IsPlaying { get; private set; }

    /// <param name="skip">Whether to continue without waiting for input between the steps.</param>
    public void Play(bool skip = false)
    {
        if (IsPlaying) return;
        Object.Active = true;
        if (!Object.ActiveInHierarchy) return;
        var run = runs + 1;
        var routine = StartRoutine(PlaySteps(skip, isStoppable: true));
        // The chain may already have ended: its steps may take no time, or one of them may have stopped it.
        if (IsInForce(run)) playingCoroutine = routine;
        else StopRoutine(routine);
    }

    /// <summary>Plays the chain in the caller's own routine, which <see cref="Stop"/> doesn't end.</summary>
    public IEnumerator PlayCoroutine(bool skip = false) => PlaySteps(skip, isStoppable: false);

    /// <summary>Whether the run with this number has neither been stopped nor replaced by a newer run.</summary>
    bool IsInForce(int run) => IsPlaying && run == runs;

    IEnumerator PlaySteps(bool skip, bool isStoppable)
    {
        if (IsPlaying) yield break;
        IsPlaying = true;
        var run = ++runs;
        bool IsStopped() => isStoppable && !IsInForce(run);

        try
        {
            ChainInput.Switch(ActivateOnPlay, DeactivateOnPlay);
            OnStart.Invoke();
            if (!IsStopped()) PrepareSteps(IsStopped);
            if (!IsStopped()) OnPrepared.Invoke();

            for (var i = 0; i < steps.Count && !IsStopped(); i++)
            {
                if (steps[i] is not { } step || step == null) continue;
                ActiveStep = step;
                step.OnStart.Invoke();
                if (IsStopped()) break;

                step.SetStep(BaseChainStep.PlaySteps.Playing);
                yield return step.Play(null, 1);
                if (IsStopped()) break;
                if (step == null) continue;

                step.SetStep(BaseChainStep.PlaySteps.Waiting);
                if (step.AwaitInput && !skip)
                {
                    // The input that skipped the step mustn't also end the wait.
                    do yield return null;
                    while (step != null && !step.DidContinueInputOccur());
                    if (step == null) continue;
                }

                step.OnFinish.Invoke();
                // A listener may have started a new run, in which this step may already be playing.
                if (run == runs) step.SetStep(BaseChainStep.PlaySteps.Finished);
            }

            if (IsStopped()) yield break;
            ActiveStep = null;
            OnFinish.Invoke();
        }
        finally
        {
            // Runs even after a stop or a failed step, so that the chain can be played again. But a new run that has already begun isn't
            // ended.
            if (run == runs || !IsPlaying) EndPlay();
        }
    }

    /// <summary>
    /// Creates all steps, and prepares them from the last to the first: if several have the same target, the target then shows the first
    /// one's start state.
    /// </summary>
    void PrepareSteps(Func<bool> isStopped)
    {
        foreach (var step in steps)
        {
            if (step == null) continue;
            step.SetStep(BaseChainStep.PlaySteps.Creating);
            step.Create();
        }
        for (var i = steps.Count - 1; i >= 0 && !isStopped(); i--)
        {
            if (steps[i] is not { } step || step == null) continue;
            step.SetStep(BaseChainStep.PlaySteps.Preparing);
            step.Prepare();
            step.OnPrepared.Invoke();
        }
    }

    public void Stop()
    {
        if (!IsPlaying) return;
        StopRoutine(playingCoroutine);
        EndPlay();
    }

    void EndPlay()
    {
        playingCoroutine = null;
        ActiveStep = null;
        IsPlaying = false;
    }

    public void Reset()
    {
        Stop();
        foreach (var step in steps) if (step != null) step.Reset();
    }

    public void PreCache()
    {
        foreach (var step in steps) if (step != null) step.Create();
    }

    protected override void OnUpdate()
    {
        if (IsPlaying && ActiveStep != null && ActiveStep.TryFindSkippableStep(out var step) && step!.DidSkipInputOccur()) step.Skip(null);
    }

    protected override void OnDisabled() => Stop();

    public void ForceSkipImmediate() => ForceSkip(BaseChainStep.SkipType.Immediate, 0);
    public void ForceSkipFastForward(float speed) => ForceSkip(BaseChainStep.SkipType.FastForward, speed);
    public void ForceSkip(BaseChainStep.SkipType skipType, float skipSpeed) => StartRoutine(ForceSkipRoutine(skipType, skipSpeed));

    /// <summary>Skips one step after another, up to the first step with child steps. That step then skips all of its children.</summary>
    public IEnumerator ForceSkipRoutine(BaseChainStep.SkipType skipType, float skipSpeed)
    {
        while (ActiveStep != null && ActiveStep.ActiveSkipSettings is null)
        {
            ActiveStep.Skip(new(skipType, skipSpeed));
            yield return null;
        }
    }
}

/// <summary>Alias of <see cref="FlowChain"/>, used by templates.</summary>
public sealed class SequenceChain : FlowChain;
