using System.Collections;

namespace Kestrine.Game.UI.Controls;

/// <summary>How far a rectangle is from the edges of the canvas.</summary>
public readonly record struct UIOffsets(float Left, float Right, float Top, float Bottom);

/// <summary>Helpers for UI elements that a template may not have. They do nothing if the element is null.</summary>
public static class UIUtils
{
    public static UIOffsets GetOffsetsToScreen(UIRect sourceRect, UIRect wholeCanvasRect)
    {
        var source = sourceRect.ScreenArea;
        if (!wholeCanvasRect.ScreenToLocal(source.Min, out var min) || !wholeCanvasRect.ScreenToLocal(source.Max, out var max))
            return default;
        var canvas = wholeCanvasRect.Area;
        return new(min.X - canvas.Min.X, canvas.Max.X - max.X, canvas.Max.Y - max.Y, min.Y - canvas.Min.Y);
    }

    public static void TryClearLoc(TamberText? text)
    {
        if (text)
            text.ClearLoc();
    }

    public static void TrySetLoc(TamberText? text, Translation? translation)
    {
        if (text)
            text.SetLoc(translation);
    }

    public static void TrySetLoc(TamberText? text, int value)
    {
        if (text)
            text.SetLoc(value);
    }

    public static void TrySetLoc(TamberText? text, string locId)
    {
        if (text)
            text.SetLoc(locId);
    }

    /// <summary>Sets a label's text. Returns false when the template has no such label.</summary>
    public static bool TrySetLoc(TamberText? text, TamberLangTranslator? translator)
    {
        if (text)
            text.SetLoc(translator);
        else
            translator?.ManuallyRelease();
        return text;
    }

    public static void TrySetLoc(this IEnumerable<TamberText?>? texts, Translation? translation)
    {
        foreach (var text in texts ?? [])
            TrySetLoc(text, translation);
    }

    public static void TrySetLocId(this IEnumerable<TamberText?>? texts, string tranId)
    {
        foreach (var text in texts ?? [])
            TrySetLoc(text, tranId);
    }

    public static void TrySetUnlocalisedText(this TamberText? text, string? value)
    {
        if (text)
            text.SetLocalisedText(value);
    }

    public static void TryAddListener(this UIButton? button, Action action)
    {
        if (button)
            button.AddListener(action);
    }

    public static void TryAddEnterListener(this UIButton? button, Action action)
    {
        if (button)
            button.AddEnterListener(action);
    }

    public static void TryAddListener(this IEnumerable<UIButton?> buttons, Action action)
    {
        foreach (var button in buttons)
            button.TryAddListener(action);
    }

    public static void SetInteractable(this IEnumerable<UIButton> buttons, bool interactable)
    {
        foreach (var button in buttons)
            button.Interactable = interactable;
    }

    public static void TryAddToggleChangedEventListener(this UIToggle? toggle, Action<UIToggle.ToggleChangedState> action)
    {
        if (toggle)
            toggle.AddToggleChangedEvent(action);
    }

    public static void TrySetSprite(this Image? image, Sprite? sprite)
    {
        if (image)
            image.Sprite = sprite;
        else
            Logger.WarnCh("UIReferences", "Trying to set a Image that is null with sprite:", sprite);
    }

    public static void TrySetTexture(this RawImage? image, Texture? texture)
    {
        if (image)
            image.Texture = texture;
        else
            Logger.WarnCh("UIReferences", "Trying to set a Raw image that is null with texture:", texture);
    }

    public static void TrySetColor(this Graphic? graphic, Color colour)
    {
        if (graphic)
            graphic.Color = colour;
    }

    /// <summary>Keeps the animation from playing by itself.</summary>
    public static void FlowMotionActivateNever(this FlowMotion? flowMotion)
    {
        if (flowMotion)
            flowMotion.Settings.Activation = ActivationTriggers.Never;
    }

    /// <summary>Returns false if the runner is null, or part of a scene that has ended.</summary>
    public static bool CanStartStopCoroutine(this ICoroutineRunner? runner) =>
        runner is not null and not Component { IsActiveAndEnabled: false };

    public static Routine? TryStartCoroutine(this ICoroutineRunner? runner, IEnumerator routine) =>
        runner.CanStartStopCoroutine() ? runner!.StartCoroutine(routine) : null;

    public static bool TryStopCoroutine(this ICoroutineRunner? runner, Routine? routine)
    {
        if (!runner.CanStartStopCoroutine()) return false;
        runner!.StopCoroutine(routine);
        return true;
    }

    /// <summary>Scrolls to the end of the list.</summary>
    public static IEnumerator SmoothScrollRect(ScrollView scroll)
    {
        while (scroll && scroll.NormalizedPosition.Y > 0.005f)
        {
            var position = scroll.NormalizedPosition;
            var step = position.Length() <= 0.02f ? position : Vector2.Normalize(position) * 0.02f;
            scroll.NormalizedPosition = position - step;
            if ((scroll.NormalizedPosition - position).LengthSquared() < 1e-10f)
                yield break;
            yield return null;
        }
    }
}
