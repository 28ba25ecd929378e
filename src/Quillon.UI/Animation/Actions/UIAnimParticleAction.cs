/*
 * Plays, stops or emits from a set of particle systems that Cache collects once. Perform only
 * inserts a callback, which applies the action to the whole set when the sequence gets there.
 * Prepare has nothing to show beforehand, and the reset stops and clears the systems.
 */
namespace Quillon.UI.Animation.Actions;

/// <summary>Starts or stops the particle effects of the target and its children.</summary>
public sealed class UIAnimParticleAction : UIAnimAction
{
    public enum ParticleAction { Play, Stop, Emit }

    [Authored] ParticleAction action = default;
    [Authored] int emitCount = 0;
    [Authored] bool clearOnPlay = true;
    ParticleSystem[] systems = [];

    public override void Cache(ObjectActionMap resetMap)
    {
        if (Step.Target == null) return;
        // Inactive objects are searched because the target may still be hidden. The filter then
        // drops systems that are inactive themselves or hang below an inactive child.
        systems = Array.FindAll(Step.Target.GetAllInChildren<ParticleSystem>(includeInactive: true), s => ComesWithTarget(s.Object));
        Register(resetMap, ParticleTag, () => ForEach(static system => system.Stop(false, clear: true)));
    }

    /// <summary>
    /// Whether an object and its parents up to the target are active. The target itself may be hidden until a step shows it.
    /// </summary>
    bool ComesWithTarget(SceneObject o) => o == Step.Target || o.Active && ComesWithTarget(o.Parent!);

    public override void Prepare(ObjectActionMap preparationMap) { }

    public override void Perform(float time, TweenSequence sequence)
    {
        if (systems.Length == 0) return;
        // An undefined action throws while the sequence is built, not in the callback.
        if (!Enum.IsDefined(action)) throw new ArgumentOutOfRangeException(nameof(action), action, null);
        InsertCallback(time, sequence, () => ForEach(Act));
    }

    void Act(ParticleSystem system)
    {
        if (action == ParticleAction.Emit)
        {
            system.Emit(emitCount);
            return;
        }
        // Clearing before Play makes the effect start afresh; without it, particles from an
        // earlier run stay. Emit has returned by now and leaves them alone.
        if (action == ParticleAction.Stop || clearOnPlay) system.Stop(false, clear: true);
        if (action == ParticleAction.Play) system.Play(false);
    }

    void ForEach(Action<ParticleSystem> act)
    {
        // Systems may have been destroyed since Cache collected them.
        foreach (var system in systems) if (system != null) act(system);
    }

    public override bool ValidateAction(List<ValidationResult> results)
    {
        if (Step.Target == null || Step.Target.GetInChildren<ParticleSystem>(includeInactive: true) == null)
            results.Add(new(this, "Cant find any particles!", "This action requires some particles as children.", Severities.Warning));
        return true;
    }
}
