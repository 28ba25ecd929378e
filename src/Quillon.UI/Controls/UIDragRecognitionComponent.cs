namespace Quillon.UI.Controls;

/// <param name="Position">How far the finger has come, in pixels.</param>
/// <param name="DragDuration">In seconds.</param>
public readonly record struct DragEvent(UIDragRecognitionComponent Component, Vector2 Position, float DragDuration);

/// <summary>Tells how a finger moves from where it came down. Every press is a drag; there is no threshold.</summary>
public sealed class UIDragRecognitionComponent : Component, IPointerDown, IPointerUp, IDrag, IEndDrag
{
    [Authored] CanvasGroup? canvasGroup = null;

    Action<DragEvent>? dragEvent, dragEndEvent;
    Vector2 pointerDownPosition, lastPointerDownPosition;
    double dragStartTime;
    bool dragging;

    public void AddDragListener(Action<DragEvent> listener) => dragEvent += listener;
    public void AddDragEndListener(Action<DragEvent> listener) => dragEndEvent += listener;

    public void SetInteractable(bool enabled)
    {
        if (canvasGroup)
            canvasGroup.Interactable = canvasGroup.BlocksTouches = enabled;
    }

    public void OnPointerDown(PointerEvent e)
    {
        if (!dragging)
        {
            dragging = true;
            pointerDownPosition = e.Position;
            dragStartTime = Time.Now;
        }
        Follow(e);
    }

    public void OnDrag(PointerEvent e) => Follow(e);

    public void OnEndDrag(PointerEvent e) => OnPointerUp(e);

    public void OnPointerUp(PointerEvent e)
    {
        Follow(e);
        CancelDrag();
    }

    void Follow(PointerEvent e)
    {
        if (!dragging) return;
        lastPointerDownPosition = e.Position;
        dragEvent?.Invoke(Current);
    }

    public void CancelDrag()
    {
        if (!dragging) return;
        dragging = false;
        dragEndEvent?.Invoke(Current);
    }

    DragEvent Current => new(this, lastPointerDownPosition - pointerDownPosition, (float)(Time.Now - dragStartTime));
}
