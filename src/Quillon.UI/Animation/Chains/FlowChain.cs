using System.Collections;

namespace Quillon.UI.Animation.Chains;

/// <summary>Plays steps one after another: a result, a reward, a lesson.</summary>
public class FlowChain : Component
{
    [Authored] List<BaseChainStep?> steps = [];
    [Authored] public SceneObject?[] ActivateOnPlay = [];
    [Authored] public SceneObject?[] DeactivateOnPlay = [];

    Routine? playingCoroutine;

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
        var routine = StartRoutine(PlayCoroutine(skip));
        // A chain of steps without length is over by now.
        if (IsPlaying) playingCoroutine = routine;
    }

    public IEnumerator PlayCoroutine(bool skip = false)
    {
        if (IsPlaying) yield break;
        IsPlaying = true;
        try
        {
            ChainInput.Switch(ActivateOnPlay, DeactivateOnPlay);
            OnStart.Invoke();
            PrepareSteps();
            OnPrepared.Invoke();
            for (var i = 0; i < steps.Count; i++)
            {
                if (steps[i] is not { } step || step == null) continue;
                ActiveStep = step;
                step.OnStart.Invoke();
                step.SetStep(BaseChainStep.PlaySteps.Playing);
                yield return step.Play(null, 1);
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
                step.SetStep(BaseChainStep.PlaySteps.Finished);
            }
            ActiveStep = null;
            OnFinish.Invoke();
        }
        finally
        {
            // Also when it is stopped, or a step fails: the chain can be played again.
            (playingCoroutine, ActiveStep, IsPlaying) = (null, null, false);
        }
    }

    /// <summary>The first step is prepared last: where steps share targets, its start state is seen.</summary>
    void PrepareSteps()
    {
        foreach (var step in steps)
        {
            if (step == null) continue;
            step.SetStep(BaseChainStep.PlaySteps.Creating);
            step.Create();
        }
        for (var i = steps.Count - 1; i >= 0; i--)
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
