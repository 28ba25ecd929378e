namespace Vantor.UI;

/// <summary>Shows children only where the graphic on the same object is drawn.</summary>
public sealed class Mask : Component, ITouchFilter
{
    bool showGraphic = true;

    [Authored]
    public bool ShowGraphic
    {
        get => showGraphic;
        set
        {
            if (showGraphic == value) return;
            showGraphic = value;
            Canvas.MarkOrder(Object);
        }
    }

    public bool Accepts(Vector2 screen) => Rect.ContainsScreenPoint(screen);

    protected override void OnEnabled() => Canvas.MarkOrder(Object);
    protected override void OnDisabled() => Canvas.MarkOrder(Object);
}
