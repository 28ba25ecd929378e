namespace Quillon.UI.Animation.Actions;

/// <summary>
/// Whether the target changes from the setting to its original value, from its original value to the setting, or from its value at that
/// moment to the setting.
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
