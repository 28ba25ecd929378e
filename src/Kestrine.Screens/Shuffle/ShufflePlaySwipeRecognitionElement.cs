namespace Kestrine.Screens.Shuffle;

/// <summary>
/// Changes to the next or the previous song if the player drags a finger a short way to the side, or turns the mouse wheel. Each touch
/// changes the song only once, no matter how far the finger moves. Buttons on top of this element still receive taps.
/// </summary>
public sealed class ShufflePlaySwipeRecognitionElement : UIElement, IBeginDrag, IDrag, IScroll, ITurnsWithKeys
{
    const float InchesForSwipeTrigger = 0.2f;
    const float DelayBetweenSwipes = 0.25f;

    [Inject] readonly DeviceProfile deviceProfile = null!;

    [Authored] SceneObject? cover = null;

    Action? onSwipeNextAction, onSwipePreviousAction;
    double timeOfLastSuccessfullSwipe;
    /// <summary>The ids of the fingers that can still change the song.</summary>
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
        // Two fingers that move together change the song only once.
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
