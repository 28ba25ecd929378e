namespace Vantor.UI;

public enum ChildAlignment
    : byte { UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight }

/// <summary>Places the children of its object. When it is disabled, they stay where they are.</summary>
public abstract class LayoutGroup : Component, ILayoutElement
{
    readonly (int Version, LayoutSize Size)[] sizes = [(-1, default), (-1, default)];
    Vector4 padding;
    ChildAlignment alignment;

    /// <summary>The padding at the left, bottom, right and top.</summary>
    [Authored] public Vector4 Padding { get => padding; set => Set(ref padding, value); }
    [Authored] public ChildAlignment Alignment { get => alignment; set => Set(ref alignment, value); }

    public virtual float MinSize(int axis) => GetSize(axis).Min;
    public virtual float PreferredSize(int axis) => GetSize(axis).Preferred;
    public virtual float FlexibleSize(int axis) => GetSize(axis).Flexible;
    public int LayoutPriority => 0;

    /// <summary>Returns the size that all children need together, including the padding.</summary>
    private protected abstract LayoutSize Measure(int axis, List<UIRect> children);
    /// <summary>Places the children along an axis. Called for x first, then for y.</summary>
    private protected abstract void Arrange(int axis, List<UIRect> children);

    internal void Arrange(int axis)
    {
        using var children = Scratch<UIRect>.Take();
        CollectChildren(children.Items);
        Arrange(axis, children.Items);
    }

    private protected LayoutSize GetSize(int axis)
    {
        if (sizes[axis].Version == Layouts.Version) return sizes[axis].Size;
        using var children = Scratch<UIRect>.Take();
        CollectChildren(children.Items);
        var size = Measure(axis, children.Items);
        sizes[axis] = (Layouts.Version, size);
        return size;
    }

    void CollectChildren(List<UIRect> into)
    {
        var children = Object.Children;
        for (var i = 0; i < children.Count; i++)
        {
            if (!children[i].Active || children[i].Rect is not { } rect) continue;
            if (children[i].Get<LayoutElement>() is { } element && element && element.Enabled && element.IgnoreLayout) continue;
            into.Add(rect);
        }
    }

    private protected float PaddingSum(int axis) => padding[axis] + padding[axis + 2];

    /// <summary>Returns where content of this length begins, from the left or from the top.</summary>
    private protected float GetStart(int axis, float content)
    {
        var free = Rect.Area.Size[axis] - PaddingSum(axis) - content;
        return (axis == 0 ? padding.X : padding.W) + free * AlignmentAlong(axis);
    }

    private protected float AlignmentAlong(int axis) => (axis == 0 ? (int)alignment % 3 : (int)alignment / 3) / 2f;

    private protected void Set<T>(ref T field, T value) where T : struct
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Mark();
    }

    protected void Mark() => Layouts.Mark(this);

    internal override void OnAttached()
    {
        if (!Object.Rect) Object.Add<UIRect>();
    }

    protected override void OnEnabled() => Mark();
    protected override void OnDisabled() => Mark();
    protected override void OnChildrenChanged() => Mark();
}
