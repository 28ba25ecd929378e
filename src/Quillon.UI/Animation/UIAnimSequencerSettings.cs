namespace Quillon.UI.Animation;

// OnAwake is the moment when the component is created, OnStart is just before its first frame, and OnEnable is each time it is enabled.
public enum CachingTriggers { WithActivation, OnAwake, OnStart, OnEnable }
public enum CreationTriggers { WithActivation, OnAwake, OnStart, OnEnable }
public enum ActivationTriggers { Never, OnAwake, OnStart, OnEnable }
public enum DisableBehaviours { None, Rewind, Skip }
public enum SequenceEventActions { PlayFromStart, PlayFromEnd, PlayForward, PlayBackwards }

/// <summary>Whether a sequence is updated before or after the late updates of a frame.</summary>
public enum UpdatePhases { Normal, Late }

public sealed class UIAnimSequencerSettings
{
    /// <summary>Determines when the targets' original state is read.</summary>
    [Authored] public CachingTriggers Caching = CachingTriggers.OnAwake;
    /// <summary>Determines when the sequence is built. If it is played earlier, it is built then.</summary>
    [Authored] public CreationTriggers Creation;
    /// <summary>Determines when the sequence starts to play by itself.</summary>
    [Authored] public ActivationTriggers Activation = ActivationTriggers.OnEnable;
    [Authored] public DisableBehaviours DisableBehaviour;
    /// <summary>Whether the object is activated before the sequence plays.</summary>
    [Authored] public bool ActivateOnBegin = true;
    [Authored] public bool DisableOnComplete;
    [Authored] public LoopSettings LoopSettings = new();
    /// <summary>Whether the sequence ignores the engine's time scale.</summary>
    [Authored] public bool IsIndependentUpdate;
    [Authored] public UpdatePhases UpdateType;
    [Authored] public float Delay;
    /// <summary>The number of frames to wait before the targets' state is read, so that layout groups can place the targets.</summary>
    [Authored] public int LayoutGroupFrameDelay;
    /// <summary>The tag through which events can play the sequencer.</summary>
    [Authored] public string EventTag = "";

    /// <summary>Keeps the sequencer from playing by itself, since other code plays it.</summary>
    /// <param name="buildAhead">Whether the sequence is built in advance, and not only when it is first played.</param>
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
