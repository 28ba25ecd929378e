namespace Quillon.UI.Layout;

public enum AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent }

/// <summary>Asks layouts for a length along one side that fits what another rectangle has along the other.</summary>
public sealed class AspectRatioFitterLayoutElement : Component, ILayoutElement
{
    [Authored] AspectMode aspectMode = AspectMode.WidthControlsHeight;
    /// <summary>What is asked for is this much of the other side.</summary>
    [Authored] float ratio = 1;
    /// <summary>Without one, it asks for nothing.</summary>
    [Authored] UIRect? target = null;

    float known;

    /// <summary>Of what is to fit, its width to its height.</summary>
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

    // The target may lie anywhere, and tells nobody.
    protected override void OnLateUpdate()
    {
        var now = !target ? 0 : aspectMode == AspectMode.WidthControlsHeight ? target.Width : target.Height;
        if (now == known) return;
        known = now;
        Layouts.Mark(Rect);
    }
}
