namespace Quillon.UI.Lists;

/// <summary>
/// A list of any length that keeps only the rows in sight. Rows stand in lines along the scroll axis;
/// the size of a line is guessed until it was seen once, and what lies behind it moves when the guess was wrong.
/// </summary>
/// <remarks>
/// All positions are distances from the content's start, growing towards later lines, whatever the direction.
/// </remarks>
public abstract partial class FlowBaseScroll : SmoothScrollRect
{
    public enum ScrollDirection { Vertical = 0, Horizontal = 1 }

    [Authored] bool initializeOnStart = true;
    [Authored] ScrollDirection scrollDir;
    /// <summary>The first line lies at the bottom, or at the right.</summary>
    [Authored] bool flipFillDirection;
    /// <summary>Left, right, top, bottom.</summary>
    [Authored] Vector4 padding;
    [Authored] float spacing;
    /// <summary>Children of the content that lie below and above all rows.</summary>
    [Authored] UIRect? backgroundContent, foregroundContent;

    readonly List<IListItem> visibleObjs = [];
    readonly Action<IListItem> itemResized;
    IListFiller? contentFiller;
    /// <summary>Sizes of all lines, measured or estimated.</summary>
    float[] lineSizes = [];
    int itemCount, lineCount;
    /// <summary>The lines that have rows: from firstLine, which lies at firstPosition, up to but not including endLine.</summary>
    int firstLine, endLine;
    float firstPosition;
    /// <summary>The content's position that the rows were last chosen for.</summary>
    float filledPosition;
    bool initialized, isUpdating, markForRefresh = true, markForUpdate;
    Vector2 knownWindow;
    float knownBreadth;

    protected FlowBaseScroll() => itemResized = OnItemResized;

    /// <summary>Whether the player can move the list.</summary>
    public bool AllowUserInput { get; set; } = true;
    public bool Initialized => initialized;
    public ScrollDirection ScrollDir => scrollDir;
    public Vector4 Padding => padding;
    public float PaddingLeft => padding.X;
    public float PaddingRight => padding.Y;
    public float PaddingTop => padding.Z;
    public float PaddingBottom => padding.W;
    public float Spacing => spacing;

    /// <summary>How many rows lie side by side.</summary>
    protected virtual int ItemsPerLine => 1;
    /// <summary>Anchors a row, before it is filled.</summary>
    protected abstract void SetUpListItemRectTransform(UIRect rect);
    /// <summary>Puts a row in its place across the axis, once it is filled and has its size.</summary>
    protected virtual void PlaceInLine(UIRect rect, int indexInLine) { }

    protected int Axis => scrollDir == ScrollDirection.Vertical ? 1 : 0;
    /// <summary>Where the content's start is: 1 at the top or the right, 0 at the bottom or the left.</summary>
    protected int StartAnchor => (Axis == 1) != flipFillDirection ? 1 : 0;
    protected override Vector2 HomeCorner => Axis == 1 ? new(0, StartAnchor) : new(StartAnchor, 1);
    /// <summary>The content moves this way along its axis when the player goes to later rows.</summary>
    int Sign => StartAnchor == 1 ? 1 : -1;
    public int ContentScrollDirectionMultiplier => Sign;
    public bool ContentScrollsInPositiveDirection => Sign > 0;
    /// <summary>Later rows lie this way from earlier ones.</summary>
    public int ListFillDirectionMultiplier => -Sign;
    public bool ListFillsInPositiveOffsetDirection => Sign < 0;
    float StartPadding => (scrollDir, flipFillDirection) switch
    {
        (ScrollDirection.Vertical, false) => padding.Z,
        (ScrollDirection.Vertical, true) => padding.W,
        (_, false) => padding.X,
        (_, true) => padding.Y,
    };
    float EndPadding => (Axis == 1 ? padding.Z + padding.W : padding.X + padding.Y) - StartPadding;
    public float ViewportSize => Window.Area.Size[Axis];
    public float ContentSize => Content ? Content.SizeDelta[Axis] : 0;
    /// <summary>How much of the content lies before the window.</summary>
    public float ContentPosition
    {
        get => Content ? Sign * Content.AnchoredPosition[Axis] : 0;
        set
        {
            var by = Vector2.Zero;
            by[Axis] = Sign * (value - ContentPosition);
            if (by != Vector2.Zero) ShiftContent(by);
        }
    }
    /// <summary>The negative <see cref="ContentPosition"/>.</summary>
    public float ViewportPosition => -ContentPosition;
    public float SpaceBeforeStart => ContentPosition;
    public float SpaceAfterEnd => ContentSize - ContentPosition - ViewportSize;
    float LastPosition => Math.Max(0, ContentSize - ViewportSize);
    public bool CanSpawnItems => Content && contentFiller.Exists() && contentFiller.CanSpawnItem();
    public bool CanScroll => AllowUserInput && !IsAutoScrolling;
    public bool IsContentSmallerThanViewport() => ContentSize < ViewportSize;

    // Rows in sight

    public int GetVisibleListItemCount() => visibleObjs.Count;
    /// <summary>In the order of the list.</summary>
    public IListItem? GetVisibleItemAtIndex(int i) => i >= 0 && i < visibleObjs.Count ? visibleObjs[i] : null;
    public int CalculateLowestVisibleIndex() => visibleObjs.Count > 0 ? visibleObjs[0].Index : 0;
    public int CalculateHighestVisibleIndex() => visibleObjs.Count > 0 ? visibleObjs[^1].Index : 0;

    // Set-up

    protected override void OnStarted()
    {
        if (initializeOnStart) Initialize();
    }

    public void Initialize()
    {
        if (initialized) return;
        if (!Content)
        {
            EngineLog.Error("ListScrollRect content is not set.");
            return;
        }
        if (IsOutsideContent(backgroundContent))
        {
            EngineLog.Error("Background needs to be a child of the content!");
            return;
        }
        if (IsOutsideContent(foregroundContent))
        {
            EngineLog.Error("Foreground needs to be a child of the content!");
            return;
        }

        if (!contentFiller.Exists()) SetContentFiller(Get<IListFiller>());
        if (!contentFiller.Exists())
        {
            EngineLog.Error("ListScrollRect could not find a component that implements IListFiller.");
            return;
        }

        initialized = true;
        TakeOver(Content.Get<LayoutGroup>(), "layout");
        TakeOver(Content.Get<ContentFitter>(), "size");
        Moved += _ => Scrolled();
        RebuildContent();
    }

    void TakeOver(Component? other, string what)
    {
        if (!other || !other.Enabled) return;
        EngineLog.Warning($"{this} controls the {what} of its content, so {other} is switched off.");
        other.Enabled = false;
    }

    bool IsOutsideContent(UIRect? rect) => rect && rect.Object.Parent != Content!.Object;

    protected override void OnDestroyed()
    {
        SetContentFiller(null);
        ReturnAllToPool();
    }

    void SetContentFiller(IListFiller? filler)
    {
        if (ReferenceEquals(filler, contentFiller)) return;
        ReturnAllToPool();
        if (contentFiller is not null) contentFiller.SigDirty -= OnContentDirty;
        contentFiller = filler;
        if (filler is not null) filler.SigDirty += OnContentDirty;
    }

    // Laying out anew

    /// <summary>Starts again from the first row.</summary>
    public void RebuildContent()
    {
        if (!initialized)
        {
            Initialize();
            return;
        }
        if (!HasFiller()) return;

        ReturnAllToPool();
        Vertical = Axis == 1;
        Horizontal = Axis == 0;

        var min = Content!.AnchorMin;
        var max = Content.AnchorMax;
        var pivot = Content.Pivot;
        min[Axis] = max[Axis] = pivot[Axis] = StartAnchor;
        Content.AnchorMin = min;
        Content.AnchorMax = max;
        Content.Pivot = pivot;

        LayOut(0, -StartPadding);
        ResetScroll();
    }

    bool HasFiller()
    {
        if (contentFiller.Exists()) return true;
        EngineLog.Error("ListScrollRect does not have an IListFiller script attached to it.");
        return false;
    }

    public void RebuildContent(IListFiller contentFiller)
    {
        SetContentFiller(contentFiller);
        RebuildContent();
    }

    /// <summary>For a list that hasn't shown anything yet: rows and content keep the shape that another direction has given them.</summary>
    public void RebuildContent(ScrollDirection scrollDir)
    {
        this.scrollDir = scrollDir;
        RebuildContent();
    }

    public void RebuildContent(float paddingLeft, float paddingRight, float paddingTop, float paddingBottom, float spacing)
    {
        padding = new(paddingLeft, paddingRight, paddingTop, paddingBottom);
        this.spacing = spacing;
        RebuildContent();
    }

    public void RebuildContent(
        ScrollDirection scrollDir, float paddingLeft, float paddingRight, float paddingTop, float paddingBottom, float spacing)
    {
        this.scrollDir = scrollDir;
        RebuildContent(paddingLeft, paddingRight, paddingTop, paddingBottom, spacing);
    }

    public void RebuildContent(
        IListFiller contentFiller, ScrollDirection scrollDir, float paddingLeft, float paddingRight, float paddingTop, float paddingBottom,
        float spacing)
    {
        SetContentFiller(contentFiller);
        RebuildContent(scrollDir, paddingLeft, paddingRight, paddingTop, paddingBottom, spacing);
    }

    /// <summary>Fills all rows again. The first one in sight stays where it is, moved by the offset.</summary>
    public void RefreshContent(float offset = 0) => Refresh(0, offset);

    public void RefreshContent(float paddingLeft, float paddingRight, float paddingTop, float paddingBottom, float spacing)
    {
        padding = new(paddingLeft, paddingRight, paddingTop, paddingBottom);
        this.spacing = spacing;
        RefreshContent();
    }

    /// <summary>Refreshes in the next frame, however often it is called.</summary>
    public void SetMarkForRefresh() => markForRefresh = true;

    void OnContentDirty()
    {
        if (IsActiveAndEnabled && initialized) Refresh(contentFiller!.GetIndexDeltaAfterUpdate(CalculateLowestVisibleIndex()), 0);
        else markForRefresh = true;
    }

    void Refresh(int indexDelta, float offset)
    {
        markForRefresh = false;
        if (!Content) return;
        if (!initialized)
        {
            Initialize();
            return;
        }
        var into = ContentPosition - (visibleObjs.Count > 0 ? firstPosition : StartPadding);
        LayOut(CalculateLowestVisibleIndex() + indexDelta, into + offset);
    }

    /// <summary>Requests all rows again, and scrolls so that the viewport starts this far after the item's start.</summary>
    void LayOut(int index, float offset)
    {
        if (!CanSpawnItems) return;

        ReturnAllToPool();
        itemCount = contentFiller!.GetBaseItemCount();
        lineCount = ItemsPerLine > 0 ? (itemCount + ItemsPerLine - 1) / ItemsPerLine : 0;
        SetContentSize(StartPadding + EndPadding);
        if (lineCount == 0)
        {
            ContentPosition = 0;
            return;
        }

        if (lineSizes.Length < lineCount) lineSizes = new float[lineCount];
        // The item that the offset belongs to is gone.
        if (index >= itemCount) offset = 0;

        var line = Math.Clamp(index / ItemsPerLine, 0, lineCount - 1);
        firstLine = line;
        endLine = line;
        bool isSpawned;
        isUpdating = true;
        try { isSpawned = SpawnLine(line, atStart: false); }
        finally { isUpdating = false; }
        if (!isSpawned)
        {
            // All sizes are estimated from the first spawned line. Until there is one, the list counts as empty.
            lineCount = 0;
            markForRefresh = true;
            return;
        }

        // The size of the first spawned row is the estimate for all lines.
        var size = visibleObjs[0].RectTransform.Area.Size[Axis];
        Array.Fill(lineSizes, size, 0, lineCount);
        lineSizes[line] = Measure(visibleObjs[0]);
        SetContentSize(StartPadding + EndPadding + lineSizes[line] + (lineCount - 1) * (size + spacing));

        firstPosition = GetLinePosition(line);
        ContentPosition = Math.Clamp(firstPosition + offset, 0, LastPosition);
        var missing = Math.Max(0, firstPosition + offset - ContentPosition);
        UpdateListItems();

        // If rows are smaller than estimated, the position may now be beyond the end. If they are larger, there may be room for the missing
        // part of the offset.
        var position = Math.Min(ContentPosition + missing, LastPosition);
        if (position == ContentPosition) return;
        ContentPosition = position;
        UpdateListItems();
    }

    // Recycling

    void Scrolled()
    {
        // Rows that the filler still owes are asked for again anyway.
        if (visibleObjs.Count > 0 || lineCount == 0 || markForUpdate || !CanSpawnItems)
        {
            UpdateListItems();
            return;
        }
        EngineLog.Warning("Something bad happened and now there are no visible items in the list. "
            + "Since we have no idea what items need to be generate we are going to rebuild the list from the beginning.");
        RebuildContent();
    }

    /// <summary>Takes away the lines that left the window, and adds those that came into it.</summary>
    protected void UpdateListItems()
    {
        if (isUpdating || lineCount == 0 || !CanSpawnItems) return;
        isUpdating = true;
        markForUpdate = false;
        try
        {
            var start = ContentPosition;
            var end = ContentPosition + ViewportSize;
            while (endLine > firstLine && firstPosition + lineSizes[firstLine] <= start && firstLine < lineCount - 1) DespawnFirstLine();
            while (endLine > firstLine && GetLastPosition() >= end && endLine > 1) DespawnLastLine();
            if (endLine == firstLine) FindFirstLine(start);

            // Upwards first, since that can move the content.
            while (firstLine > 0 && firstPosition - spacing > ContentPosition && SpawnLine(firstLine - 1, atStart: true)) { }
            while (endLine < lineCount && NeedsLineAtEnd() && SpawnLine(endLine, atStart: false)) { }
            Arrange();
        }
        finally
        {
            isUpdating = false;
            filledPosition = ContentPosition;
        }
    }

    /// <summary>One line stays even when the window shows nothing but padding or a gap.</summary>
    bool NeedsLineAtEnd() => endLine == firstLine || GetEndPosition() < ContentPosition + ViewportSize;

    /// <summary>Finds the line at a position. Used when no line has rows.</summary>
    void FindFirstLine(float position)
    {
        firstLine = 0;
        firstPosition = StartPadding;
        while (firstLine < lineCount - 1 && firstPosition + lineSizes[firstLine] <= position)
            firstPosition += lineSizes[firstLine++] + spacing;
        endLine = firstLine;
    }

    protected float GetLinePosition(int line)
    {
        var position = StartPadding + line * spacing;
        foreach (var size in lineSizes.AsSpan(0, line)) position += size;
        return position;
    }

    /// <summary>Where the line after the last one with rows begins.</summary>
    float GetEndPosition()
    {
        var position = firstPosition;
        for (var line = firstLine; line < endLine; line++) position += lineSizes[line] + spacing;
        return position;
    }

    float GetLastPosition() => GetEndPosition() - lineSizes[endLine - 1] - spacing;

    /// <summary>False when the filler has no row to give; the next frame asks again.</summary>
    bool SpawnLine(int line, bool atStart)
    {
        var place = atStart ? 0 : visibleObjs.Count;
        var rowsBefore = visibleObjs.Count;
        var isWhole = false;
        try
        {
            isWhole = SpawnRows(line, atStart, place);
        }
        finally
        {
            // Also if the filler throws: a part of a line must not stay, since the next try begins with its first row.
            while (!isWhole && visibleObjs.Count > rowsBefore) ReturnPooledObj(place);
        }
        if (!isWhole)
        {
            markForUpdate = true;
            return false;
        }

        var grown = Measure(visibleObjs[place]) - lineSizes[line];
        lineSizes[line] += grown;
        if (grown != 0) SetContentSize(ContentSize + grown);
        if (!atStart)
        {
            endLine++;
            return true;
        }
        // Keeps the visible rows in place: moves the content by the difference between the line's size and its estimate.
        if (grown != 0) ContentPosition += grown;
        firstPosition -= lineSizes[line] - grown + spacing;
        firstLine--;
        return true;
    }

    bool SpawnRows(int line, bool atStart, int place)
    {
        var first = line * ItemsPerLine;
        var end = Math.Min((line + 1) * ItemsPerLine, itemCount);
        for (var i = first; i < end; i++)
        {
            if (contentFiller!.SpawnBaseItem(i, Content!.Object) is not { } item) return false;
            visibleObjs.Insert(place + i - first, item);
            item.SigResized += itemResized;

            var rect = item.RectTransform;
            rect.Object.Active = true;
            SetUpListItemRectTransform(rect);
            contentFiller.FillBaseItem(i, item);
            if (!Layouts.IsRebuilding) Layouts.RebuildNow(rect);
            PlaceInLine(rect, i - first);

            if (atStart) rect.Object.SiblingIndex = backgroundContent ? 1 : 0;
            else rect.Object.SiblingIndex = Content.Object.Children.Count - (foregroundContent ? 2 : 1);
        }
        return true;
    }

    /// <summary>Returns the size of a row along the list. A row that hides when it is filled leaves no hole.</summary>
    float Measure(IListItem item) => item.RectTransform.Object.Active ? item.RectTransform.Area.Size[Axis] : 0;

    void DespawnFirstLine()
    {
        firstPosition += lineSizes[firstLine] + spacing;
        for (var i = GetLength(firstLine++); i > 0; i--) ReturnPooledObj(0);
    }

    void DespawnLastLine()
    {
        for (var i = GetLength(--endLine); i > 0; i--) ReturnPooledObj(visibleObjs.Count - 1);
    }

    int GetLength(int line) => Math.Min(ItemsPerLine, itemCount - line * ItemsPerLine);

    void ReturnPooledObj(int place)
    {
        var item = visibleObjs[place];
        visibleObjs.RemoveAt(place);
        item.SigResized -= itemResized;
        if (item.Exists() && contentFiller.Exists()) contentFiller.DespawnBaseItem(item);
    }

    public void ReturnAllToPool()
    {
        while (visibleObjs.Count > 0) ReturnPooledObj(visibleObjs.Count - 1);
        endLine = firstLine;
    }

    public void DestroyAllPoolObjects() => ReturnAllToPool();

    void Arrange()
    {
        var line = firstLine;
        var position = firstPosition;
        for (var i = 0; i < visibleObjs.Count; i++)
        {
            if (visibleObjs[i].Index / ItemsPerLine != line) position += lineSizes[line++] + spacing;
            var rect = visibleObjs[i].RectTransform;
            var at = rect.AnchoredPosition;
            at[Axis] = -Sign * position;
            rect.AnchoredPosition = at;
        }
    }

    void SetContentSize(float size)
    {
        var delta = Content!.SizeDelta;
        delta[Axis] = size;
        Content.SizeDelta = delta;
    }

    /// <summary>
    /// Moves later rows at once. Rows are only added or removed in the next frame, since this may be called during a layout.
    /// </summary>
    void OnItemResized(IListItem item)
    {
        if (isUpdating || ItemsPerLine != 1) return;
        var size = Measure(item);
        var grown = size - lineSizes[item.Index];
        if (grown == 0) return;
        lineSizes[item.Index] = size;
        SetContentSize(ContentSize + grown);
        Arrange();
        markForUpdate = true;
    }

    // Updates and input

    protected override void OnUpdate()
    {
        var window = Window.Area.Size;
        // Rows that stretch have other sizes in wider or narrower content.
        if (initialized && Content && Content.Area.Size[1 - Axis] is var breadth && breadth != knownBreadth)
        {
            knownBreadth = breadth;
            markForRefresh = true;
        }
        markForUpdate |= window != knownWindow;
        knownWindow = window;
        if (markForRefresh) Refresh(0, 0);
        if (markForUpdate) UpdateListItems();
        StepAutoScroll();
    }

    public override void OnPotentialDrag(PointerEvent e)
    {
        if (CanScroll) base.OnPotentialDrag(e);
    }

    public override void OnBeginDrag(PointerEvent e)
    {
        if (CanScroll) base.OnBeginDrag(e);
    }

    public override void OnDrag(PointerEvent e)
    {
        if (CanScroll) base.OnDrag(e);
    }

    /// <summary>The wheel and the keys take over from a glide, on purpose: a list that ignores them for seconds seems to hang.</summary>
    public override bool ScrollBy(Vector2 by)
    {
        if (!AllowUserInput) return false;
        ResetScroll();
        if (!base.ScrollBy(by)) return false;
        UpdateListItems();
        return true;
    }
}
