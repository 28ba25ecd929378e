namespace Quillon.UI.Animation.Actions;

/// <summary>Animates one property of the target between its current value and the authored one.</summary>
public abstract class UIAnimPropertyAction<T> : UIAnimMotionAction where T : struct
{
    T original, start, end;
    bool isFound;

    bool CanRun => isFound && Step.Target != null && HasItsPlaces;

    protected abstract string Tag { get; }
    protected abstract T Value { get; set; }

    /// <summary>Returns whether the target has the property. If it hasn't, the action does nothing.</summary>
    protected virtual bool Find(SceneObject target) => true;
    /// <summary>Whether the objects that the settings refer to exist. They may be destroyed before the sequence is built.</summary>
    protected virtual bool HasItsPlaces => true;
    protected virtual bool StartsFromCurrent => Direction == StepDirections.FromCurrent;
    /// <summary>Makes a relative setting absolute: an animation from the current value has no fixed value to add to or multiply.</summary>
    protected virtual void MakeAbsolute() { }

    /// <summary>Returns the authored value, applied to the original one if it is relative.</summary>
    protected abstract T GetSetting(T original);
    protected virtual (T Start, T End) GetRange(T original) =>
        Direction == StepDirections.InFrom ? (GetSetting(original), original) : (original, GetSetting(original));
    /// <summary>Creates a tween to the end value. Null if the component with the property was destroyed.</summary>
    protected abstract ValueTween<T>? Animate(T end, float duration);

    public override void Cache(ObjectActionMap resetMap)
    {
        isFound = Step.Target != null && HasItsPlaces && Find(Step.Target);
        if (!isFound) return;
        if (StartsFromCurrent) MakeAbsolute();
        original = Value;
        (start, end) = GetRange(original);
        Register(resetMap, Tag, () => Apply(original));
    }

    public override void Prepare(ObjectActionMap preparationMap)
    {
        if (CanRun) Register(preparationMap, Tag, () => Apply(start));
    }

    public override void Perform(float time, TweenSequence sequence)
    {
        if (!CanRun || Animate(end, Step.Duration) is not { } tween) return;
        if (!StartsFromCurrent) tween.StartValue = start;
        sequence.Insert(time, SetStepSettings(tween, Ease));
    }

    void Apply(T value)
    {
        // The target may have been destroyed before its state is restored.
        if (Step.Target != null) Value = value;
    }
}
