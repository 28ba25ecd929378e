namespace Vantor.UI;

/// <summary>Sets the sizes that its object requests from a layout. Negative values are ignored.</summary>
public sealed class LayoutElement : Component, ILayoutElement
{
    Vector2 min = new(-1), preferred = new(-1), flexible = new(-1);
    bool ignoreLayout;

    [Authored] public Vector2 Min { get => min; set { min = value; Mark(); } }
    [Authored] public Vector2 Preferred { get => preferred; set { preferred = value; Mark(); } }
    [Authored] public Vector2 Flexible { get => flexible; set { flexible = value; Mark(); } }
    [Authored] public bool IgnoreLayout { get => ignoreLayout; set { ignoreLayout = value; Mark(); } }

    public float MinSize(int axis) => min[axis];
    public float PreferredSize(int axis) => preferred[axis];
    public float FlexibleSize(int axis) => flexible[axis];
    public int LayoutPriority => 1;

    protected override void OnEnabled() => Mark();
    protected override void OnDisabled() => Mark();

    void Mark() => Layouts.Mark(this);
}
