namespace Quillon.UI.Animation;

/// <summary>Moves, turns and scales world and UI objects alike. For UI objects, positions are relative to the anchors.</summary>
public sealed class TransformHelper(SceneObject? target)
{
    public SceneObject? Transform => target;
    public UIRect? RectTransform { get; } = target != null ? target.Rect : null;
    public bool IsUI => RectTransform != null;

    public Vector3 LocalPosition
    {
        get
        {
            if (target == null) return default;
            return RectTransform != null ? new(RectTransform.AnchoredPosition, target.LocalPosition.Z) : target.LocalPosition;
        }
        set
        {
            if (target == null) return;
            if (RectTransform == null)
            {
                target.LocalPosition = value;
                return;
            }

            if (target.LocalPosition.Z != value.Z) target.LocalPosition = target.LocalPosition with { Z = value.Z };
            RectTransform.AnchoredPosition = new(value.X, value.Y);
        }
    }

    /// <summary>The local rotation as angles in degrees, each from 0 up to 360.</summary>
    public Vector3 LocalRotation
    {
        get
        {
            if (target == null) return default;
            var angles = target.LocalAngles;
            return new(Wrap(angles.X), Wrap(angles.Y), Wrap(angles.Z));
            static float Wrap(float degrees) => (degrees % 360 + 360) % 360;
        }
        set
        {
            if (target != null) target.LocalAngles = value;
        }
    }

    public Vector3 LocalScale
    {
        get => target != null ? target.LocalScale : Vector3.One;
        set
        {
            if (target != null) target.LocalScale = value;
        }
    }

    public ValueTween<Vector3> DOLocalMove(Vector3 position, float duration) =>
        Tweens.To(() => LocalPosition, v => LocalPosition = v, position, duration);
    /// <summary>Rotates the object to these angles, the shorter way round.</summary>
    public ValueTween<Vector3> DOLocalRotate(Vector3 angles, float duration) =>
        Tweens.Turn(() => LocalRotation, v => LocalRotation = v, angles, duration);
    public ValueTween<Vector3> DOLocalScale(Vector3 scale, float duration) =>
        Tweens.To(() => LocalScale, v => LocalScale = v, scale, duration);

    /// <summary>Returns the <see cref="LocalPosition"/> that moves the target to another object's position.</summary>
    public Vector3 GetLocalPosition(SceneObject? other)
    {
        if (other == null || target == null) return LocalPosition;
        var parent = target.Parent;
        var place = parent != null ? parent.ToLocal(other.Position) : other.Position;
        // For UI objects, LocalPosition is relative to the anchors, but place and target.LocalPosition are relative to the parent's pivot.
        // The distance between these two is the same in both systems.
        return LocalPosition + place - target.LocalPosition;
    }
}
