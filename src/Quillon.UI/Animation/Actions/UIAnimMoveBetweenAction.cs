/*
 * Moves the target from one object's position to another's, whatever the direction setting says.
 * The base class reads both positions in Cache, so later movements of the two objects don't change
 * the path.
 */
namespace Quillon.UI.Animation.Actions;

/// <summary>Moves the target between two given positions, wherever it was before.</summary>
public sealed class UIAnimMoveBetweenAction : UIAnimPositionAction
{
    [Authored] SceneObject? from = null, to = null;

    protected override bool HasItsPlaces => from != null && to != null;
    /// <summary>
    /// Makes Perform set the start value explicitly, even if the direction is FromCurrent.
    /// </summary>
    protected override bool StartsFromCurrent => false;
    protected override Vector3 GetSetting(Vector3 original) => Step.TargetTransform.GetLocalPosition(to);
    protected override (Vector3 Start, Vector3 End) GetRange(Vector3 original) =>
        (Step.TargetTransform.GetLocalPosition(from), GetSetting(original));

    public override bool ValidateAction(List<ValidationResult> results)
    {
        if (!base.ValidateAction(results)) return false;
        if (!HasItsPlaces)
            results.Add(new(this, "Missing Targets!", "This action requires a From and a To target.", Severities.Warning));
        return true;
    }
}
