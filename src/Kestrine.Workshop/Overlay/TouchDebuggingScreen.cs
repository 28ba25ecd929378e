/*
 * Draws markers for touch events and colours the background by how many fingers sent one. A
 * listener registered with the input controller turns drag callbacks into phases and passes them
 * to UpdateTouch, which updates the finger's marker and, when a touch ends, one of the end
 * markers. OnLateUpdate then shows the times and the colour and empties the set of fingers for the
 * next frame. Each marker fades by its own timer. The listener stays registered until OnDestroyed
 * stops it.
 */
namespace Kestrine.Workshop.Overlay;

/// <summary>
/// Shows every touch as the game receives it: each finger's position and phases, and where touches ended. The background's colour tells the
/// number of fingers.
/// </summary>
public sealed class TouchDebuggingScreen : UIScreen, IIgnoresBackButton
{
    const int MaxNumTouchObjects = 5;

    [Inject] readonly InputController inputController = null!;

    [Authored] TouchDebuggingTouchElement touchObjectPrefab = null!;
    [Authored] TouchDebuggingTouchElement endObjectPrefab = null!;
    [Authored] Image background = null!;
    [Authored] Color defaultBackgroundColour, oneTouchBackgroundColour, twoTouchBackgroundColour, moreTouchesBackgroundColour;
    [Authored] TamberText timeText = null!;
    [Authored] TamberText lateTimeText = null!;
    [Authored] OverlayWidget widget = null!;

    /// <summary>
    /// Fingers with an event since the last late update. As a set, it counts a finger once however
    /// many events it sent.
    /// </summary>
    readonly HashSet<int> activeTouches = [];
    TouchDebuggingTouchElement[] touchObjects = [], endedObjects = [];
    TouchDebuggingInputListener touchListener = null!;
    /// <summary>
    /// nextEndedObject is the end marker to use next. touchUpdateIndex numbers the events of all
    /// fingers in one sequence, so their order can be compared between markers.
    /// </summary>
    int nextEndedObject, touchUpdateIndex;
    /// <summary>
    /// maxTimeDelta is the largest delta seen since the screen opened, not that of the current
    /// frame.
    /// </summary>
    double startingTime, maxTimeDelta;

    public override bool ShouldLockInteractionDuringTransition => false;

    protected override void OnStarted()
    {
        touchObjects = Create(touchObjectPrefab);
        endedObjects = Create(endObjectPrefab);
        // Created after the markers, because it registers itself at once and its events index into
        // both arrays.
        touchListener = new(inputController, UpdateTouch);
        startingTime = Time.Precise;
        widget.SetCloseCallback(CloseAndDestroy);
    }

    static TouchDebuggingTouchElement[] Create(TouchDebuggingTouchElement prefab) =>
        [.. Enumerable.Range(0, MaxNumTouchObjects)
            .Select(_ => prefab.Object.Instantiate(prefab.Object.Parent).Get<TouchDebuggingTouchElement>()!)];

    protected override void OnDestroyed()
    {
        // The listener is still null if the screen is destroyed before OnStarted has run.
        touchListener?.Stop();
        base.OnDestroyed();
    }

    public void CloseAndDestroy() => Close(() => Object.Destroy());

    /// <summary>Hides the background and the button that closes the screen. For callers that close the screen themselves.</summary>
    public void HideBackground()
    {
        widget.HideVisuals(true);
        widget.Object.Active = false;
    }

    public void UpdateTouch(TouchInput touch, TouchPhase phase)
    {
        maxTimeDelta = Math.Max(maxTimeDelta, touch.LastSystemTimeDelta);
        // Finger ids from 5 up have no marker of their own, but they still count for the
        // background and get an end marker.
        if (touch.FingerId < MaxNumTouchObjects) Show(touchObjects[touch.FingerId]);
        if (phase is TouchPhase.Ended or TouchPhase.Canceled)
        {
            Show(endedObjects[nextEndedObject]);
            // The end markers are reused in turn: the first five ends fill 0 to 4, and the sixth
            // replaces the one at 0.
            nextEndedObject = (nextEndedObject + 1) % MaxNumTouchObjects;
        }
        activeTouches.Add(touch.FingerId);
        // Raised only after the markers are updated, so a finger's marker and its end marker show
        // the same number for one event. The first event is 0.
        touchUpdateIndex++;

        void Show(TouchDebuggingTouchElement marker) => marker.UpdateWithTouch(
            touch.FingerId, phase, touchUpdateIndex, touch.LastSystemTimeDelta, new(touch.LastPosition.X, touch.LastPosition.Y));
    }

    protected override void OnLateUpdate()
    {
        timeText.SetLocalisedText($"{Time.Precise - startingTime:F3}");
        lateTimeText.SetLocalisedText($"{maxTimeDelta:F3}");
        background.Color = activeTouches.Count switch
        {
            0 => defaultBackgroundColour,
            1 => oneTouchBackgroundColour,
            2 => twoTouchBackgroundColour,
            _ => moreTouchesBackgroundColour,
        };
        activeTouches.Clear();
    }
}

/// <summary>A finger's marker. It fades when the finger sends no more events.</summary>
public sealed class TouchDebuggingTouchElement : Component
{
    const float FadeDuration = 0.5f;
    /// <summary>Lines kept for each finger. Without a limit, a resting finger would soon fill the screen.</summary>
    const int MaxLines = 20;

    [Authored] TamberText touchNumberText = null!;
    [Authored] TamberText touchStateText = null!;
    [Authored] CanvasGroup canvasGroup = null!;
    [Authored] Graphic[] tintables = [];

    readonly Queue<string> activeLogs = new();
    /// <summary>
    /// Starts as fully faded, so a marker that was never touched is transparent and is switched off
    /// by its first updates.
    /// </summary>
    float inactiveTimer = FadeDuration;
    bool updatedThisFrame;

    public void UpdateWithTouch(int finger, TouchPhase phase, int commandIndex, double offsetFromTime, Vector2 position)
    {
        // A new touch starts an empty log. End markers only receive ended or cancelled phases, so
        // theirs carries over when they are reused.
        if (phase == TouchPhase.Began) activeLogs.Clear();
        activeLogs.Enqueue($"[{commandIndex}]{phase} {offsetFromTime:F3}");
        if (activeLogs.Count > MaxLines) activeLogs.Dequeue();
        touchNumberText.SetLocalisedText($"{finger}");
        touchStateText.SetLocalisedText(string.Join('\n', activeLogs));
        // The local point is made relative to the centre of the parent's area. If the conversion
        // fails, the marker stays where it was.
        if (Object.Parent!.Rect!.ScreenToLocal(position, out var at)) Rect.AnchoredPosition = at - Object.Parent.Rect.Area.Center;
        inactiveTimer = 0;
        updatedThisFrame = true;
        Object.Active = true;
    }

    protected override void OnUpdate()
    {
        // Time counts only in frames without an event. After 0.25 seconds of silence the alpha is
        // 1 - 0.25 / 0.5 = 0.5. The flag is cleared below, so each event covers one update.
        if (!updatedThisFrame) inactiveTimer += Time.Delta;
        foreach (var tinted in tintables) tinted.Tint = Color.White.WithAlpha(updatedThisFrame ? 1 : 0.3f);
        canvasGroup.Alpha = 1 - Math.Clamp(inactiveTimer / FadeDuration, 0, 1);
        updatedThisFrame = false;
        if (inactiveTimer > FadeDuration) Object.Active = false;
    }
}

/// <summary>
/// Reports drag start, update and end as Began, Moved and Ended. The plain touch callbacks pass
/// nothing on.
/// </summary>
sealed class TouchDebuggingInputListener : InputListener
{
    readonly InputController inputController;
    readonly Action<TouchInput, TouchPhase> onTouchCallback;

    public TouchDebuggingInputListener(InputController inputController, Action<TouchInput, TouchPhase> onTouchCallback)
    {
        this.inputController = inputController;
        this.onTouchCallback = onTouchCallback;
        inputController.AddInputListener(this);
    }

    /// <summary>
    /// Must be called when the owner goes away, or the controller would keep calling into it.
    /// </summary>
    public void Stop() => inputController.RemoveInputListener(this);

    public void OnTouchStart(TouchInput touch) { }
    public void OnDragStart(TouchInput touch) => onTouchCallback(touch, TouchPhase.Began);
    public void OnDragUpdate(TouchInput touch) => onTouchCallback(touch, TouchPhase.Moved);
    public void OnDragEnd(TouchInput touch) => onTouchCallback(touch, TouchPhase.Ended);
    public void OnTouchEnd(TouchInput touch) { }
}
