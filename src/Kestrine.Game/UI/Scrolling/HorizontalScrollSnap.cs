using System.Collections;

namespace Kestrine.Game.UI.Scrolling;

/// <summary>
/// Turns a horizontal scroll view into pages, one for each active child of its content. A short quick swipe turns one page.
/// </summary>
public sealed class HorizontalScrollSnap : Component, IBeginDrag, IDrag, IEndDrag
{
    const float EasingRate = 10, FastSwipeSeconds = 0.5f;

    /// <summary>Its active children carry a toggle for each page.</summary>
    [Authored] SceneObject? Pagination = null;
    /// <summary>Each carries one of the game's buttons, or a plain one.</summary>
    [Authored] SceneObject? NextButton = null, PrevButton = null;
    [Authored] bool UseFastSwipe = true;
    /// <summary>How far a quick swipe must reach, in units of the canvas.</summary>
    [Authored] float FastSwipeThreshold = 100;
    [Authored] int startingScreen = 0;

    ScrollView scrollView = null!;
    int scrollFromScreen = -1, target;
    float dragStart;
    double dragStartTime;

    /// <summary>Also when a finger takes hold of a page, and when the view comes back to it.</summary>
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

    /// <summary>Goes to the starting page. To be called when pages came or went, unless it is hidden.</summary>
    public void Refresh()
    {
        // Where a layout places the pages, there is no way to go before it has.
        if (scrollView.Content is { } content && content && !Layouts.IsRebuilding) Layouts.RebuildNow(content);
        (CurrentScreen, Scrolling) = (-1, false);
        var arrives = startingScreen >= 0 && scrollFromScreen >= 0;
        SetScreen(arrives ? scrollFromScreen : startingScreen);
        if (arrives) ScrollTo(startingScreen);
    }

    /// <summary>For the next time that it appears or is refreshed.</summary>
    /// <param name="scrollFromIndex">The page that is seen first, if not the same.</param>
    public void SetStartingScreen(int screenIndex, int scrollFromIndex = -1) =>
        (startingScreen, scrollFromScreen) = (screenIndex, scrollFromIndex);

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

    void EaseTo(int page) => (target, Scrolling) = (page, true);

    public IEnumerator ScrollToCoroutine(int index)
    {
        ScrollTo(index);
        while (this && Scrolling)
            yield return null;
    }

    // The page counts as the current one once it is there. Its bullet is lit at once.

    public void NextScreen() => Turn(NearestScreen + 1);
    public void PreviousScreen() => Turn(NearestScreen - 1);

    // From the current page, wherever the view has come to.

    public void NextScreenCommand() => Turn(CurrentScreen + 1);
    public void PrevScreenCommand() => Turn(CurrentScreen - 1);

    /// <summary>Nothing moves.</summary>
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
        // It may be turning away from the current one.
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

    /// <summary>The finger has its way, also against a page that was asked for meanwhile.</summary>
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
        // Its page may have gone meanwhile.
        if (target > LastScreen) ShowBullets(target = LastScreen);
        scrollView.StopMoving();
        Position = float.Lerp(Position, target, Math.Min(1, EasingRate * Time.UnscaledDelta));
        if (Math.Abs(Position - target) > 0.002f) return;
        Position = target;
        Scrolling = false;
        SetCurrentScreen(target);
    }
}
