/*
 * Switches the target's Active flag through callbacks: the one from Cache restores the state found
 * there, the one from Prepare sets the opposite of the final state, and the one from Perform sets
 * the final state.
 */
namespace Quillon.UI.Animation.Actions;

/// <summary>Activates or deactivates the target when the step begins. Before that, the target is in the opposite state.</summary>
public abstract class UIAnimActiveAction(bool active) : UIAnimAction
{
    bool original;

    public override void Cache(ObjectActionMap resetMap)
    {
        if (Step.Target == null) return;
        original = Step.Target.Active;
        Register(resetMap, ActiveTag, () => Switch(original));
    }

    public override void Prepare(ObjectActionMap preparationMap)
    {
        if (Step.Target != null) Register(preparationMap, ActiveTag, () => Switch(!active));
    }

    public override void Perform(float time, TweenSequence sequence) => InsertCallback(time, sequence, () => Switch(active));

    void Switch(bool on)
    {
        // Checked again because callbacks run later, when the target may be gone.
        if (Step.Target != null) Step.Target.Active = on;
    }
}

public sealed class UIAnimShowAction() : UIAnimActiveAction(true);

public sealed class UIAnimHideAction() : UIAnimActiveAction(false);
