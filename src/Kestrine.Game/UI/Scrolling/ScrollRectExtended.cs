/*
 * Decides at the start of each drag whether this view or the outer controls handle it. OnBeginDrag
 * compares the movement's axes and starts the base drag only for its own; OnDrag and OnEndDrag
 * then follow IsDraggedBy, so a later change of direction doesn't switch the receiver. Separately,
 * enabling the view starts a countdown that ends in OnShowAndRebuild.
 */
namespace Kestrine.Game.UI.Scrolling;

/// <summary>A scroll view inside another one. Drags in a direction that it can't scroll are passed to the outer one.</summary>
public sealed class ScrollRectExtended : ScrollView
{
    [Authored] ScrollView? parentScrollRect = null;
    [Authored] HorizontalScrollSnap? horizontalScrollSnap = null;

    /// <summary>
    /// Late updates left until the event. Set to 2 on enabling, it goes 2, 1, 0 and raises the
    /// event once; enabling again restarts it.
    /// </summary>
    int informLayoutRebuildCount;

    /// <summary>Raised after the view was shown and its layout has settled.</summary>
    public event Action<ScrollRectExtended>? OnShowAndRebuild;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        informLayoutRebuildCount = 2;
    }

    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        if (informLayoutRebuildCount == 0) return;
        informLayoutRebuildCount--;
        if (informLayoutRebuildCount == 0)
            OnShowAndRebuild?.Invoke(this);
    }

    public override void OnPotentialDrag(PointerEvent e)
    {
        // The direction isn't known yet, so both views are prepared.
        if (parentScrollRect)
            parentScrollRect.OnPotentialDrag(e);
        base.OnPotentialDrag(e);
    }

    public override void OnBeginDrag(PointerEvent e)
    {
        var x = Math.Abs(e.Delta.X);
        var y = Math.Abs(e.Delta.Y);
        // In a vertical-only view, a delta of (8, 3) goes outwards and (3, 8) stays here. Equal
        // amounts stay here too.
        var isForParent = !Horizontal && x > y || !Vertical && y > x;
        if (!isForParent)
        {
            base.OnBeginDrag(e);
            return;
        }
        if (parentScrollRect)
            parentScrollRect.OnBeginDrag(e);
        if (horizontalScrollSnap)
            horizontalScrollSnap.OnBeginDrag(e);
    }

    public override void OnDrag(PointerEvent e)
    {
        if (IsDraggedBy(e))
        {
            base.OnDrag(e);
            return;
        }
        if (parentScrollRect) parentScrollRect.OnDrag(e);
        if (horizontalScrollSnap) horizontalScrollSnap.OnDrag(e);
    }

    public override void OnEndDrag(PointerEvent e)
    {
        if (IsDraggedBy(e))
        {
            base.OnEndDrag(e);
            return;
        }
        if (parentScrollRect)
            parentScrollRect.OnEndDrag(e);
        if (horizontalScrollSnap)
            horizontalScrollSnap.OnEndDrag(e);
    }
}
