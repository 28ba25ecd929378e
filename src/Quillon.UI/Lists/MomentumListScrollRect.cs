namespace Quillon.UI.Lists;

/// <summary>A list that reports how a finger drags it. It follows the finger even if rows are resized or removed meanwhile.</summary>
public sealed class MomentumListScrollRect : ScrollView
{
    /// <param name="DragStart">The height in the content at which the finger began to drag.</param>
    /// <param name="DragDelta">The upward movement since the last update, in pixels of the screen.</param>
    public readonly record struct DragUpdate(float DragStart, float DragDelta);

    float dragStartPosition;

    public event Action<DragUpdate>? OnDragUpdate;

    public override void OnBeginDrag(PointerEvent e)
    {
        base.OnBeginDrag(e);
        if (Content && Content.ScreenToLocal(e.Position, out var at)) dragStartPosition = at.Y;
        Logger.Log($"Being dragged from {dragStartPosition}");
        Tell(e);
    }

    public override void OnDrag(PointerEvent e)
    {
        base.OnDrag(e);
        // The drag is restarted from the current position: the content may have changed after the finger was pressed.
        base.OnBeginDrag(e);
        Tell(e);
    }

    public override void OnEndDrag(PointerEvent e)
    {
        base.OnEndDrag(e);
        Tell(e);
    }

    void Tell(PointerEvent e) => OnDragUpdate?.Invoke(new(dragStartPosition, e.Delta.Y));
}
