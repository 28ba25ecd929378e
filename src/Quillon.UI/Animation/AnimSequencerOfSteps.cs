/*
 * Turns a list of authored steps into one tween sequence, and ties caching, building and playing
 * to the component's life cycle. Cache fills resetMap with actions that restore the targets;
 * Create fills preparationMap, inserts the steps' tweens and leaves the sequence paused for the
 * base class to play. Create caches first if necessary, so playing needs no earlier call. Clean
 * drops all of this, and the next play builds it again.
 */
using System.Collections;

namespace Quillon.UI.Animation;

/// <summary>A sequencer whose steps are all of one type.</summary>
public class AnimSequencer<T> : AnimSequencer where T : AnimSequencerStep
{
    // The first step begins this many seconds after the sequence, so that callbacks at the sequence's start are called before it.
    const float FirstStep = 0.001f;

    [Authored] public List<T> Steps = [];

    readonly ObjectActionMap resetMap = new(), preparationMap = new();

    /// <summary>
    /// Works out the lengths without building a sequence: Place stores each step's times, and the
    /// latest finish gives the length of one loop.
    /// </summary>
    protected override void OnValidate()
    {
        durationOneLoop = 0;
        duration = 0;
        float time = 0, stride = 0;
        var problems = new List<UIAnimAction.ValidationResult>();
        foreach (var step in Steps)
        {
            step.Initialise();
            durationOneLoop = Math.Max(durationOneLoop, step.Place(ref time, ref stride));
            foreach (var action in step.Actions) action.ValidateAction(problems);
        }
        // The delay passes once, not per loop, so it is added after multiplying: a loop of 2
        // seconds played 3 times with a delay of 0.5 gives 6.5 in all, and 2.5 for one loop.
        duration = durationOneLoop * LoopFactor;
        duration += Settings.Delay;
        durationOneLoop += Settings.Delay;
        foreach (var problem in problems)
            if (problem.Severity != UIAnimAction.Severities.Message) EngineLog.Warning($"{Name}: {problem.Title} {problem.Message}");
    }

    bool HasLayoutFrameDelay => Settings.LayoutGroupFrameDelay >= 1;

    /// <summary>The number of loops that the duration includes. Endless loops count as ten.</summary>
    int LoopFactor => Settings.LoopSettings switch
    {
        { Enabled: true, LoopCount: -1 } => 10,
        { Enabled: true, LoopCount: var count } => Math.Max(count, 1),
        _ => 1,
    };

    public override void Cache(bool force)
    {
        if (isCached && !force) return;
        if (!HasLayoutFrameDelay) CacheNow();
        else AfterLayout(force ? CacheNow : CacheOnce);
    }

    /// <summary>Caches the targets, unless they have been cached since the wait for the layout began.</summary>
    void CacheOnce()
    {
        if (!isCached) CacheNow();
    }

    /// <summary>
    /// Links all steps to this sequencer before the first one is cached. Emptying the map makes a
    /// forced call replace the stored state instead of adding to it.
    /// </summary>
    void CacheNow()
    {
        foreach (var step in Steps)
        {
            step.Initialise();
            step.Sequencer = this;
        }
        resetMap.Clear();
        foreach (var step in Steps) step.Cache(resetMap);
        isCached = true;
    }

    void AfterLayout(Action action)
    {
        StartRoutine(Wait());

        IEnumerator Wait()
        {
            for (var i = 0; i <= Settings.LayoutGroupFrameDelay; i++) yield return null;
            action();
        }
    }

    public override void Create(bool invokeReset)
    {
        // Caches at once even if a layout delay is set, because Begin needs the sequence as soon
        // as this method returns. A CacheOnce that is still waiting then does nothing.
        if (!isCached) CacheNow();
        Sequence?.Kill();
        isCreated = false;

        var sequence = Tweens.Sequence();
        sequence.SetOwner(this).Pause();
        // The sequence must outlive its end, since later plays restart or rewind the same one.
        sequence.KillAtEnd = false;
        sequence.Unscaled = Settings.IsIndependentUpdate;
        sequence.IsLate = Settings.UpdateType == UpdatePhases.Late;
        // Removing it first keeps a rebuild from adding the handler twice, and drops it if the
        // setting has been turned off.
        Settings.OnSequenceComplete.Remove(Deactivate);
        if (Settings.DisableOnComplete) Settings.OnSequenceComplete.Add(Deactivate);
        sequence.OnStart(Settings.OnSequenceStart.Invoke).OnComplete(Settings.OnSequenceComplete.Invoke)
            .OnRewind(Settings.OnSequenceRewind.Invoke);
        Sequence = sequence;

        preparationMap.Clear();
        foreach (var step in Steps) step.Prepare(preparationMap);
        preparationMap.PrependActions(sequence);

        duration = 0;
        // The time is where the current group starts, the stride its longest step. With a step of
        // 1 second, a joined one with delay 0.5 and duration 1, and an appended one of 2 seconds,
        // the groups start at 0.001 and 1.501, and the duration becomes 3.501.
        float time = FirstStep, stride = 0;
        foreach (var step in Steps)
        {
            step.Perform(sequence, ref time, ref stride);
            if (step.Flow == FlowTypes.Independent) duration = Math.Max(duration, step.Delay + step.Duration);
        }
        duration = Math.Max(duration, time + stride);
        // Steps with nothing but callbacks also take time. Without this delay, the sequence would end before the duration for which callers
        // wait.
        if (sequence.Duration < duration) sequence.AppendDelay(duration - sequence.Duration);
        durationOneLoop = duration + Settings.Delay;
        if (Settings.LoopSettings is { Enabled: true, LoopCount: -1 or >= 2 } loops) sequence.SetLoops(loops.LoopCount, loops.LoopType);
        // With 3 loops and a delay of 0.5, a duration of 3.501 becomes 11.003.
        duration = duration * LoopFactor + Settings.Delay;
        sequence.SetDelay(Settings.Delay);

        if (invokeReset) resetMap.InvokeActions();
        isCreated = true;
    }

    void Deactivate() => Object.Active = false;

    public override void Prepare() => preparationMap.InvokeActions();

    public virtual void RestoreToOriginalState()
    {
        if (isCreated) resetMap.InvokeActions();
    }

    public override void Clean()
    {
        if (Sequence is null) return;
        // The actions must run before the map is cleared, or the targets would keep their animated
        // state.
        resetMap.InvokeActions();
        resetMap.Clear();
        preparationMap.Clear();
        isCached = false;
        isCreated = false;
        isSkipped = false;
        Sequence.Kill();
        Sequence = null;
    }

    // Life cycle

    protected override void OnCreated() => Reach(CachingTriggers.OnAwake, CreationTriggers.OnAwake, ActivationTriggers.OnAwake);
    protected override void OnStarted() => Reach(CachingTriggers.OnStart, CreationTriggers.OnStart, ActivationTriggers.OnStart);

    protected override void OnEnabled()
    {
        Listen();
        Reach(CachingTriggers.OnEnable, CreationTriggers.OnEnable, ActivationTriggers.OnEnable);
    }

    void Reach(CachingTriggers caching, CreationTriggers creation, ActivationTriggers activation)
    {
        if (Settings.Caching == caching) Cache(false);
        if (Settings.Creation == creation)
        {
            if (HasLayoutFrameDelay) AfterLayout(CreateAhead);
            else CreateAhead();
        }
        if (Settings.Activation != activation) return;
        // PlayFromStart would complete a running sequence and call its callbacks, so here one that
        // is already playing is left alone.
        if (HasLayoutFrameDelay) AfterLayout(PlayFromStart);
        else if (!IsPlaying) PlayFromStart();
    }

    /// <summary>Builds the sequence, unless it exists already: building it again would stop it if it is playing.</summary>
    void CreateAhead()
    {
        if (!isCreated) Create(true);
    }

    protected override void OnDisabled()
    {
        // Skipping must come before the pause below, because Skip does nothing unless the sequence
        // is playing.
        if (isCreated && Settings.DisableBehaviour == DisableBehaviours.Skip) Skip();
        if (isCreated && Settings.DisableBehaviour == DisableBehaviours.Rewind) Rewind(true);
        StopListening();
        Sequence?.Pause();
    }

    /// <summary>
    /// Unlike Clean, this doesn't run the reset actions.
    /// </summary>
    protected override void OnDestroyed()
    {
        Settings.OnSequenceComplete.Clear();
        Settings.OnSequenceRewind.Clear();
        Settings.OnSequenceStart.Clear();
        if (Sequence is null) return;
        Sequence.Kill();
        Sequence = null;
        foreach (var step in Steps) step.OnDestroy();
    }
}
