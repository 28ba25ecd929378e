namespace Kestrine.Workshop.Overlay;

public sealed class OverlayWidgetState : TypedFlowMultiToggle<OverlayWidgetState.State>
{
    public enum State { On, Dragging }
}

/// <summary>A round button that can be dragged. Meanwhile, a cross is shown: dropping the button there closes the screen.</summary>
public sealed class OverlayWidget : ToolWidget
{
    [Authored] UIRect closeAreaRect = null!;

    Action? onCloseCallback;

    public void SetCloseCallback(Action? callback) => onCloseCallback = callback;

    public override void OnEndDrag(PointerEvent e)
    {
        base.OnEndDrag(e);
        if (IsTap(e)) return;
        var distance = Vector2.Distance(Rect.AnchoredPosition, closeAreaRect.AnchoredPosition);
        if (distance < new Vector2(Rect.Width, Rect.Height).Length()) onCloseCallback?.Invoke();
    }
}
