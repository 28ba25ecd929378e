/*
 * Maps the property names in clip text to a getter and a setter on scene objects, so that a
 * curve's plain number can drive a position, angle, size, alpha or active state. Clip.Parse looks
 * each name up once through Find and keeps the result in the track. ClipPose.Apply then calls Set
 * for each target it found, and calls Get first only when it mixes at a weight below 1.
 */
using Vantor.Graphics;
using Vantor.UI;

namespace Vantor.Animation;

/// <summary>A numeric property of scene objects that clips can animate.</summary>
sealed record ClipProperty(Func<SceneObject, float> Get, Action<SceneObject, float> Set)
{
    /// <summary>
    /// Setters for one axis read the whole vector and replace one part, so tracks for different
    /// axes can run together. "scale" reads only x but writes all three: mixing (1, 2, 1) towards 3
    /// at weight 0.5 gives 2 on each axis.
    /// </summary>
    static readonly Dictionary<string, ClipProperty> ByName = new()
    {
        // For UI objects, the position is relative to the anchors.
        ["position.x"] = new(o => Position(o).X, (o, v) => SetPosition(o, Position(o) with { X = v })),
        ["position.y"] = new(o => Position(o).Y, (o, v) => SetPosition(o, Position(o) with { Y = v })),
        ["position.z"] = new(o => Position(o).Z, (o, v) => SetPosition(o, Position(o) with { Z = v })),
        ["angles.x"] = new(o => o.LocalAngles.X, (o, v) => o.LocalAngles = o.LocalAngles with { X = v }),
        ["angles.y"] = new(o => o.LocalAngles.Y, (o, v) => o.LocalAngles = o.LocalAngles with { Y = v }),
        ["angles.z"] = new(o => o.LocalAngles.Z, (o, v) => o.LocalAngles = o.LocalAngles with { Z = v }),
        ["scale"] = new(o => o.LocalScale.X, (o, v) => o.LocalScale = new(v)),
        ["scale.x"] = new(o => o.LocalScale.X, (o, v) => o.LocalScale = o.LocalScale with { X = v }),
        ["scale.y"] = new(o => o.LocalScale.Y, (o, v) => o.LocalScale = o.LocalScale with { Y = v }),
        ["scale.z"] = new(o => o.LocalScale.Z, (o, v) => o.LocalScale = o.LocalScale with { Z = v }),
        ["width"] = new(o => o.Rect!.Width, (o, v) => o.Rect!.Width = v),
        ["height"] = new(o => o.Rect!.Height, (o, v) => o.Rect!.Height = v),
        ["alpha"] = new(Alpha, SetAlpha),
        ["active"] = new(o => o.Active ? 1 : 0, (o, v) => o.Active = v >= 0.5f),
    };

    /// <summary>
    /// Clip.Parse catches this FormatException and adds the clip's name and line number.
    /// </summary>
    public static ClipProperty Find(string name) => ByName.TryGetValue(name, out var property) ? property
        : throw new FormatException($"There is no property \"{name}\"; there are {string.Join(", ", ByName.Keys)}.");

    static Vector3 Position(SceneObject o) => o.Rect is { } rect ? new(rect.AnchoredPosition, o.LocalPosition.Z) : o.LocalPosition;

    static void SetPosition(SceneObject o, Vector3 position)
    {
        if (o.Rect is not { } rect)
        {
            o.LocalPosition = position;
            return;
        }
        // An x or y track passes z back unchanged, so LocalPosition is then not assigned.
        if (o.LocalPosition.Z != position.Z) o.LocalPosition = o.LocalPosition with { Z = position.Z };
        rect.AnchoredPosition = new(position.X, position.Y);
    }

    /// <summary>
    /// The order of the checks must match SetAlpha, or mixing would read one component's alpha and
    /// write another's.
    /// </summary>
    static float Alpha(SceneObject o) =>
        o.TryGet<CanvasGroup>(out var group) ? group.Alpha
        : o.TryGet<Graphic>(out var graphic) ? graphic.Color.A
        : o.TryGet<SpriteRenderer>(out var sprite) ? sprite.Color.A
        : 1;

    static void SetAlpha(SceneObject o, float alpha)
    {
        if (o.TryGet<CanvasGroup>(out var group)) group.Alpha = alpha;
        else if (o.TryGet<Graphic>(out var graphic)) graphic.Color = graphic.Color.WithAlpha(alpha);
        else if (o.TryGet<SpriteRenderer>(out var sprite)) sprite.Color = sprite.Color.WithAlpha(alpha);
    }
}
