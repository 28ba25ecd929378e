namespace Vantor.UI;

public enum FitMode : byte { Unconstrained, Min, Preferred }

/// <summary>Gives its object's rectangle the size that the content requests.</summary>
public sealed class ContentFitter : Component
{
    FitMode horizontal, vertical;

    [Authored] public FitMode Horizontal { get => horizontal; set { horizontal = value; Mark(); } }
    [Authored] public FitMode Vertical { get => vertical; set { vertical = value; Mark(); } }

    internal void Fit(int axis)
    {
        var mode = axis == 0 ? horizontal : vertical;
        if (mode == FitMode.Unconstrained) return;
        var size = LayoutSize.Of(Object, axis);
        Rect.SetSize(axis, mode == FitMode.Min ? size.Min : size.Preferred);
    }

    protected override void OnEnabled() => Mark();

    void Mark() => Layouts.Mark(this);
}
