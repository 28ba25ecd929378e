namespace Kestrine.Game.UI.Objects;

/// <summary>Lifts an object out of its place, as tutorials do with what they point at, and puts it back.</summary>
public sealed class TransformReparenter
{
    SceneObject target = null!;
    SceneObject? previousParent;
    (Vector3 Scale, Vector3 Position, Quaternion Rotation) previous;
    int previousSiblingIndex;

    public TransformReparenter(SceneObject target, SceneObject newParent) => Reparent(target, newParent);

    /// <summary>Moves another object. Call <see cref="Return"/> first, otherwise the previous one can't be put back.</summary>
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
