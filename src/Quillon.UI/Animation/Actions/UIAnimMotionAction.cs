namespace Quillon.UI.Animation.Actions;

/// <summary>Determines between which values a step changes its target.</summary>
public enum StepDirections
{
    /// <summary>From the authored value to the target's original value.</summary>
    InFrom,
    /// <summary>From the target's original value to the authored value.</summary>
    OutTo,
    /// <summary>From the value that the target has when the step begins to the authored value.</summary>
    FromCurrent,
}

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
