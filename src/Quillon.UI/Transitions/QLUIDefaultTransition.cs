namespace Quillon.UI.Transitions;

/// <summary>Fades to black and back, in real time. If no duration is set, it switches at once.</summary>
public sealed class QLUIDefaultTransition : QLUITransition
{
    public static float FadeInTime { get; set; } = 0.5f;
    public static float FadeOutTime { get; set; } = 0.75f;

    Image img = null!;

    protected override void OnCreated()
    {
        img = Object.Add<Image>(i => i.Color = new(0, 0, 0, 0));
        img.Rect.StretchToParent(new Vector2(-10));
        TextLbl = new SceneObject("Text", Object).Add<TextLabel>(label => label.FontSize = 42);
        TextLbl.Rect.StretchToParent();
    }

    protected override void DoFadeIn(bool instantly) { }
    protected override void DoFadeOut(bool instantly) { }

    protected override void OnUpdate()
    {
        if (!FadingIn && !FadingOut) return;
        var time = FadingIn ? FadeInTime : FadeOutTime;
        var step = time > 0 ? Time.UnscaledDelta / time : 1;
        var alpha = Math.Clamp(img.Color.A + (FadingIn ? step : -step), 0, 1);
        img.Color = img.Color with { A = alpha };
        if (FadingIn && alpha >= 1) OnFadedIn();
        else if (FadingOut && alpha <= 0) OnFadedOut();
    }
}

/// <summary>
/// The base of transitions that are played by an animation. The animation then calls <see cref="QLUITransition.OnFadedIn"/> and <see
/// cref="QLUITransition.OnFadedOut"/>.
/// </summary>
public abstract class QLUIAnimationTransition : QLUITransition
{
    protected override void DoFadeIn(bool instantly) { }
    protected override void DoFadeOut(bool instantly) { }
}
