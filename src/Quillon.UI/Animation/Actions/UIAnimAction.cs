namespace Quillon.UI.Animation.Actions;

/// <summary>
/// One effect of a sequencer's step. Before the sequence is played, the effect registers callbacks that restore its target's original state
/// (<see cref="Cache"/>) and that put the target into its start state (<see cref="Prepare"/>). Then it adds its tweens to the sequence
/// (<see cref="Perform"/>).
/// </summary>
[ShortName("UIAnim", "Action")]
public abstract class UIAnimAction
{
    public const string LocalPositionTag = "LocalPosition", LocalRotationTag = "LocalRotation", LocalScaleTag = "LocalScale",
        SizeDeltaTag = "SizeDelta", ActiveTag = "Active", AlphaTag = "Alpha", ColorTag = "Color", FillAmountTag = "FillAmount",
        ParticleTag = "Particle";

    public enum Severities { Message, Warning, Error }

    /// <summary>A problem of an authored action.</summary>
    /// <param name="Resolution">Fixes the problem. Null if the author has to decide how.</param>
    public readonly record struct ValidationResult(
        UIAnimAction Source, string Title, string Message, Severities Severity, EngineObject? Target = null, Action? Resolution = null);

    [Authored] public bool Enabled = true;

    public AnimSequencerStep Step { get; private set; } = null!;
    public AnimSequencer? Sequencer => Step.Sequencer;

    public void Initialise(AnimSequencerStep step) => Step = step;

    public abstract void Cache(ObjectActionMap resetMap);
    public abstract void Prepare(ObjectActionMap preparationMap);
    /// <param name="time">The time in the sequence at which the step starts, without the step's own delay.</param>
    public abstract void Perform(float time, TweenSequence sequence);
    public virtual void OnDestroy() { }
    /// <summary>Adds hints and errors for the action's author. False if the action can't work.</summary>
    public virtual bool ValidateAction(List<ValidationResult> results) => true;

    protected void WarnOfColorlessTarget(MaterialHelper helper, List<ValidationResult> results)
    {
        if (helper.FindProblem() is var (title, message, target)) results.Add(new(this, title, message, Severities.Warning, target));
    }

    /// <summary>Gives a tween the step's delay and loops. Endless loops are ignored: only a whole sequence can have them.</summary>
    protected T SetStepSettings<T>(T tween, EaseSettings ease) where T : Tween
    {
        if (Step.LoopSettings is { Enabled: true, LoopCount: > 1 } loops) tween.SetLoops(loops.LoopCount, loops.LoopType);
        if (ease.Ease != Ease.Custom) tween.SetEase(ease.Ease);
        else if ((ease.CustomCurveId == 0 ? ease.Curve : ease.GetCachedCustomStoreCurve()) is { } curve) tween.SetEase(curve);
        tween.SetDelay(Step.Delay);
        return tween;
    }

    protected T SetStepSettings<T>(T tween, Ease ease) where T : Tween
    {
        if (Step.LoopSettings is { Enabled: true } loops) tween.SetLoops(loops.LoopCount, loops.LoopType);
        tween.SetEase(ease).SetDelay(Step.Delay);
        return tween;
    }

    /// <summary>
    /// Registers the callback for a property. If several steps change the property, only the earliest step's callback is kept. The property
    /// belongs to the target, unless another owner is given.
    /// </summary>
    protected void Register(ObjectActionMap map, string tag, Action action, object? owner = null) =>
        map.SetTagAction(owner ?? Step.Target!, tag, Step.StartTime, action);

    protected void InsertCallback(float time, TweenSequence sequence, Action callback) =>
        sequence.InsertCallback(Step.Delay + time, callback);
}

/// <summary>An action that is notified when its step begins, after its delay.</summary>
public interface ICustomActionStartAction
{
    void StartAction();
}

/// <summary>An action that is notified when its step is over, loops included.</summary>
public interface ICustomActionCompleteAction
{
    void CompleteAction();
}
