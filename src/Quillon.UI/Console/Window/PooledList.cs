namespace Quillon.UI.Console.Window;

public interface iPooledListProvider
{
    int GetNumListItems();
    /// <summary>Returns the row for this index, with its final height.</summary>
    iPooledListItem GetListItem(int index);
}

public interface iPooledListItem
{
    UIRect GetRectTransform();
    /// <summary>Returns the row to its provider's pool.</summary>
    void DiscardObject();
}

/// <summary>
/// A list with rows of any height, to which hundreds are added per second while the oldest are removed. Only the visible rows exist, so a
/// long list is as fast as a short one. It stays at its end until the user scrolls.
/// </summary>
/// <remarks>
/// <see cref="Quillon.UI.Lists.FlowListScroll"/> knows the position of each row, which suits lists that can jump to any row. After a
/// hundred thousand rows, such a position is too coarse for small steps.
/// </remarks>
public sealed class PooledList : ScrollView
{
    /// <summary>The extra length of the content beyond the visible rows, at each end where more rows follow.</summary>
    const float Room = 10_000;
    /// <summary>If more rows than this lie between the visible ones and the end, scrolling to the end doesn't create them.</summary>
    const int Far = 50;

    readonly List<iPooledListItem> visibleItems = [];
    iPooledListProvider? listProvider;
    /// <summary>Index of the first visible row.</summary>
    int topItemIndex;
    /// <summary>The upper and lower end of the visible rows, measured downwards from the content's start.</summary>
    float top, bottom;
    bool autoScroll, isStale, isRebuilt;
    Vector2 lastSize;

    public event Action<Vector2>? listSizeChanged;
    public event Action? onAutoScrollCancelled;

    public int TopItemIndex => topItemIndex;
    public IReadOnlyList<iPooledListItem> VisibleItems => visibleItems;
    public iPooledListItem? GetLastVisibleItem() => visibleItems.LastOrDefault();

    int EndIndex => topItemIndex + visibleItems.Count;
    /// <summary>The length of the content above the viewport.</summary>
    float Position
    {
        get => Content!.AnchoredPosition.Y;
        set => ShiftContent(new(0, value - Position));
    }

    public void Initialise(iPooledListProvider listProvider, bool autoScroll)
    {
        this.listProvider = listProvider;
        this.autoScroll = autoScroll;
        Horizontal = false;
        Vertical = true;
        Content!.AnchorMin = new(0, 1);
        Content.AnchorMax = new(1, 1);
        Content.Pivot = new(0.5f, 1);
        Content.SizeDelta = default;
        Content.AnchoredPosition = default;
        lastSize = Window.Area.Size;
        isStale = true;
    }

    // Changes to the rows

    public void ItemAddedToEnd() => isStale = true;

    /// <summary>Removes the oldest rows, whose items no longer exist. The other rows don't move.</summary>
    public void FirstItemsRemoved(int count)
    {
        isStale = true;
        topItemIndex -= count;
        while (topItemIndex < 0 && visibleItems.Count > 0) DropFirst();
        topItemIndex = Math.Max(0, topItemIndex);
    }

    /// <summary>Discards the visible rows and requests them again, since any row may have changed.</summary>
    public void ClearAndRebuild()
    {
        ReturnAllListItemsToPool();
        isStale = true;
        isRebuilt = true;
    }

    public void EnableAutoScrolling()
    {
        autoScroll = true;
        isStale = true;
    }

    public void ScrollToTop()
    {
        StopMoving();
        ReturnAllListItemsToPool();
        topItemIndex = 0;
        top = 0;
        bottom = 0;
        Position = 0;
        isStale = true;
    }

    public void ReturnAllListItemsToPool()
    {
        foreach (var item in visibleItems) item.DiscardObject();
        visibleItems.Clear();
        bottom = top;
    }

    // Input and updates

    public override void OnBeginDrag(PointerEvent e)
    {
        CancelAutoScroll();
        base.OnBeginDrag(e);
    }

    public override bool ScrollBy(Vector2 by)
    {
        if (by.Y < 0) CancelAutoScroll();
        return base.ScrollBy(by);
    }

    void CancelAutoScroll()
    {
        if (!autoScroll || Content!.Height <= Window.Height) return;
        autoScroll = false;
        onAutoScrollCancelled?.Invoke();
    }

    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        if (listProvider is null) return;

        var size = Window.Area.Size;
        if (size != lastSize)
        {
            var isWider = size.X != lastSize.X;
            lastSize = size;
            // The rows are created again, since their texts wrap differently at another width.
            if (isWider) ReturnAllListItemsToPool();
            isStale = true;
            listSizeChanged?.Invoke(size);
        }

        if (autoScroll && isStale) ShowEnd();
        else Refresh();
        // After a rebuild with fewer rows, the last one may end above the viewport's lower edge. Then the list scrolls to its end.
        if (isRebuilt && EndIndex >= listProvider.GetNumListItems() && bottom < Position + lastSize.Y) ShowEnd();
        isStale = false;
        isRebuilt = false;
    }

    void ShowEnd()
    {
        StopMoving();
        var count = listProvider!.GetNumListItems();
        if (topItemIndex >= count || EndIndex + Far < count)
        {
            ReturnAllListItemsToPool();
            topItemIndex = Math.Max(0, count - 1);
            top = Room;
            bottom = Room;
        }
        while (EndIndex < count) AddLast();
        Position = bottom - lastSize.Y;
        Refresh();
        if (Position < 0) Position = 0;
    }

    /// <summary>Removes the rows that have left the viewport, and adds those that have come into it.</summary>
    void Refresh()
    {
        var count = listProvider!.GetNumListItems();
        if (visibleItems.Count == 0)
        {
            topItemIndex = Math.Clamp(topItemIndex, 0, Math.Max(0, count - 1));
            if (count > 0) AddLast();
        }
        float start = Position, end = start + lastSize.Y;
        while (topItemIndex > 0 && top > start) AddFirst();
        while (EndIndex < count && bottom < end) AddLast();
        while (visibleItems.Count > 1 && top + GetHeight(visibleItems[0]) <= start) DropFirst();
        while (visibleItems.Count > 1 && bottom - GetHeight(visibleItems[^1]) >= end) DropLast();
        KeepRoom(atEnd: EndIndex >= count);
    }

    void KeepRoom(bool atEnd)
    {
        var wanted = topItemIndex == 0 ? 0
            : top is > Room / 2 and < Room * 2 ? top
            : Room;
        var by = wanted - top;
        if (by != 0)
        {
            top += by;
            bottom += by;
            var at = top;
            foreach (var item in visibleItems) at += Place(item, at);
            Position += by;
        }
        Content!.SizeDelta = new(0, bottom + (atEnd ? 0 : Room));
    }

    void AddFirst()
    {
        var item = listProvider!.GetListItem(--topItemIndex);
        visibleItems.Insert(0, item);
        top -= GetHeight(item);
        Place(item, top);
    }

    void AddLast()
    {
        var item = listProvider!.GetListItem(EndIndex);
        visibleItems.Add(item);
        bottom += Place(item, bottom);
    }

    void DropFirst()
    {
        top += GetHeight(visibleItems[0]);
        topItemIndex++;
        visibleItems[0].DiscardObject();
        visibleItems.RemoveAt(0);
    }

    void DropLast()
    {
        bottom -= GetHeight(visibleItems[^1]);
        visibleItems[^1].DiscardObject();
        visibleItems.RemoveAt(visibleItems.Count - 1);
    }

    static float GetHeight(iPooledListItem item) => item.GetRectTransform().SizeDelta.Y;

    static float Place(iPooledListItem item, float at)
    {
        var rect = item.GetRectTransform();
        rect.AnchoredPosition = new(0, -at);
        return rect.SizeDelta.Y;
    }
}
