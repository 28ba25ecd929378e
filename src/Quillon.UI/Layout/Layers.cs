namespace Quillon.UI;

public readonly record struct RectOffset(int left, int right, int top, int bottom);

public sealed class QLUIScreenConfig
{
    public RectOffset Offset;
    public float ScalerMatchWidthOrHeight;
}

public sealed class QLUIOrdering : Component
{
    [Authored] public int UISortOrder { get; set; }

    public static void ApplyOrdering(SceneObject parent)
    {
        var sorted = parent.Children.OrderBy(static child => child.Get<QLUIOrdering>() is { } ordering && ordering ? ordering.UISortOrder : 0).ToArray();
        for (var i = 0; i < sorted.Length; i++) sorted[i].SiblingIndex = i;
    }
}

public sealed class QLUISafeRegionConstrain : Component
{
    public void ApplyOffset(RectOffset offset) => Rect.Fill(offset.left, offset.bottom, offset.right, offset.top);
}
