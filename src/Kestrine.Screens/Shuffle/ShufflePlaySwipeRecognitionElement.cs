namespace Kestrine.Screens.Shuffle;

/// <summary>
/// Turns a short drag to the side, or the mouse wheel, into a step to the next or the previous song: one step for each touch, however far
/// the finger moves. Controls that lie on this element still receive taps.
/// </summary>
public sealed class ShufflePlaySwipeRecognitionElement : UIElement, IBeginDrag, IDrag, IScroll, ITurnsWithKeys
{
    const float InchesForSwipeTrigger = 0.2f;
    const float DelayBetweenSwipes = 0.25f;

    [Inject] readonly DeviceProfile deviceProfile = null!;

    [Authored] SceneObject? cover = null;

    Action? onSwipeNextAction, onSwipePreviousAction;
    double timeOfLastSuccessfullSwipe;
    /// <summary>The ids of fingers whose drag may still cause a step.</summary>
    readonly HashSet<int> swiping = [];

    public void Setup(Action onSwipeNextAction, Action onSwipePreviousAction)
    {
        this.onSwipeNextAction = onSwipeNextAction;
        this.onSwipePreviousAction = onSwipePreviousAction;
    }

    protected override void OnEnabled() => timeOfLastSuccessfullSwipe = Time.Unscaled;

    bool HasRested => Time.Unscaled - timeOfLastSuccessfullSwipe > DelayBetweenSwipes;

    public void OnBeginDrag(PointerEvent e)
    {
        if (HasRested) swiping.Add(e.Id);
        else swiping.Remove(e.Id);
    }

    public void OnDrag(PointerEvent e)
    {
        var way = e.Position - e.PressPosition;
        if (!swiping.Contains(e.Id) || way.Length() / deviceProfile.Dpi <= InchesForSwipeTrigger) return;
        // Two fingers side by side make one swipe.
        swiping.Clear();
        Step(isNext: way.X <= 0);
    }

    public void OnScroll(PointerEvent e)
    {
        if (HasRested) Step(isNext: e.Scroll.Y < e.Scroll.X);
    }

    public void HandleNextSongPressed() => onSwipeNextAction?.Invoke();
    public void HandlePreviousSongPressed() => onSwipePreviousAction?.Invoke();

    public bool TurnsFrom(SceneObject control) => control == cover;
    public void Turn(bool forwards) => Step(forwards);

    void Step(bool isNext)
    {
        timeOfLastSuccessfullSwipe = Time.Unscaled;
        if (isNext) HandleNextSongPressed();
        else HandlePreviousSongPressed();
    }
}
