using System.Collections;

namespace Quillon.UI.Animation.Chains;

/// <summary>Plays steps one after another: a result, a reward, a lesson.</summary>
public class FlowChain : Component
{
    [Authored] List<BaseChainStep?> steps = [];
    [Authored] public SceneObject?[] ActivateOnPlay = [];
    [Authored] public SceneObject?[] DeactivateOnPlay = [];

    Routine? playingCoroutine;
    /// <summary>Number of plays so far. From it, a play notices that a newer one has begun.</summary>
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
        // A chain of steps without length is over by now, and any step may have stopped it.
        if (IsInForce(run)) playingCoroutine = routine;
        else StopRoutine(routine);
    }

    /// <summary>Plays the chain in the caller's own routine, which <see cref="Stop"/> doesn't end.</summary>
    public IEnumerator PlayCoroutine(bool skip = false) => PlaySteps(skip, isStoppable: false);

    /// <summary>Whether this play has neither been stopped nor replaced by a newer one.</summary>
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
                    // Input that skipped the step mustn't end the wait as well.
                    do yield return null;
                    while (step != null && !step.DidContinueInputOccur());
                    if (step == null) continue;
                }

                step.OnFinish.Invoke();
                // A listener may have started a new play, in which this step may already be playing.
                if (run == runs) step.SetStep(BaseChainStep.PlaySteps.Finished);
            }

            if (IsStopped()) yield break;
            ActiveStep = null;
            OnFinish.Invoke();
        }
        finally
        {
            // Also after a stop or a failed step, so that the chain can be played again. If a new play has already begun, it goes on.
            if (run == runs || !IsPlaying) EndPlay();
        }
    }

    /// <summary>The first step is prepared last: where steps share targets, its start state is seen.</summary>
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

    /// <summary>Skips step after step, until one with child steps takes over the skip for all of them.</summary>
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
