using System.Collections;

namespace Kestrine.Automation.Dialogs;

/// <summary>A touch by a script.</summary>
/// <param name="ViewpointPosition">The place in the window, from 0,0 at the bottom left to 1,1 at the top right.</param>
/// <param name="RectTransform">The touched object. Null if the script touched a position.</param>
public readonly record struct TrialwickTouchEvent(Vector2 ViewpointPosition, UIRect? RectTransform);

/// <summary>Draws a ring wherever a script touches.</summary>
public sealed class TrialwickFeedbackUI : TrialwickDialog
{
    [Inject] readonly Signal<TrialwickTouchEvent> touchEventSignal = null!;

    [Authored] TrialwickTouchFeedbackElement element = null!;

    readonly Stack<TrialwickTouchFeedbackElement> touchFeedbackElementPool = new();

    protected override void OnCreated()
    {
        element.Object.Active = false;
        touchEventSignal.Add(HandleTouchEvent);
    }

    protected override void OnDestroyed() => touchEventSignal.Remove(HandleTouchEvent);

    public void HandleTouchEvent(TrialwickTouchEvent touchEvent) => ShowTouch(touchEvent.RectTransform is { } touched && touched
        ? touched.ScreenArea.Center / new Vector2(Display.Width, Display.Height) : touchEvent.ViewpointPosition);

    public void ShowTouch(Vector2 viewportPosition) => StartRoutine(ShowTouchCoroutine(viewportPosition));

    IEnumerator ShowTouchCoroutine(Vector2 viewportPosition)
    {
        if (!touchFeedbackElementPool.TryPop(out var ring)) ring = CreateTouchElement();
        ring.Object.Active = true;
        yield return ring.ShowTouch(viewportPosition);
        ring.Object.Active = false;
        touchFeedbackElementPool.Push(ring);
    }

    TrialwickTouchFeedbackElement CreateTouchElement() =>
        element.Object.Instantiate(element.Object.Parent).Get<TrialwickTouchFeedbackElement>()!;
}

public sealed class TrialwickTouchFeedbackElement : Component
{
    const float Size = 50;

    /// <summary>The seconds in which the ring fades. They are in real time, whatever the game's speed.</summary>
    [Authored] float fadeDuration = 1;
    [Authored] CanvasGroup canvasGroup = null!;

    public IEnumerator ShowTouch(Vector2 viewportPos)
    {
        Rect.AnchorMin = viewportPos;
        Rect.AnchorMax = viewportPos;
        Rect.AnchoredPosition = Vector2.Zero;
        Rect.SizeDelta = new(Size);
        canvasGroup.Alpha = 1;
        for (var timer = 0f; timer < fadeDuration;)
        {
            timer += Time.UnscaledDelta;
            canvasGroup.Alpha = 1 - timer / fadeDuration;
            yield return null;
        }
        canvasGroup.Alpha = 0;
    }
}
