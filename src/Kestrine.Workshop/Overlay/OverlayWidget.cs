using Vantor.UI;

namespace Kestrine.Workshop.Overlay;

public sealed class OverlayWidgetState : TypedFlowMultiToggle<OverlayWidgetState.State>
{
    public enum State { On, Dragging }
}

/// <summary>
/// A round button that lies where it is dragged. A tap shows and hides what belongs to it; dropped on the cross, it closes that.
/// </summary>
public sealed class OverlayWidget : Component, IPointerDown, IPointerClick, IBeginDrag, IDrag, IEndDrag
{
    const float TapThreshold = 0.3f;

    [Inject] readonly GameCanvas gameCanvas = null!;

    [Authored] OverlayWidgetState widgetState = null!;
    [Authored] UIRect closeAreaRect = null!;

    bool on = true;
    double tapStartTime;
    Action? onCloseCallback;

    /// <summary>Units of the canvas in a pixel, whatever the window's shape.</summary>
    public float ScaleX => gameCanvas.CanvasScaler ? 1 / gameCanvas.Canvas.ScaleFactor : 1;
    public float ScaleY => ScaleX;

    protected override void OnStarted() => RefreshState();

    public void SetCloseCallback(Action? callback) => onCloseCallback = callback;

    public void RefreshState() => widgetState[OverlayWidgetState.State.On] = on;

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
        if (Time.Unscaled - tapStartTime <= TapThreshold) ToggleState();
    }

    public void OnBeginDrag(PointerEvent e)
    {
        widgetState[OverlayWidgetState.State.Dragging] = true;
        Move(e.Delta);
    }

    public void OnDrag(PointerEvent e) => Move(e.Delta);

    public void OnEndDrag(PointerEvent e)
    {
        widgetState[OverlayWidgetState.State.Dragging] = false;
        Move(e.Delta);
        if (Time.Unscaled - tapStartTime <= TapThreshold) return;
        var distance = Vector2.Distance(Rect.AnchoredPosition, closeAreaRect.AnchoredPosition);
        if (distance < new Vector2(Rect.Width, Rect.Height).Length()) onCloseCallback?.Invoke();
    }
}
