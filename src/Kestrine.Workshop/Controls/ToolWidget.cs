using Vantor.UI;

namespace Kestrine.Workshop.Controls;

/// <summary>A round button that lies where it is dragged. A tap shows and hides what belongs to it.</summary>
public class ToolWidget : Component, IPointerDown, IPointerClick, IBeginDrag, IDrag, IEndDrag
{
    const float TapThreshold = 0.3f;

    /// <summary>The first of its states is being on, the second being dragged.</summary>
    [Authored] FlowMultiToggle widgetState = null!;

    bool on = true;
    double tapStartTime;

    /// <summary>Units of the canvas in a pixel, whatever the window's shape.</summary>
    public float ScaleX => Rect.Canvas is { } canvas && canvas ? 1 / canvas.ScaleFactor : 1;
    public float ScaleY => ScaleX;
    protected bool IsTap => Time.Unscaled - tapStartTime <= TapThreshold;

    protected override void OnStarted() => RefreshState();

    public void RefreshState() => widgetState[0] = on;

    public void ToggleState()
    {
        on = !on;
        RefreshState();
    }

    public void HideVisuals(bool hide)
    {
        on = !hide;
        RefreshState();
    }

    public void Move(Vector2 delta) => Rect.AnchoredPosition += delta * new Vector2(ScaleX, ScaleY);

    public void OnPointerDown(PointerEvent e) => tapStartTime = Time.Unscaled;

    public void OnPointerClick(PointerEvent e)
    {
        if (IsTap) ToggleState();
    }

    public void OnBeginDrag(PointerEvent e)
    {
        widgetState[1] = true;
        Move(e.Delta);
    }

    public void OnDrag(PointerEvent e) => Move(e.Delta);

    public virtual void OnEndDrag(PointerEvent e)
    {
        widgetState[1] = false;
        Move(e.Delta);
    }
}
