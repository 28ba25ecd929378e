/*
 * Moves the target by an authored offset, or back from it.
 */
namespace Quillon.UI.Animation.Actions;

public sealed class UIAnimMoveRelativeAction : UIAnimPositionAction
{
    [Authored] public Vector3 Movement;

    protected override Vector3 GetSetting(Vector3 original) => original + Movement;
}
