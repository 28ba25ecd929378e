namespace Kestrine.Game.UI.Animation;

/// <summary>Changes the colour of graphics and sprites, and of the game's own <see cref="iColorable"/> components.</summary>
public sealed class MaterialHelperExtended(SceneObject target) : MaterialHelper(target)
{
    readonly iColorable? colorable = target.Get<iColorable>();

    public bool IsColorable => colorable.Exists();
    /// <summary>
    /// Whether to change the colour of the <see cref="iColorable"/> component. If the object has a graphic or a sprite, its colour is
    /// changed instead.
    /// </summary>
    bool UsesColorable => IsColorable && !IsGraphic && !IsSpriteRenderer;

    public override bool HasColor => IsColorable || base.HasColor;
    protected override bool IsColoredByMaterial => !IsColorable && base.IsColoredByMaterial;

    public override Color Color
    {
        get => UsesColorable ? colorable!.Color : base.Color;
        set
        {
            if (UsesColorable)
                colorable!.Color = value;
            else
                base.Color = value;
        }
    }
}

public sealed class UIAnimColorableAction : UIAnimColorAction
{
    protected override MaterialHelper CreateHelper(SceneObject target) => new MaterialHelperExtended(target);
}

public sealed class UIAnimFadeableAction : UIAnimFadeAction
{
    protected override MaterialHelper CreateHelper(SceneObject target) => new MaterialHelperExtended(target);

    /// <summary>
    /// Whether a canvas group is needed to fade an object: for rectangles that have children, or that draw nothing themselves.
    /// </summary>
    protected override bool NeedsCanvasGroup(MaterialHelper helper) =>
        Step.Target!.Rect != null && !helper.IsCanvasGroup && (!helper.HasAlpha || Step.Target.Children.Count > 0);
}
