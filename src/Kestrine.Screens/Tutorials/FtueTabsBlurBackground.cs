using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.Tutorials;

/// <summary>
/// Covers a tab that hasn't been unlocked yet. The tab is visible behind it, but blurred, and a text says how to unlock it.
/// </summary>
public sealed class FtueTabsBlurBackground : UIElement
{
    [Inject] readonly FtueUiElements ftueUiElements = null!;
    [Inject] readonly UIBlurrer blurrer = null!;

    [Authored] FtueUiElement? ftueUiElement = null;
    [Authored] FlowMotion? fadeInAni = null;
    [Authored] bool shouldBlurBackground = true;

    /// <summary>Call this only after the tab has become visible, since a picture of the visible tab is blurred.</summary>
    public void OnMainScreenEnter()
    {
        blurrer.StopBlur(Object);
        Object.Active = ftueUiElement && !ftueUiElements.CanShowElementId(ftueUiElement.FtueTaggableId, true);
        if (!Object.Active) return;
        FlowAnimation_StartBlur(UIBlurrer.FadeTime);
        if (fadeInAni) fadeInAni.PlayFromStart();
    }

    /// <summary>Starts to blur the tab, if it isn't blurred already. The duration is in seconds.</summary>
    public void FlowAnimation_StartBlur(float duration)
    {
        if (shouldBlurBackground && !blurrer.GetBlurrerCanvasGroup(Object)) blurrer.StartBlurBehindObject(Object, duration);
    }

    public void OnMainScreenLeft()
    {
        blurrer.StopBlur(Object);
        Object.Active = false;
    }
}
