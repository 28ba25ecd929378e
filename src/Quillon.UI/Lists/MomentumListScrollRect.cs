namespace Quillon.UI.Lists;

/// <summary>A list that tells how a finger moves it. It follows the finger also when rows grow or go under it.</summary>
public sealed class MomentumListScrollRect : ScrollView
{
    /// <param name="DragStart">How high in the content the finger took hold.</param>
    /// <param name="DragDelta">How far it has gone up since it was last heard of, in pixels of the screen.</param>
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
        // From here on: where the content was when the finger came down no longer matters.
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
