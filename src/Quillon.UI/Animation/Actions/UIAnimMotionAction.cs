namespace Quillon.UI.Animation.Actions;

/// <summary>
/// How a setting relates to what the target is like: it comes from there, goes there, or goes there from wherever it is by then.
/// </summary>
public enum StepDirections { InFrom, OutTo, FromCurrent }

/// <summary>An action that changes its target over time.</summary>
public abstract class UIAnimMotionAction : UIAnimAction
{
    [Authored] public EaseSettings Ease = new();
    [Authored] public StepDirections Direction;

    public override bool ValidateAction(List<ValidationResult> results)
    {
        if (Step?.Target != null) return true;
        results.Add(new(this, "No Target!", "This step requires a target object to perform.", Severities.Error));
        return false;
    }
}
