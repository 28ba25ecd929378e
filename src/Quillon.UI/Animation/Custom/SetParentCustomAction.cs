/*
 * Switches the target to the other parent on the first PerformAction, whatever the eased value,
 * and back on preparing or resetting. CacheValues must run before these, since an originalParent
 * that is still null would detach the target.
 */
namespace Quillon.UI.Animation.Custom;

/// <summary>Gives the target another parent while the sequence plays, without moving it in the world.</summary>
public sealed class SetParentCustomAction : UIAnimCustomActionComponent
{
    [Authored] SceneObject? target = null, parent = null;
    SceneObject? originalParent;

    public SceneObject? Target { get => target; set => target = value; }
    public SceneObject? Parent { get => parent; set => parent = value; }

    public override void CacheValues() => originalParent = target ? target.Parent : null;
    public override void ResetToCache() => SetParent(originalParent);
    public override void PrepareState() => SetParent(originalParent);
    public override void PerformAction(float easedValue) => SetParent(parent);

    void SetParent(SceneObject? to)
    {
        // Repeated calls during the step do nothing once the parent is right.
        if (target && target.Parent != to)
            target.SetParent(to, keepWorldPlacement: true);
    }
}
