namespace Quillon.UI.Animation;

// The members name moments in the component's life: created, just before its first frame, each time it is enabled.
public enum CachingTriggers { WithActivation, OnAwake, OnStart, OnEnable }
public enum CreationTriggers { WithActivation, OnAwake, OnStart, OnEnable }
public enum ActivationTriggers { Never, OnAwake, OnStart, OnEnable }
public enum DisableBehaviours { None, Rewind, Skip }
public enum SequenceEventActions { PlayFromStart, PlayFromEnd, PlayForward, PlayBackwards }

/// <summary>When in a frame a sequence moves: before the late updates, or after them.</summary>
public enum UpdatePhases { Normal, Late }

public sealed class UIAnimSequencerSettings
{
    /// <summary>When the targets' own state is read.</summary>
    [Authored] public CachingTriggers Caching = CachingTriggers.OnAwake;
    /// <summary>When the sequence is built, if not by its first play.</summary>
    [Authored] public CreationTriggers Creation;
    /// <summary>When it plays from the start by itself.</summary>
    [Authored] public ActivationTriggers Activation = ActivationTriggers.OnEnable;
    [Authored] public DisableBehaviours DisableBehaviour;
    /// <summary>Playing activates the object first.</summary>
    [Authored] public bool ActivateOnBegin = true;
    [Authored] public bool DisableOnComplete;
    [Authored] public LoopSettings LoopSettings = new();
    /// <summary>Ignores the engine's time scale.</summary>
    [Authored] public bool IsIndependentUpdate;
    [Authored] public UpdatePhases UpdateType;
    [Authored] public float Delay;
    /// <summary>Frames that layout groups get to place the targets before anything is read or played.</summary>
    [Authored] public int LayoutGroupFrameDelay;
    /// <summary>The name under which it can be asked to play.</summary>
    [Authored] public string EventTag = "";

    /// <summary>Lets only other code play the sequencer. The sequence is built ahead, or when it is first played.</summary>
    public void PlayOnRequest(bool buildAhead)
    {
        Activation = ActivationTriggers.Never;
        Creation = buildAhead ? CreationTriggers.OnAwake : CreationTriggers.WithActivation;
        if (!buildAhead) Caching = CachingTriggers.WithActivation;
    }

    public EventList OnSequenceStart { get; } = new();
    public EventList OnSequenceComplete { get; } = new();
    public EventList OnSequenceRewind { get; } = new();
}
