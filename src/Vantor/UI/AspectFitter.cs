namespace Vantor.UI;

public enum AspectMode : byte { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent }

/// <summary>Keeps the rectangle's width a fixed multiple of its height.</summary>
public sealed class AspectFitter : Component
{
    AspectMode _mode;
    float _aspect = 1;
    bool _fitting;

    [Authored] public AspectMode Mode { get => _mode; set { _mode = value; Fit(); } }
    [Authored] public float Aspect { get => _aspect; set { _aspect = Math.Clamp(value, 0.001f, 1000); Fit(); } }

    protected override void OnCreated() => Fit();
    protected override void OnEnabled() => Fit();
    protected override void OnRectChanged() => Fit();
    protected override void OnParentChanged() => Fit();

    void Fit()
    {
        if (_fitting || !Object || Object.Rect is not { } rect || !Enabled) return;
        _fitting = true;
        if (_mode == AspectMode.WidthControlsHeight) rect.SetSize(1, rect.Width / _aspect);
        else if (_mode == AspectMode.HeightControlsWidth) rect.SetSize(0, rect.Height * _aspect);
        else if (_mode != AspectMode.None)
        {
            // Stretched over the parent, so that its size keeps calling us.
            rect.AnchorMin = Vector2.Zero;
            rect.AnchorMax = Vector2.One;
            rect.AnchoredPosition = Vector2.Zero;
            var outer = Object.Parent is { } parent && parent && parent.Rect is { } area && area ? area.Area.Size : Vector2.Zero;
            var byWidth = outer.X / _aspect <= outer.Y == (_mode == AspectMode.FitInParent);
            rect.SizeDelta = (byWidth ? new Vector2(outer.X, outer.X / _aspect) : new(outer.Y * _aspect, outer.Y)) - outer;
        }
        _fitting = false;
    }
}
