namespace Quillon.UI.Lists;

/// <summary>
/// Makes a scroll view snap to evenly spaced pages: to the nearest one, to the next one after a flick, or to the one where the flick would
/// have ended.
/// </summary>
public sealed class ScrollRectSnap : Component, IBeginDrag, IEndDrag
{
    [Authored] int StartScreen = 1;
    [Authored] int NumScreens = 1;
    [Authored] float SnapTime = 0.1f;
    [Authored] Ease SnapEase = Ease.OutCirc;
    /// <summary>The speed from which a drag counts as a flick, in units per second.</summary>
    [Authored] float InertiaCutOffMagnitude = 800;
    /// <summary>Whether the view snaps horizontally and vertically. Only applies to directions in which it scrolls.</summary>
    [Authored] bool SnapInH = true, SnapInV = true;
    [Authored] bool WrapAround = false;
    [Authored] bool ProjectEnd = false;
    [Authored] float MaxProjectTime = 0.3f;
    [Authored] bool AllowDrag = true;

    ScrollView scrollRect = null!;
    Tween? activeTween;
    (bool H, bool V) tweenedWays;
    Vector2 target;
    int dragStartNearest;
    /// <summary>The duration of a page turn that continues a flick, in seconds. Null for the default duration.</summary>
    float? flickTime;

    public event Action<int>? OnPageChanged;

    public int CurrentPage { get; private set; } = -1;
    public bool IsTransitioning => activeTween is { IsDone: false };
    /// <summary>
    /// Whether the view is moving to a page. If set to true, the view moves horizontally to the last chosen page. If set to false, it
    /// stops.
    /// </summary>
    public bool LerpH { get => IsTransitioning; set => Lerp(0, value); }
    public bool LerpV { get => IsTransitioning; set => Lerp(1, value); }

    float Duration => flickTime ?? SnapTime;
    int LastPage => Math.Max(NumScreens, 1) - 1;
    /// <summary>The axis along which the pages are arranged.</summary>
    int Axis => Snaps(0) ? 0 : 1;
    float Position => scrollRect.NormalizedPosition[Axis];

    protected override void OnStarted()
    {
        Refresh();
        SnapTo(StartScreen, immediate: false);
    }

    /// <summary>
    /// Applies a new number of pages. Inertia is turned on, since a flick is recognised by the speed that the view has after a drag.
    /// </summary>
    public void Refresh(int? numScreens = null)
    {
        NumScreens = numScreens ?? NumScreens;
        scrollRect = Get<ScrollView>()!;
        scrollRect.Inertia = true;
    }

    public void SnapTo(int page, bool immediate)
    {
        if (page >= 0 && page <= LastPage) Move(page, immediate ? 0 : Duration);
    }

    public void SnapToNext() =>
        SnapTo(WrapAround ? (CurrentPage + 1) % (LastPage + 1) : Math.Min(CurrentPage + 1, LastPage), immediate: false);
    public void SnapToPrevious() =>
        SnapTo(WrapAround ? (CurrentPage + LastPage) % (LastPage + 1) : Math.Max(CurrentPage - 1, 0), immediate: false);

    bool Snaps(int axis) => axis == 0 ? scrollRect.Horizontal && SnapInH : scrollRect.Vertical && SnapInV;

    /// <summary>Moves to a page. Along an axis without pages, the view continues to glide.</summary>
    void Move(int page, float seconds)
    {
        var inH = Snaps(0);
        var inV = Snaps(1);
        var speed = scrollRect.Velocity;
        if (!inH && !inV) return;
        var point = GetPoint(page);
        target = new(inH ? point : target.X, inV ? point : target.Y);
        scrollRect.StopMoving();
        scrollRect.Velocity = new(inH ? 0 : speed.X, inV ? 0 : speed.Y);
        Lerp(inH, inV, seconds);
    }

    void Lerp(int axis, bool moves)
    {
        var (inH, inV) = IsTransitioning ? tweenedWays : default;
        if (moves) Lerp(inH || axis == 0, inV || axis == 1, Duration);
        else activeTween?.Kill();
    }

    void Lerp(bool inH, bool inV, float seconds)
    {
        activeTween?.Kill();
        tweenedWays = (inH, inV);
        if (seconds <= 0) Place(target);
        else activeTween = Tweens.To(() => scrollRect.NormalizedPosition, Place, target, seconds).SetEase(SnapEase).SetOwner(this);

        void Place(Vector2 position)
        {
            var now = scrollRect.NormalizedPosition;
            scrollRect.NormalizedPosition = new(inH ? position.X : now.X, inV ? position.Y : now.Y);
        }
    }

    float GetPoint(int page) => page / (float)Math.Max(LastPage, 1);
    int FindNearest(float position) => (int)MathF.Ceiling(Math.Clamp(position, 0, 1) * LastPage - 0.5f);

    protected override void OnUpdate()
    {
        var page = FindNearest(Position);
        if (page == CurrentPage) return;
        CurrentPage = page;
        OnPageChanged?.Invoke(page);
    }

    public void OnBeginDrag(PointerEvent e)
    {
        if (!AllowDrag) return;
        dragStartNearest = FindNearest(Position);
        activeTween?.Kill();
    }

    public void OnEndDrag(PointerEvent e)
    {
        if (!AllowDrag || !Snaps(Axis)) return;

        var speed = scrollRect.Velocity[Axis];
        flickTime = null;
        if (ProjectEnd)
        {
            // Finds the page at which the view would stop if its speed decreased by a fixed fraction per second.
            var length = scrollRect.Content is { } content && content ? Math.Max(content.Area.Size[Axis], 1) : 1;
            var page = FindNearest(Position + speed / MathF.Log(Math.Clamp(scrollRect.DecelerationRate, 0.001f, 0.999f)) / length);
            var point = GetPoint(page);
            Logger.Log($"Snapping to {point * length}");

            var way = Math.Abs(point - Position) * length;
            // Later page turns take the same time. It mustn't become 0, or they wouldn't be animated.
            if (way > 0) flickTime = Math.Min(MaxProjectTime, way / Math.Max(Math.Abs(speed), 1));
            Move(page, Duration);
            return;
        }

        var nearest = FindNearest(Position);
        if (nearest == dragStartNearest && scrollRect.Velocity.Length() > InertiaCutOffMagnitude && speed is < 0 or > 1)
            nearest = Math.Clamp(nearest - Math.Sign(speed), 0, LastPage);
        Move(nearest, Duration);
    }
}
