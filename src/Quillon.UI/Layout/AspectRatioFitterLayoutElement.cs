namespace Quillon.UI.Layout;

public enum AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent }

/// <summary>Sets the preferred width or height from another rectangle's height or width, by a ratio.</summary>
public sealed class AspectRatioFitterLayoutElement : Component, ILayoutElement
{
    [Authored] AspectMode aspectMode = AspectMode.WidthControlsHeight;
    /// <summary>The preferred height divided by the target's width, or the preferred width divided by the target's height.</summary>
    [Authored] float ratio = 1;
    /// <summary>The rectangle whose width or height determines the preferred size. If it is null, there is no preferred size.</summary>
    [Authored] UIRect? target = null;

    float known;

    /// <summary>The aspect ratio of the content that must fit: its width divided by its height.</summary>
    public float AspectRatio
    {
        set
        {
            ratio = aspectMode == AspectMode.HeightControlsWidth ? value : 1 / value;
            Layouts.Mark(Rect);
        }
    }

    public int LayoutPriority => 0;
    public float MinSize(int axis) => -1;
    public float FlexibleSize(int axis) => -1;

    public float PreferredSize(int axis) => (aspectMode, axis) switch
    {
        (AspectMode.WidthControlsHeight, 1) when target => target.Width * ratio,
        (AspectMode.HeightControlsWidth, 0) when target => target.Height * ratio,
        _ => -1,
    };

    protected override void OnEnabled() => Layouts.Mark(this);
    protected override void OnDisabled() => Layouts.Mark(this);

    // The size is checked in every frame, since the target may be anywhere and raises no event.
    protected override void OnLateUpdate()
    {
        var now = !target ? 0 : aspectMode == AspectMode.WidthControlsHeight ? target.Width : target.Height;
        if (now == known) return;
        known = now;
        Layouts.Mark(Rect);
    }
}
