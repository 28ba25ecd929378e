using System.Collections;

namespace Kestrine.Game.UI.Scrolling;

/// <summary>
/// Turns a horizontal scroll view into pages, one for each active child of its content. A short quick swipe turns one page.
/// </summary>
public sealed class HorizontalScrollSnap : Component, IBeginDrag, IDrag, IEndDrag
{
    const float EasingRate = 10, FastSwipeSeconds = 0.5f;

    /// <summary>The parent of the page bullets: each active child carries a toggle for one page.</summary>
    [Authored] SceneObject? Pagination = null;
    /// <summary>
    /// The objects with the buttons that turn the pages. Each has a <see cref="UIButton"/> or a plain <see cref="Button"/>.
    /// </summary>
    [Authored] SceneObject? NextButton = null, PrevButton = null;
    [Authored] bool UseFastSwipe = true;
    /// <summary>The shortest distance of a quick swipe, in units of the canvas.</summary>
    [Authored] float FastSwipeThreshold = 100;
    [Authored] int startingScreen = 0;

    ScrollView scrollView = null!;
    int scrollFromScreen = -1, target;
    float dragStart;
    double dragStartTime;

    /// <summary>Raised whenever the current page is set, even if it stays the same. This also happens at the start of each drag.</summary>
    public event Action<int>? OnScreenCentered;

    public int CurrentScreen { get; private set; } = -1;
    public bool Scrolling { get; private set; }
    public int NumScreens => scrollView.Content is { } content && content ? content.Object.Children.Count(static child => child.Active) : 0;

    float Position
    {
        get => scrollView.NormalizedPosition.X * (NumScreens - 1);
        set => scrollView.NormalizedPosition = scrollView.NormalizedPosition with { X = NumScreens > 1 ? value / (NumScreens - 1) : 0 };
    }

    int LastScreen => Math.Max(0, NumScreens - 1);
    int NearestScreen => Math.Clamp((int)MathF.Round(Position), 0, LastScreen);

    protected override void OnCreated()
    {
        scrollView = Get<ScrollView>()!;
        if (scrollView is ScrollRectExtended extended)
            extended.OnShowAndRebuild += _ => Refresh();
        Connect(NextButton, NextScreen);
        Connect(PrevButton, PreviousScreen);

        static void Connect(SceneObject? button, Action turn)
        {
            if (!button) return;
            if (button.Get<Button>() is { } plain && plain) plain.Clicked += turn;
            else button.Get<UIButton>().TryAddListener(turn);
        }
    }

    protected override void OnEnabled() => Refresh();

    protected override void OnStarted() => Refresh();

    protected override void OnDisabled() => Scrolling = false;

    /// <summary>Goes to the starting page. To be called when pages were added or removed while the view is shown.</summary>
    public void Refresh()
    {
        // Until the layout has placed the pages, there is no distance to scroll.
        if (scrollView.Content is { } content && content && !Layouts.IsRebuilding) Layouts.RebuildNow(content);
        CurrentScreen = -1;
        Scrolling = false;
        var arrives = startingScreen >= 0 && scrollFromScreen >= 0;
        SetScreen(arrives ? scrollFromScreen : startingScreen);
        if (arrives) ScrollTo(startingScreen);
    }

    /// <summary>Sets the page to start at when the view next appears or is refreshed.</summary>
    /// <param name="scrollFromIndex">
    /// The page from which the view scrolls to the starting page. If negative, the view doesn't scroll.
    /// </param>
    public void SetStartingScreen(int screenIndex, int scrollFromIndex = -1)
    {
        startingScreen = screenIndex;
        scrollFromScreen = scrollFromIndex;
    }

    public void SetScreen(int index)
    {
        if (!Choose(index)) return;
        Scrolling = false;
        scrollView.StopMoving();
        Position = CurrentScreen;
    }

    public void ScrollTo(int index)
    {
        if (Choose(index)) EaseTo(CurrentScreen);
    }

    void EaseTo(int page)
    {
        target = page;
        Scrolling = true;
    }

    public IEnumerator ScrollToCoroutine(int index)
    {
        ScrollTo(index);
        while (this && Scrolling)
            yield return null;
    }

    // These methods turn to the page beside the one in the middle of the view. The new page becomes the current one when the view reaches
    // it, but its bullet is lit at once.

    public void NextScreen() => Turn(NearestScreen + 1);
    public void PreviousScreen() => Turn(NearestScreen - 1);

    // These methods turn to the page beside the current one, wherever the view is scrolled to.

    public void NextScreenCommand() => Turn(CurrentScreen + 1);
    public void PrevScreenCommand() => Turn(CurrentScreen - 1);

    /// <summary>Sets the current page without scrolling to it.</summary>
    public void SetCurrentScreen(int index)
    {
        CurrentScreen = index;
        OnScreenCentered?.Invoke(index);
    }

    void Turn(int page)
    {
        if (page < 0 || page >= NumScreens) return;
        EaseTo(page);
        ShowBullets(page);
    }

    bool Choose(int index)
    {
        index = Math.Clamp(index, 0, LastScreen);
        // The current page can be chosen again while the view is turning to another.
        if (index == CurrentScreen && (!Scrolling || index == target) || NumScreens == 0) return false;
        SetCurrentScreen(index);
        ShowBullets(index);
        return true;
    }

    void ShowBullets(int shown)
    {
        if (!Pagination) return;
        foreach (var (page, bullet) in Pagination.Children.Where(static child => child.Active).Index())
            if (bullet.Get<Toggle>() is { } toggle && toggle)
                toggle.IsOn = page == shown;
    }

    public void OnBeginDrag(PointerEvent e)
    {
        Scrolling = false;
        SetCurrentScreen(NearestScreen);
        dragStart = scrollView.Content!.AnchoredPosition.X;
        dragStartTime = Time.Unscaled;
    }

    /// <summary>Stops scrolling to a page while the player drags, even if the scrolling began during the drag.</summary>
    public void OnDrag(PointerEvent e) => Scrolling = false;

    public void OnEndDrag(PointerEvent e)
    {
        if (!scrollView.Horizontal) return;
        var travel = dragStart - scrollView.Content!.AnchoredPosition.X;
        var isQuick = UseFastSwipe && Time.Unscaled - dragStartTime <= FastSwipeSeconds && Math.Abs(travel) > FastSwipeThreshold;
        Turn(Math.Clamp(isQuick ? CurrentScreen + Math.Sign(travel) : NearestScreen, 0, LastScreen));
    }

    protected override void OnUpdate()
    {
        if (!Scrolling) return;
        // The target page may have been removed meanwhile.
        if (target > LastScreen)
        {
            target = LastScreen;
            ShowBullets(target);
        }
        scrollView.StopMoving();
        Position = float.Lerp(Position, target, Math.Min(1, EasingRate * Time.UnscaledDelta));
        if (Math.Abs(Position - target) > 0.002f) return;
        Position = target;
        Scrolling = false;
        SetCurrentScreen(target);
    }
}
