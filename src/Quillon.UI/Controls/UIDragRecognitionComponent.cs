namespace Quillon.UI.Controls;

/// <param name="Position">The finger's distance from the position at which it was pressed, in pixels.</param>
/// <param name="DragDuration">The duration of the drag so far, in seconds.</param>
public readonly record struct DragEvent(UIDragRecognitionComponent Component, Vector2 Position, float DragDuration);

/// <summary>
/// Reports how a finger moves after it was pressed. Follows only one finger at a time. Every press counts as a drag, however short the
/// movement is.
/// </summary>
public sealed class UIDragRecognitionComponent : Component, IPointerDown, IPointerUp, IDrag, IEndDrag
{
    [Authored] CanvasGroup? canvasGroup = null;

    Action<DragEvent>? dragEvent, dragEndEvent;
    Vector2 pointerDownPosition, lastPointerDownPosition;
    double dragStartTime;
    int? finger;

    public void AddDragListener(Action<DragEvent> listener) => dragEvent += listener;
    public void AddDragEndListener(Action<DragEvent> listener) => dragEndEvent += listener;

    public void SetInteractable(bool enabled)
    {
        if (canvasGroup)
        {
            canvasGroup.BlocksTouches = enabled;
            canvasGroup.Interactable = enabled;
        }
    }

    public void OnPointerDown(PointerEvent e)
    {
        if (finger is null)
        {
            finger = e.Id;
            pointerDownPosition = e.Position;
            dragStartTime = Time.Now;
        }
        Follow(e);
    }

    public void OnDrag(PointerEvent e) => Follow(e);

    public void OnEndDrag(PointerEvent e) => OnPointerUp(e);

    public void OnPointerUp(PointerEvent e)
    {
        if (finger != e.Id) return;
        Follow(e);
        CancelDrag();
    }

    protected override void OnDisabled() => CancelDrag();

    void Follow(PointerEvent e)
    {
        if (finger != e.Id) return;
        lastPointerDownPosition = e.Position;
        dragEvent?.Invoke(Current);
    }

    public void CancelDrag()
    {
        if (finger is null) return;
        finger = null;
        dragEndEvent?.Invoke(Current);
    }

    DragEvent Current => new(this, lastPointerDownPosition - pointerDownPosition, (float)(Time.Now - dragStartTime));
}
