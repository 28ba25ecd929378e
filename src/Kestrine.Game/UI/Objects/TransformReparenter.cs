namespace Kestrine.Game.UI.Objects;

/// <summary>Lifts an object out of its place, as tutorials do with what they point at, and puts it back.</summary>
public sealed class TransformReparenter
{
    readonly SceneObject target;
    readonly SceneObject? previousParent;
    readonly (Vector3 Scale, Vector3 Position, Quaternion Rotation) previous;
    readonly int previousSiblingIndex;

    public TransformReparenter(SceneObject target, SceneObject newParent)
    {
        this.target = target;
        previousParent = target.Parent;
        previous = (target.LocalScale, target.LocalPosition, target.LocalRotation);
        previousSiblingIndex = target.SiblingIndex;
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
