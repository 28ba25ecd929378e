namespace Vantor.UI;

/// <summary>Says how large it wants to be. Axis 0 is x.</summary>
public interface ILayoutElement
{
    float MinSize(int axis);
    float PreferredSize(int axis);
    float FlexibleSize(int axis);
    int LayoutPriority { get; }
}

public enum ChildAlignment : byte { UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight }

/// <summary>Places the children of its object.</summary>
public abstract class LayoutGroup : Component, ILayoutElement
{
    /// <summary>Left, bottom, right, top.</summary>
    [Authored] public Vector4 Padding { get => throw null!; set => throw null!; }
    [Authored] public ChildAlignment Alignment { get => throw null!; set => throw null!; }
    public virtual float MinSize(int axis) => throw null!;
    public virtual float PreferredSize(int axis) => throw null!;
    public virtual float FlexibleSize(int axis) => throw null!;
    public int LayoutPriority => 0;
}

public abstract class LinearLayoutGroup : LayoutGroup
{
    [Authored] public float Spacing { get => throw null!; set => throw null!; }
    [Authored] public bool ControlWidth { get => throw null!; set => throw null!; }
    [Authored] public bool ControlHeight { get => throw null!; set => throw null!; }
    [Authored] public bool ExpandWidth { get => throw null!; set => throw null!; }
    [Authored] public bool ExpandHeight { get => throw null!; set => throw null!; }
    [Authored] public bool Reverse { get => throw null!; set => throw null!; }
}

public sealed class HorizontalLayoutGroup : LinearLayoutGroup;
public sealed class VerticalLayoutGroup : LinearLayoutGroup;

public sealed class GridLayoutGroup : LayoutGroup
{
    [Authored] public Vector2 CellSize { get => throw null!; set => throw null!; }
    [Authored] public Vector2 Spacing { get => throw null!; set => throw null!; }
    /// <summary>0 fits as many columns as there is room for.</summary>
    [Authored] public int Columns { get => throw null!; set => throw null!; }
}

/// <summary>Sizes for a layout group to go by; negative values don't count.</summary>
public sealed class LayoutElement : Component, ILayoutElement
{
    [Authored] public Vector2 Min { get => throw null!; set => throw null!; }
    [Authored] public Vector2 Preferred { get => throw null!; set => throw null!; }
    [Authored] public Vector2 Flexible { get => throw null!; set => throw null!; }
    [Authored] public bool IgnoreLayout { get => throw null!; set => throw null!; }
    public float MinSize(int axis) => throw null!;
    public float PreferredSize(int axis) => throw null!;
    public float FlexibleSize(int axis) => throw null!;
    public int LayoutPriority => 1;
}

public enum FitMode : byte { Unconstrained, Min, Preferred }

/// <summary>Makes its own rectangle as large as its content asks.</summary>
public sealed class ContentFitter : Component
{
    [Authored] public FitMode Horizontal { get => throw null!; set => throw null!; }
    [Authored] public FitMode Vertical { get => throw null!; set => throw null!; }
}

public enum AspectMode : byte { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent }

public sealed class AspectFitter : Component
{
    [Authored] public AspectMode Mode { get => throw null!; set => throw null!; }
    [Authored] public float Aspect { get => throw null!; set => throw null!; }
}

public static class Layouts
{
    public static void Mark(UIRect rect) => throw null!;
    public static void RebuildNow(UIRect rect) => throw null!;
    public static bool IsRebuilding => throw null!;
    /// <summary>Lays out what is marked and rebuilds marked meshes, before drawing.</summary>
    internal static void Update() => throw null!;
}
