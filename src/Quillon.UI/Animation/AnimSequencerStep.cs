namespace Quillon.UI.Animation;

public enum FlowTypes
{
    /// <summary>The step starts after all steps before it have ended.</summary>
    Append,
    /// <summary>The step starts together with the previous one.</summary>
    Join,
    /// <summary>The step starts with the sequence.</summary>
    Independent,
}

/// <summary>A step of a sequencer: for a certain time, its actions change one object.</summary>
public class AnimSequencerStep
{
    [Authored] public string Name = "Target";
    [Authored] public SceneObject? Target;
    [Authored] public FlowTypes Flow;
    [Authored] public float Delay;
    [Authored] public float Duration = 1;
    [Authored] public LoopSettings LoopSettings = new();
    /// <summary>The actions of step types that accept any kind of action.</summary>
    [Authored] protected List<UIAnimAction> actions = [];
    // Calculated once, when the template is checked. Copies take over the values.
    [Authored] float time, totalDuration;

    /// <summary>The actions of step types that have a field for each kind of action. The list is filled from these fields.</summary>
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

    /// <summary>Adds the step to a sequence, and updates the group's time and stride as <see cref="UpdateTiming"/> does.</summary>
    public virtual void Perform(TweenSequence sequence, ref float time, ref float stride)
    {
        var length = UpdateTiming(ref time, ref stride);
        var start = Flow == FlowTypes.Independent ? 0 : time;
        foreach (var action in Actions)
        {
            action.Perform(start, sequence);
            if (action is ICustomActionStartAction starting) sequence.InsertCallback(start + Delay, starting.StartAction);
            if (action is ICustomActionCompleteAction completing) sequence.InsertCallback(start + length, completing.CompleteAction);
        }
    }

    /// <summary>Returns the step's length, and updates the timing of the group of steps to which it belongs.</summary>
    /// <param name="time">The time at which the group starts.</param>
    /// <param name="stride">The length of the group's longest step.</param>
    public virtual float UpdateTiming(ref float time, ref float stride)
    {
        if (Flow == FlowTypes.Append)
        {
            time += stride;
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

    /// <summary>
    /// Calculates and stores the times at which the step starts and ends. Returns the end time.
    /// </summary>
    internal float Place(ref float groupTime, ref float stride)
    {
        totalDuration = UpdateTiming(ref groupTime, ref stride);
        time = Flow == FlowTypes.Independent ? 0 : groupTime;
        return FinishTime;
    }
}
