using System.Collections;

namespace Quillon.UI.Animation.Chains;

/// <summary>Plays steps one after another: a result, a reward, a lesson.</summary>
public class FlowChain : Component
{
    [Authored] List<BaseChainStep?> steps = [];
    [Authored] public SceneObject?[] ActivateOnPlay = [];
    [Authored] public SceneObject?[] DeactivateOnPlay = [];

    Routine? playingCoroutine;
    /// <summary>How often it was played.</summary>
    int runs;

    public EventList OnStart { get; } = new();
    public EventList OnFinish { get; } = new();
    public EventList OnPrepared { get; } = new();
    public List<BaseChainStep?> Steps => steps;
    public BaseChainStep? ActiveStep { get; private set; }
    public bool IsPlaying { get; private set; }

    /// <param name="skip">Waits for no input between the steps.</param>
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

    /// <summary>For a routine of the caller's, who alone can end it.</summary>
    public IEnumerator PlayCoroutine(bool skip = false) => PlaySteps(skip, isStoppable: false);

    /// <summary>Neither stopped nor played anew.</summary>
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
                    // Input that ended the play isn't an answer to the wait.
                    do yield return null;
                    while (step != null && !step.DidContinueInputOccur());
                    if (step == null) continue;
                }
                step.OnFinish.Invoke();
                // A new run that this began may be playing the step by now.
                if (run == runs) step.SetStep(BaseChainStep.PlaySteps.Finished);
            }
            if (IsStopped()) yield break;
            ActiveStep = null;
            OnFinish.Invoke();
        }
        finally
        {
            // Also when it is stopped, or a step fails: the chain can be played again. If it is already, that run goes on.
            if (run == runs || !IsPlaying) (playingCoroutine, ActiveStep, IsPlaying) = (null, null, false);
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
        (playingCoroutine, ActiveStep, IsPlaying) = (null, null, false);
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

    /// <summary>Skips each step as it comes, until one takes the skip over for all that it holds.</summary>
    public IEnumerator ForceSkipRoutine(BaseChainStep.SkipType skipType, float skipSpeed)
    {
        while (ActiveStep != null && ActiveStep.ActiveSkipSettings is null)
        {
            ActiveStep.Skip(new(skipType, skipSpeed));
            yield return null;
        }
    }
}

/// <summary>Another name for the same, which templates use.</summary>
public sealed class SequenceChain : FlowChain;
