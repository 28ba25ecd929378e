namespace Quillon.UI.Animation.Actions;

/// <summary>Moves one property of the target between the value it has and the one that is set.</summary>
public abstract class UIAnimPropertyAction<T> : UIAnimMotionAction where T : struct
{
    T original, start, end;
    bool isFound;

    bool CanRun => isFound && Step.Target != null && HasItsPlaces;

    protected abstract string Tag { get; }
    protected abstract T Value { get; set; }

    /// <summary>Looks up what the property lies on. Without it the action does nothing.</summary>
    protected virtual bool Find(SceneObject target) => true;
    /// <summary>Whether the objects that its settings name exist: they may go between caching and building.</summary>
    protected virtual bool HasItsPlaces => true;
    protected virtual bool StartsFromCurrent => Direction == StepDirections.FromCurrent;
    /// <summary>From wherever the target is by then, there is no value that the setting could add to or multiply.</summary>
    protected virtual void MakeAbsolute() { }

    /// <summary>The value that the settings mean.</summary>
    protected abstract T GetSetting(T original);
    protected virtual (T Start, T End) GetRange(T original) =>
        Direction == StepDirections.InFrom ? (GetSetting(original), original) : (original, GetSetting(original));
    /// <summary>None when what the property lay on has gone since.</summary>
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
        // The target may be gone by the time that its state is put back.
        if (Step.Target != null) Value = value;
    }
}
