using System.Numerics;
using Vantor.Animation;
using Vantor.UI;

namespace Quillon.Hosting.Objects;

/// <summary>Moves objects. Does nothing if an object is null.</summary>
public static class TransformExtensions
{
    /// <summary>Resets the local position, rotation and scale.</summary>
    public static void Clear(this SceneObject? transform)
    {
        if (!transform) return;
        transform.LocalPosition = Vector3.Zero;
        transform.LocalRotation = Quaternion.Identity;
        transform.LocalScale = Vector3.One;
    }

    /// <summary>Copies the other object's world position and rotation, and its local scale.</summary>
    public static void Set(this SceneObject? transform, SceneObject? otherTransform)
    {
        if (!transform || !otherTransform) return;
        transform.Position = otherTransform.Position;
        transform.Rotation = otherTransform.Rotation;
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

    /// <summary>Makes the other rectangle the parent, and covers it exactly.</summary>
    public static void MoveToParentAndMatchSize(this UIRect? source, UIRect? moveTo)
    {
        if (!source || !moveTo) return;
        source.Object.SetParent(moveTo.Object);
        source.Object.LocalScale = Vector3.One;
        source.AnchoredPosition = Vector2.Zero;
        source.SizeDelta = moveTo.Area.Size;
    }

    /// <summary>Stretches the rectangle to the size of its own parent, and moves it to the position of <paramref name="parent"/>.</summary>
    public static void StretchToParentSize(this UIRect? rect, UIRect? parent)
    {
        if (!rect || !parent) return;
        rect.AnchoredPosition = new(parent.Object.Position.X, parent.Object.Position.Y);
        rect.AnchorMin = Vector2.Zero;
        rect.AnchorMax = Vector2.One;
        rect.Pivot = new(0.5f);
        rect.SizeDelta = Vector2.Zero;
    }

    // Overloads for scene objects. They do nothing unless both objects have a UIRect.

    public static void MoveToParentAndMatchSize(this SceneObject? source, SceneObject? moveTo)
    {
        if (source && moveTo) source.Get<UIRect>().MoveToParentAndMatchSize(moveTo.Get<UIRect>());
    }

    public static void StretchToParentSize(this SceneObject? transform, SceneObject? parent)
    {
        if (transform && parent) transform.Get<UIRect>().StretchToParentSize(parent.Get<UIRect>());
    }

    /// <summary>Returns an area in world coordinates. Its centre is the object's position, even if the pivot isn't in the middle.</summary>
    public static Rect CalculateScreenSpaceRect(this UIRect transform)
    {
        var scale = transform.Object.WorldScale;
        var size = transform.Area.Size * new Vector2(scale.X, scale.Y);
        return new(transform.Object.Position.X - size.X / 2, transform.Object.Position.Y - size.Y / 2, size.X, size.Y);
    }

    /// <summary>
    /// Draws attention to an object by changing its scale for a moment. If it is already pulsing, the pulse starts again.
    /// </summary>
    public static void Pulse(this SceneObject toPulse, float scale = 0.2f, float duration = 0.2f)
    {
        Tweens.KillAll(toPulse, complete: true);
        var pulse = Tweens.Punch(() => toPulse.LocalScale, value => toPulse.LocalScale = value, new(scale), duration).SetOwner(toPulse);
        pulse.Unscaled = true;
    }
}
