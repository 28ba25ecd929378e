using System.Numerics;
using Vantor.Animation;
using Vantor.UI;

namespace Quillon.Hosting.Objects;

/// <summary>Moves objects that may be missing; then nothing happens.</summary>
public static class TransformExtensions
{
    /// <summary>At its parent's origin, unrotated and at its scale.</summary>
    public static void Clear(this SceneObject? transform)
    {
        if (transform)
            (transform.LocalPosition, transform.LocalRotation, transform.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
    }

    /// <summary>To where the other one is, with the same scale within its own parent.</summary>
    public static void Set(this SceneObject? transform, SceneObject? otherTransform)
    {
        if (!transform || !otherTransform) return;
        (transform.Position, transform.Rotation) = (otherTransform.Position, otherTransform.Rotation);
        transform.LocalScale = otherTransform.LocalScale;
    }

    public static void SetLocalX(this SceneObject? transform, float x)
    {
        if (transform) transform.LocalPosition = transform.LocalPosition with { X = x };
    }

    public static void SetLocalY(this SceneObject? transform, float y)
    {
        if (transform) transform.LocalPosition = transform.LocalPosition with { Y = y };
    }

    public static void SetLocalZ(this SceneObject? transform, float z)
    {
        if (transform) transform.LocalPosition = transform.LocalPosition with { Z = z };
    }

    public static void SetAnchoredPositionX(this UIRect? rect, float x)
    {
        if (rect) rect.AnchoredPosition = rect.AnchoredPosition with { X = x };
    }

    public static void SetAnchoredPositionY(this UIRect? rect, float y)
    {
        if (rect) rect.AnchoredPosition = rect.AnchoredPosition with { Y = y };
    }

    /// <summary>Makes somebody look at it. One that pulses already begins anew.</summary>
    public static void Pulse(this SceneObject toPulse, float scale = 0.2f, float duration = 0.2f)
    {
        Tweens.KillAll(toPulse, complete: true);
        var pulse = Tweens.Punch(() => toPulse.LocalScale, value => toPulse.LocalScale = value, new(scale), duration).SetOwner(toPulse);
        pulse.Unscaled = true;
    }
}
