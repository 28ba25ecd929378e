namespace Quillon.UI.Animation;

/// <summary>A state that plays its animation forwards when it is turned on, and backwards when it is turned off.</summary>
public class FlowMultiToggleEntry : IBaseMultiToggleEntry
{
    [Authored] string name = "State";
    [Authored] bool isOn;
    [Authored] AnimSequencer? sequencer;
    [Authored] bool skipForwardsAnim, skipBackwardsAnim;
    [Authored] float forwardsTimeScale = 1, backwardsTimeScale = 1;
    [Authored] SceneObject[] activeWhileOn = [], activeWhileOff = [];

    Dictionary<SceneObject, int> activeCounter = [];
    readonly HashSet<SceneObject> enabledWhileOn = new(ReferenceEqualityComparer.Instance),
        enabledWhileOff = new(ReferenceEqualityComparer.Instance);
    // Whether a transition is running, and the state that was applied last.
    bool onOffTrans, currentOn, initialised;

    public FlowMultiToggleEntry() { }
    public FlowMultiToggleEntry(string name, bool isOn) => Setup(name, isOn);

    public virtual Action? OnChanged { get; set; }
    public virtual string Name { get => name; set => name = value; }
    public virtual AnimSequencer? Sequencer => sequencer;

    public virtual bool IsOn
    {
        get => isOn;
        set
        {
            if (isOn == value) return;
            isOn = value;
            OnChanged?.Invoke();
            CheckStateUpdate();
        }
    }

    public virtual float Duration => sequencer != null ? sequencer.Duration : 0;
    public virtual float TargetValue { get; set; }

    public virtual float CurrentValue
    {
        get => sequencer != null ? sequencer.Time : 0;
        set
        {
            if (sequencer != null) sequencer.SetPosition(value);
        }
    }

    public virtual bool SkipForwardsAnim { get => skipForwardsAnim; set => skipForwardsAnim = value; }
    public virtual float ForwardsTimeScale { get => forwardsTimeScale; set => forwardsTimeScale = value; }
    public virtual bool SkipBackwardsAnim { get => skipBackwardsAnim; set => skipBackwardsAnim = value; }
    public virtual float BackwardsTimeScale { get => backwardsTimeScale; set => backwardsTimeScale = value; }
    public IReadOnlyList<SceneObject> ActiveWhileOn => activeWhileOn;
    public IReadOnlyList<SceneObject> ActiveWhileOff => activeWhileOff;

    public virtual void Setup(string name, bool isOn)
    {
        this.name = name;
        this.isOn = isOn;
    }

    public virtual void Initialise(Dictionary<SceneObject, int> activeCounter)
    {
        this.activeCounter = activeCounter;
        if (sequencer != null && !sequencer.IsCreated)
        {
            sequencer.Create(false);
            // Tweens read their start values when they begin. So the sequence is moved to its middle before it is reset.
            CurrentValue = Duration / 2;
        }
        Reset();
        initialised = true;
    }

    public virtual void OnEnable()
    {
        if (initialised) Reset();
    }

    /// <summary>Shows the current state without an animation.</summary>
    void Reset()
    {
        var end = isOn ? Duration : 0;
        CurrentValue = end;
        TargetValue = end;
        onOffTrans = false;
        enabledWhileOn.Clear();
        enabledWhileOff.Clear();
        foreach (var o in activeWhileOn) if (o != null) activeCounter[o] = 0;
        foreach (var o in activeWhileOff) if (o != null) activeCounter[o] = 0;
    }

    public virtual void OnPostEnable()
    {
        if (!initialised) return;
        // Another state that uses the same animation but is off may have reset it to its beginning.
        if (isOn) CurrentValue = Duration;
        ShowObjects(isOn);
        currentOn = isOn;
    }

    public virtual void OnDisable() { }
    public virtual void Update() => CheckStateUpdate();

    protected virtual void CheckStateUpdate()
    {
        if (!initialised) return;
        if (sequencer == null)
        {
            if (isOn == currentOn) return;
            currentOn = isOn;
            ShowObjects(isOn);
            return;
        }
        // Another state that uses the same animation may be playing it backwards. The state that is on has priority.
        if (isOn && currentOn && sequencer.IsPlayingBackwards) sequencer.PlayForward(forwardsTimeScale);
        if (isOn == currentOn || (isOn ? sequencer.IsPlayingForwards : sequencer.IsPlayingBackwards))
        {
            if (!onOffTrans || !IsAtEnd(isOn) && (isOn || sequencer.IsPlayingBackwards)) return;
            ShowObjects(isOn);
            onOffTrans = false;
            return;
        }

        if (isOn ? skipForwardsAnim : skipBackwardsAnim)
        {
            sequencer.Pause();
            CurrentValue = isOn ? Duration : 0;
        }
        else if (isOn) sequencer.PlayForward(forwardsTimeScale);
        else sequencer.PlayBackwards(backwardsTimeScale);
        // If this interrupts the opposite transition, objects are first shown and hidden as at the end of that transition.
        if (onOffTrans) ShowObjects(!isOn);
        foreach (var o in activeWhileOn) if (o != null) EnableWhileTransition(o);
        foreach (var o in activeWhileOff) if (o != null) EnableWhileTransition(o);
        onOffTrans = true;
        currentOn = isOn;
    }

    bool IsAtEnd(bool on)
    {
        var value = CurrentValue;
        var end = on ? Duration : 0;
        return on && value >= end || Math.Abs(value - end) < Math.Max(1e-6f * Math.Max(Math.Abs(value), end), 1e-6f);
    }

    void ShowObjects(bool on)
    {
        foreach (var o in activeWhileOn)
        {
            if (o == null) continue;
            if (on) ActivateWhileOn(o); else DeactivateWhileOn(o);
        }
        foreach (var o in activeWhileOff)
        {
            if (o == null) continue;
            if (on) DeactivateWhileOff(o); else ActivateWhileOff(o);
        }
    }

    protected virtual void ActivateWhileOn(SceneObject o) => Count(o, enabledWhileOn, true);
    protected virtual void DeactivateWhileOn(SceneObject o) => Count(o, enabledWhileOn, false);
    protected virtual void ActivateWhileOff(SceneObject o) => Count(o, enabledWhileOff, true);
    protected virtual void DeactivateWhileOff(SceneObject o) => Count(o, enabledWhileOff, false);
    /// <summary>Shows an object during a transition, when the objects of both states are visible.</summary>
    protected virtual void EnableWhileTransition(SceneObject o) => o.Active = true;

    /// <summary>Sets whether this state requires an object. The object is shown while any state of the toggle requires it.</summary>
    void Count(SceneObject o, HashSet<SceneObject> counted, bool wanted)
    {
        var count = activeCounter.GetValueOrDefault(o);
        if (wanted && counted.Add(o)) count++;
        if (!wanted && counted.Remove(o)) count--;
        activeCounter[o] = count;
        o.Active = count > 0;
    }

    /// <summary>Keeps the sequencer from playing by itself: only the toggle plays it.</summary>
    public virtual void Validate()
    {
        if (sequencer != null) sequencer.Settings.PlayOnRequest(buildAhead: true);
    }
}
