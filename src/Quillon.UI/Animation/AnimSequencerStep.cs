namespace Quillon.UI.Animation;

public enum FlowTypes
{
    /// <summary>After all steps before it.</summary>
    Append,
    /// <summary>Together with the step before it.</summary>
    Join,
    /// <summary>From the start of the sequence.</summary>
    Independent,
}

/// <summary>A stretch of a sequencer's time in which actions work on one object.</summary>
public class AnimSequencerStep
{
    [Authored] public string Name = "Target";
    [Authored] public SceneObject? Target;
    [Authored] public FlowTypes Flow;
    [Authored] public float Delay;
    [Authored] public float Duration = 1;
    [Authored] public LoopSettings LoopSettings = new();
    /// <summary>Used by step types that accept any kind of action.</summary>
    [Authored] protected List<UIAnimAction> actions = [];
    // Worked out once, when the template is checked, and taken along by copies.
    [Authored] float time, totalDuration;

    /// <summary>Refilled by steps that have a field for each kind of action.</summary>
    protected readonly List<UIAnimAction> nonSerializedActions = [];

    public AnimSequencer? Sequencer { get; internal set; }
    public TransformHelper TargetTransform { get; private set; } = new(null);

    public float Time => time;
    public float StartTime => time + Delay;
    public float LoopTime => time + Delay + Duration;
    public float FinishTime => time + totalDuration;
    public float TotalDuration => totalDuration;
    public List<UIAnimAction> Actions => UseSerializedReferenceFields() ? actions : nonSerializedActions;

    protected virtual bool UseSerializedReferenceFields() => false;

    public virtual void Initialise()
    {
        foreach (var action in Actions) action.Initialise(this);
    }

    public virtual void Cache(ObjectActionMap resetMap)
    {
        TargetTransform = new(Target);
        foreach (var action in Actions) action.Cache(resetMap);
    }

    public virtual void Prepare(ObjectActionMap preparationMap)
    {
        foreach (var action in Actions) action.Prepare(preparationMap);
    }

    /// <summary>Adds the step to a sequence and moves time and stride on, as <see cref="UpdateTiming"/> does.</summary>
    public virtual void Perform(TweenSequence sequence, ref float groupTime, ref float stride)
    {
        var length = UpdateTiming(ref groupTime, ref stride);
        var start = Flow == FlowTypes.Independent ? 0 : groupTime;
        foreach (var action in Actions)
        {
            action.Perform(start, sequence);
            if (action is ICustomActionStartAction starting) sequence.InsertCallback(start + Delay, starting.StartAction);
            if (action is ICustomActionCompleteAction completing) sequence.InsertCallback(start + length, completing.CompleteAction);
        }
    }

    /// <summary>
    /// The step's length. The group time is where the current group of steps starts, stride the length of the longest step in it.
    /// </summary>
    public virtual float UpdateTiming(ref float groupTime, ref float stride)
    {
        if (Flow == FlowTypes.Append)
        {
            groupTime += stride;
            stride = 0;
        }
        var length = Delay + Duration;
        if (LoopSettings is { Enabled: true, LoopCount: > 1 }) length += Duration * (LoopSettings.LoopCount - 1);
        if (Flow != FlowTypes.Independent) stride = Math.Max(stride, length);
        return length;
    }

    public virtual void OnDestroy()
    {
        foreach (var action in Actions) action.OnDestroy();
    }

    /// <summary>Stores the step's start, from which actions see which of them comes first. Returns the step's end.</summary>
    internal float Place(ref float groupTime, ref float stride)
    {
        totalDuration = UpdateTiming(ref groupTime, ref stride);
        time = Flow == FlowTypes.Independent ? 0 : groupTime;
        return FinishTime;
    }
}
