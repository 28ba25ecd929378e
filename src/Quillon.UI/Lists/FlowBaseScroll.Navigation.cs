namespace Quillon.UI.Lists;

// This part jumps and scrolls to rows, and snaps to a row when the list stops.
public abstract partial class FlowBaseScroll
{
    /// <summary>The part of the viewport to which an item is moved.</summary>
    public enum ListAnchor { Beginning = 0, Middle = 1, End = 2 }
    /// <summary>The part of the item that is moved to the viewport's anchor.</summary>
    public enum ItemAnchor { Beginning = 0, Middle = 1, End = 2 }
    public enum SnapType { None = 0, SnapToStart = 1, SnapToMiddle = 2, SnapToEnd = 3 }

    /// <summary>The distance from an end within which the list counts as being at that end.</summary>
    const float AT_BOUNDS_THRESHOLD = 5;
    const float DefaultDuration = 10000;
    /// <summary>The maximum number of corrections of a jump. Rows are only measured when they appear, which can move the target.</summary>
    const int MaxCorrections = 4;

    [Authored] SnapType snapType;
    /// <summary>The speed below which a gliding list snaps to a row.</summary>
    [Authored] float snapVelocityThreshold = 10;
    [Authored] float scrollEndThreshold = 0.5f;
    /// <summary>Whether a jump stops at the list's ends. Otherwise it may go beyond them, and the list springs back.</summary>
    [Authored] bool adjustScrollTargetsAtBoundaries = true;
    /// <summary>Whether a jump to the first or last item also shows the padding beside it.</summary>
    [Authored] bool lineUpSnapWithPadding;

    readonly record struct Goal(int Index, ListAnchor ListAnchor, ItemAnchor ItemAnchor, float Offset);

    Goal? goal;
    double scrollingStart;
    float scrollDuration;
    Action? lateUpdateComplete;

    public bool IsAutoScrolling => goal is not null;
    public bool IsAtStart() => ContentPosition <= AT_BOUNDS_THRESHOLD;
    public bool IsAtEnd() => SpaceAfterEnd <= AT_BOUNDS_THRESHOLD;

    public void AddLateUpdateCompleteCallback(Action callback) => lateUpdateComplete += callback;
    public void RemoveLateUpdateCompleteCallback(Action callback) => lateUpdateComplete -= callback;

    public void GoToStart() => GoToListItem(0);
    public void GoToEnd() => GoToListItem(GetLastIndex(), ListAnchor.End, ItemAnchor.End);
    public void ScrollToStart() => ScrollToListItem(0);
    public void ScrollToEnd() => ScrollToListItem(GetLastIndex(), ListAnchor.End, ItemAnchor.End);

    // These methods choose the item by the list's length. If the list is empty, they do nothing.

    public void GoToStartElement() => GoTo(static count => 0, ListAnchor.Beginning);
    public void GoToMiddleElement() => GoTo(static count => count / 2, ListAnchor.Middle);
    public void GoToNearLastElement() => GoTo(NearLast, ListAnchor.Middle);
    public void GoToLastElement() => GoTo(static count => count - 1, ListAnchor.End);
    public void GoToStartOfRandomElement() => GoTo(AnyButLast, ListAnchor.Beginning);
    public void ScrollToStartElement() => ScrollTo(static count => 0, ListAnchor.Beginning);
    public void ScrollToMiddleElement() => ScrollTo(static count => count / 2, ListAnchor.Middle);
    public void ScrollToNearLastElement() => ScrollTo(NearLast, ListAnchor.Middle);
    public void ScrollToLastElement() => ScrollTo(static count => count - 1, ListAnchor.End);
    public void ScrollToStartOfRandomElement() => ScrollTo(AnyButLast, ListAnchor.Beginning);

    static int NearLast(int count) => Math.Max(0, count - 4);
    static int AnyButLast(int count) => Random.Shared.Next(Math.Max(1, count - 1));

    void GoTo(Func<int, int> choose, ListAnchor anchor)
    {
        if (GetFilledCount() is > 0 and var count) GoToListItem(choose(count), anchor, (ItemAnchor)anchor);
    }

    void ScrollTo(Func<int, int> choose, ListAnchor anchor)
    {
        if (GetFilledCount() is > 0 and var count) ScrollToListItem(choose(count), anchor, (ItemAnchor)anchor);
    }

    int GetFilledCount() => contentFiller.Exists() ? contentFiller.GetBaseItemCount() : 0;

    /// <summary>
    /// Refills the list, and jumps to an item: the chosen part of the item is placed at the chosen part of the viewport, as far as the
    /// list's ends allow.
    /// </summary>
    public void GoToListItem(int itemIndex, ListAnchor listAnchor = ListAnchor.Beginning, ItemAnchor itemAnchor = ItemAnchor.Beginning)
    {
        if (!initialized) Initialize();
        if (!HasFiller() || !initialized) return;
        Check(itemIndex, nameof(GoToListItem));
        StopMoving();
        LayOut(itemIndex, 0);
        var there = GetGoalOfJump(itemIndex, listAnchor, itemAnchor);
        for (var i = 0; i < MaxCorrections
            && GetPosition(there, adjustScrollTargetsAtBoundaries) is var position && position != ContentPosition; i++)
        {
            ContentPosition = position;
            UpdateListItems();
        }
    }

    /// <summary>
    /// Returns the target of a jump. For the first and the last item, some anchors are changed: otherwise, the item could be cut off or
    /// out of sight.
    /// </summary>
    Goal GetGoalOfJump(int index, ListAnchor listAnchor, ItemAnchor itemAnchor)
    {
        if (index == 0)
        {
            // Without this, the jump could go beyond the list's start.
            if (!adjustScrollTargetsAtBoundaries && itemAnchor != ItemAnchor.Beginning) listAnchor = ListAnchor.Beginning;
            return new(index, listAnchor, ItemAnchor.Beginning, lineUpSnapWithPadding ? -StartPadding : 0);
        }
        if (index < itemCount - 1) return new(index, listAnchor, itemAnchor, 0);
        if (itemAnchor != ItemAnchor.End) return new(index, ListAnchor.Beginning, ItemAnchor.Beginning, 0);
        return new(index, listAnchor, itemAnchor, lineUpSnapWithPadding ? EndPadding : 0);
    }

    /// <summary>Scrolls to an item within <paramref name="scrollDelta"/> milliseconds, accelerating.</summary>
    public void ScrollToListItem(int itemIndex, ListAnchor listAnchor = ListAnchor.Beginning, ItemAnchor itemAnchor = ItemAnchor.Beginning,
        float offset = 0, float scrollDelta = DefaultDuration)
    {
        if (!initialized) Initialize();
        if (!initialized || IsContentSmallerThanViewport()) return;
        Check(itemIndex, nameof(ScrollToListItem));
        StopMoving();
        goal = new(itemIndex, listAnchor, itemAnchor, offset);
        scrollingStart = Time.Unscaled;
        scrollDuration = scrollDelta / 1000;
    }

    /// <summary>Stops an automatic scroll at its current position.</summary>
    public void ResetScroll() => goal = null;

    int GetLastIndex() => Math.Max(0, (contentFiller.Exists() ? contentFiller.GetBaseItemCount() : itemCount) - 1);

    void Check(int itemIndex, string caller)
    {
        if (itemIndex < 0)
            Logger.Error(
                FlowListErrors.ItemOutOfRange.Code,
                $"[ListScrollRect] {caller}: itemIndex ({itemIndex}) must be greater than of equal to 0.");
        else if (itemCount > 0 && itemIndex >= itemCount && itemIndex > GetLastIndex())
            Logger.Error(
                FlowListErrors.ItemOutOfRange.Code,
                $"[ListScrollRect] {caller}: itemIndex ({itemIndex}) must be less than the item count ({itemCount}).");
    }

    /// <summary>Returns the scroll position at which a jump or an automatic scroll ends.</summary>
    float GetPosition(Goal goal, bool isWithinEnds = true)
    {
        if (lineCount == 0) return 0;
        var line = Math.Clamp(goal.Index / ItemsPerLine, 0, lineCount - 1);
        var position = GetLinePosition(line) + goal.Offset
            + lineSizes[line] * (int)goal.ItemAnchor / 2 - ViewportSize * (int)goal.ListAnchor / 2;
        return isWithinEnds || IsContentSmallerThanViewport() ? Math.Clamp(position, 0, LastPosition) : position;
    }

    void StepAutoScroll()
    {
        if (IsAutoScrolling && IsContentSmallerThanViewport()) ResetScroll();
        if (goal is not { } there) return;

        var target = GetPosition(there);
        var passed = scrollDuration > 0 ? Math.Min(1, (float)(Time.Unscaled - scrollingStart) / scrollDuration) : 1;
        var isLast = passed >= 1 || MathF.Abs(target - ContentPosition) <= scrollEndThreshold;
        ContentPosition = isLast ? target : float.Lerp(ContentPosition, target, passed);
        UpdateListItems();
        if (!isLast) return;

        // Rows that are shown for the first time may have moved the goal a little.
        if (GetPosition(there) is var moved && moved != ContentPosition)
        {
            ContentPosition = moved;
            UpdateListItems();
        }
        goal = null;
    }

    protected override void OnLateUpdate()
    {
        if (CanScroll)
        {
            var before = Velocity;
            base.OnLateUpdate();
            var isSlow = Velocity.LengthSquared() <= snapVelocityThreshold * snapVelocityThreshold;
            // A listener may have started to scroll elsewhere.
            if (!IsAutoScrolling && !IsDragged && isSlow && Velocity.LengthSquared() < before.LengthSquared()) Snap(before);
        }
        // The rows may be those of another position: if the list was moved away and back within a frame, only the first movement has raised
        // an event.
        if (ContentPosition != filledPosition) UpdateListItems();
        lateUpdateComplete?.Invoke();
    }

    void Snap(Vector2 velocity)
    {
        if (snapType == SnapType.None || visibleObjs.Count == 0 || IsContentSmallerThanViewport()) return;
        var towardsLater = velocity[Axis] * Sign > 0 ? 1 : 0;
        var place = towardsLater + snapType switch
        {
            SnapType.SnapToStart => 0,
            SnapType.SnapToMiddle => visibleObjs.Count / 2,
            _ => visibleObjs.Count - 1,
        };
        var anchor = (int)snapType - 1;
        ScrollToListItem(visibleObjs[Math.Min(place, visibleObjs.Count - 1)].Index, (ListAnchor)anchor, (ItemAnchor)anchor, 0, -1);
    }
}
