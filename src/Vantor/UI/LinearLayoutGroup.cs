namespace Vantor.UI;

/// <summary>
/// Places children in a row or column. A child whose size is controlled gets at least its minimum size and, if there is enough space, its
/// preferred one. The remaining space is shared in proportion to the flexible sizes. <see cref="ExpandWidth"/> and <see
/// cref="ExpandHeight"/> make all children flexible.
/// </summary>
public abstract class LinearLayoutGroup : LayoutGroup
{
    float spacing;
    bool controlWidth, controlHeight, expandWidth, expandHeight, reverse;

    [Authored] public float Spacing { get => spacing; set => Set(ref spacing, value); }
    [Authored] public bool ControlWidth { get => controlWidth; set => Set(ref controlWidth, value); }
    [Authored] public bool ControlHeight { get => controlHeight; set => Set(ref controlHeight, value); }
    [Authored] public bool ExpandWidth { get => expandWidth; set => Set(ref expandWidth, value); }
    [Authored] public bool ExpandHeight { get => expandHeight; set => Set(ref expandHeight, value); }
    [Authored] public bool Reverse { get => reverse; set => Set(ref reverse, value); }

    private protected abstract int MainAxis { get; }

    bool Controls(int axis) => axis == 0 ? controlWidth : controlHeight;

    LayoutSize GetChildSize(UIRect child, int axis)
    {
        var length = child.Area.Size[axis];
        var size = Controls(axis) ? LayoutSize.Of(child.Object, axis) : new(length, length, 0);
        var expands = axis == 0 ? expandWidth : expandHeight;
        return expands ? size with { Flexible = Math.Max(1, size.Flexible) } : size;
    }

    private protected override LayoutSize Measure(int axis, List<UIRect> children)
    {
        var padding = PaddingSum(axis);
        float min = 0, preferred = 0, flexible = 0;
        foreach (var child in children)
        {
            var size = GetChildSize(child, axis);
            if (axis == MainAxis)
            {
                min += size.Min;
                preferred += size.Preferred;
                flexible += size.Flexible;
            }
            else
            {
                min = Math.Max(min, size.Min);
                preferred = Math.Max(preferred, size.Preferred);
                flexible = Math.Max(flexible, size.Flexible);
            }
        }

        var gaps = axis == MainAxis && children.Count > 0 ? spacing * (children.Count - 1) : 0;
        return new(min + gaps + padding, Math.Max(min, preferred) + gaps + padding, flexible);
    }

    private protected override void Arrange(int axis, List<UIRect> children)
    {
        if (axis == MainAxis) ArrangeAlong(axis, children);
        else ArrangeAcross(axis, children);
    }

    void ArrangeAcross(int axis, List<UIRect> children)
    {
        var room = Rect.Area.Size[axis] - PaddingSum(axis);
        foreach (var child in children)
        {
            var size = GetChildSize(child, axis);
            var length = Math.Max(size.Min, size.Flexible > 0 ? room : Math.Min(room, size.Preferred));
            Put(child, axis, GetStart(axis, length), length);
        }
    }

    void ArrangeAlong(int axis, List<UIRect> children)
    {
        var total = GetSize(axis);
        var room = Rect.Area.Size[axis];
        var surplus = room - total.Preferred;
        var at = surplus > 0 && total.Flexible > 0
            ? GetStart(axis, room - PaddingSum(axis)) : GetStart(
                axis, Math.Max(total.Min, Math.Min(room, total.Preferred)) - PaddingSum(axis));
        var share = surplus > 0 && total.Flexible > 0 ? surplus / total.Flexible : 0;
        var growth = total.Preferred > total.Min ? Math.Clamp((room - total.Min) / (total.Preferred - total.Min), 0, 1) : 0;

        for (var i = 0; i < children.Count; i++)
        {
            var child = children[reverse ? children.Count - 1 - i : i];
            var size = GetChildSize(child, axis);
            var length = float.Lerp(size.Min, size.Preferred, growth) + size.Flexible * share;
            Put(child, axis, at, length);
            at += length + spacing;
        }
    }

    void Put(UIRect child, int axis, float at, float length)
    {
        if (Controls(axis)) child.PutInLayout(axis, at, length);
        else
        {
            var own = child.Area.Size[axis];
            child.PutInLayout(axis, at + (length - own) * AlignmentAlong(axis), own);
        }
    }
}

public sealed class HorizontalLayoutGroup : LinearLayoutGroup
{
    private protected override int MainAxis => 0;
}

public sealed class VerticalLayoutGroup : LinearLayoutGroup
{
    private protected override int MainAxis => 1;
}
