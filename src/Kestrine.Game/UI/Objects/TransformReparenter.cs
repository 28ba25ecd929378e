namespace Kestrine.Game.UI.Objects;

/// <summary>Moves an object to another parent, and later back again. Tutorials use it to highlight an element.</summary>
public sealed class TransformReparenter
{
    SceneObject target = null!;
    SceneObject? previousParent;
    (Vector3 Scale, Vector3 Position, Quaternion Rotation) previous;
    int previousSiblingIndex;

    public TransformReparenter(SceneObject target, SceneObject newParent) => Reparent(target, newParent);

    /// <summary>
    /// Moves an object to a new parent. Call <see cref="Return"/> first, otherwise the previous object can't be put back.
    /// </summary>
    public void Reparent(SceneObject newTarget, SceneObject newParent)
    {
        target = newTarget;
        previousParent = newTarget.Parent;
        previousSiblingIndex = newTarget.SiblingIndex;
        previous = (target.LocalScale, target.LocalPosition, target.LocalRotation);
        target.SetParent(newParent);
    }

    public void Return()
    {
        if (!target) return;
        target.SetParent(previousParent);
        (target.LocalScale, target.LocalPosition, target.LocalRotation) = previous;
        target.SiblingIndex = previousSiblingIndex;
    }
}
