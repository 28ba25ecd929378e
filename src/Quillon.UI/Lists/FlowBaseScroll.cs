namespace Quillon.UI.Lists;

/// <summary>
/// A list of any length in which only the visible rows exist. Rows are arranged in lines along the scroll axis. The size of a line is
/// estimated until it is first shown. If the estimate was wrong, the lines after it move.
/// </summary>
/// <remarks>Whatever the direction, all positions are distances from the content's start, and increase towards later lines.</remarks>
public abstract partial class FlowBaseScroll : SmoothScrollRect
{
    public enum ScrollDirection { Vertical = 0, Horizontal = 1 }

    [Authored] bool initializeOnStart = true;
    [Authored] ScrollDirection scrollDir;
    /// <summary>Whether the first line is at the bottom instead of the top, or at the right instead of the left.</summary>
    [Authored] bool flipFillDirection;
    /// <summary>The padding at the left, right, top and bottom.</summary>
    [Authored] Vector4 padding;
    [Authored] float spacing;
    /// <summary>Children of the content that are drawn behind all rows, and in front of them.</summary>
    [Authored] UIRect? backgroundContent, foregroundContent;

    readonly List<IListItem> visibleObjs = [];
    readonly Action<IListItem> itemResized;
    IListFiller? contentFiller;
    /// <summary>The sizes of all lines, measured or estimated.</summary>
    float[] lineSizes = [];
    int itemCount, lineCount;
    /// <summary>The range of lines that have rows. It includes firstLine, which is at firstPosition, but not endLine.</summary>
    int firstLine, endLine;
    float firstPosition;
    /// <summary>The position of the content for which the rows were last chosen.</summary>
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

    /// <summary>The number of rows side by side in each line.</summary>
    protected virtual int ItemsPerLine => 1;
    /// <summary>Sets a row's anchors before it is filled.</summary>
    protected abstract void SetUpListItemRectTransform(UIRect rect);
    /// <summary>Places a row within its line, after it was filled and has its size.</summary>
    protected virtual void PlaceInLine(UIRect rect, int indexInLine) { }

    protected int Axis => scrollDir == ScrollDirection.Vertical ? 1 : 0;
    /// <summary>The side of the content's start: 1 is the top or the right, 0 the bottom or the left.</summary>
    protected int StartAnchor => (Axis == 1) != flipFillDirection ? 1 : 0;
    protected override Vector2 HomeCorner => Axis == 1 ? new(0, StartAnchor) : new(StartAnchor, 1);
    /// <summary>The direction in which the content moves along its axis when the list scrolls to later rows.</summary>
    int Sign => StartAnchor == 1 ? 1 : -1;
    public int ContentScrollDirectionMultiplier => Sign;
    public bool ContentScrollsInPositiveDirection => Sign > 0;
    /// <summary>1 if later rows are to the right of earlier ones or above them, otherwise −1.</summary>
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
    /// <summary>The length of the content before the viewport.</summary>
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

    // Visible rows

    public int GetVisibleListItemCount() => visibleObjs.Count;
    /// <summary>Returns a visible item by its index among the visible ones, in the order of the list.</summary>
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

    // Rebuilding

    /// <summary>Creates all rows again, and scrolls to the first one.</summary>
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
        min[Axis] = StartAnchor;
        max[Axis] = StartAnchor;
        pivot[Axis] = StartAnchor;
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

    /// <summary>
    /// Changes the direction. Only for a list that hasn't shown any rows yet: rows and content would keep their shape for the old
    /// direction.
    /// </summary>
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

    /// <summary>
    /// Fills all rows again. The list keeps its position relative to the first visible row, and then scrolls by the offset.
    /// </summary>
    public void RefreshContent(float offset = 0) => Refresh(0, offset);

    public void RefreshContent(float paddingLeft, float paddingRight, float paddingTop, float paddingBottom, float spacing)
    {
        padding = new(paddingLeft, paddingRight, paddingTop, paddingBottom);
        this.spacing = spacing;
        RefreshContent();
    }

    /// <summary>Refreshes the list in the next frame, only once, however often this is called.</summary>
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

    /// <summary>Requests all rows again, and scrolls to <paramref name="offset"/> units after an item's start.</summary>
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
        // If the item no longer exists, its offset doesn't apply.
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

        // The rows' sizes are only known now. If they are smaller than estimated, the position may be beyond the end. If they are larger,
        // there may be enough content to scroll by the whole offset.
        var position = Math.Min(ContentPosition + missing, LastPosition);
        if (position == ContentPosition) return;
        ContentPosition = position;
        UpdateListItems();
    }

    // Recycling

    void Scrolled()
    {
        // Having no visible rows is an error, unless the list is empty or its filler can't provide rows yet.
        if (visibleObjs.Count > 0 || lineCount == 0 || markForUpdate || !CanSpawnItems)
        {
            UpdateListItems();
            return;
        }
        EngineLog.Warning("Something bad happened and now there are no visible items in the list. "
            + "Since we have no idea what items need to be generate we are going to rebuild the list from the beginning.");
        RebuildContent();
    }

    /// <summary>Removes the lines that have left the viewport, and adds those that have come into it.</summary>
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

            // Earlier lines are added first, since this can move the content.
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

    /// <summary>Whether a line must be added at the end. At least one is kept, even if only padding or a gap is visible.</summary>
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

    /// <summary>Returns the end of the last line that currently has rows, including the spacing after it.</summary>
    float GetEndPosition()
    {
        var position = firstPosition;
        for (var line = firstLine; line < endLine; line++) position += lineSizes[line] + spacing;
        return position;
    }

    float GetLastPosition() => GetEndPosition() - lineSizes[endLine - 1] - spacing;

    /// <summary>Adds a line's rows. False if the filler can't provide them yet: they are requested again in the next frame.</summary>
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
            // Runs even if the filler throws: an incomplete line must not stay, since the next try begins with its first row.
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
        // The content is moved by the difference between the line's size and its estimate, so that the visible rows stay in place.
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

    /// <summary>Returns the size of a row along the list. A row that is hidden when it is filled takes no space.</summary>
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
    /// Moves the rows after a row whose size has changed. Rows are only added or removed in the next frame, since this may be called during
    /// a layout.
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
        // If the content gets wider or narrower, the sizes of rows that stretch with it change.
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

    /// <summary>
    /// Scrolls by the wheel or the keys. This stops an automatic scroll, since a list that ignores them for seconds seems to hang.
    /// </summary>
    public override bool ScrollBy(Vector2 by)
    {
        if (!AllowUserInput) return false;
        ResetScroll();
        if (!base.ScrollBy(by)) return false;
        UpdateListItems();
        return true;
    }
}
