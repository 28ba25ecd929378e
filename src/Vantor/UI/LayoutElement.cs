namespace Vantor.UI;

/// <summary>Sizes for a layout group to go by; negative values don't count.</summary>
public sealed class LayoutElement : Component, ILayoutElement
{
    Vector2 _min = new(-1), _preferred = new(-1), _flexible = new(-1);
    bool _ignoreLayout;

    [Authored] public Vector2 Min { get => _min; set { _min = value; Mark(); } }
    [Authored] public Vector2 Preferred { get => _preferred; set { _preferred = value; Mark(); } }
    [Authored] public Vector2 Flexible { get => _flexible; set { _flexible = value; Mark(); } }
    [Authored] public bool IgnoreLayout { get => _ignoreLayout; set { _ignoreLayout = value; Mark(); } }

    public float MinSize(int axis) => _min[axis];
    public float PreferredSize(int axis) => _preferred[axis];
    public float FlexibleSize(int axis) => _flexible[axis];
    public int LayoutPriority => 1;

    protected override void OnEnabled() => Mark();
    protected override void OnDisabled() => Mark();

    void Mark() => Layouts.Mark(this);
}
