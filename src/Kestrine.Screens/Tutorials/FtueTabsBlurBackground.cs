using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.Tutorials;

/// <summary>Covers a tab that isn't unlocked yet. The tab shows through, mostly blurred, behind a text that says what unlocks it.</summary>
public sealed class FtueTabsBlurBackground : UIElement
{
    [Inject] readonly FtueUiElements ftueUiElements = null!;
    [Inject] readonly UIBlurrer blurrer = null!;

    [Authored] FtueUiElement? ftueUiElement = null;
    [Authored] FlowMotion? fadeInAni = null;
    [Authored] bool shouldBlurBackground = true;

    /// <summary>To be called once the tab can be seen, since that is what is blurred.</summary>
    public void OnMainScreenEnter()
    {
        blurrer.StopBlur(Object);
        Object.Active = ftueUiElement && !ftueUiElements.CanShowElementId(ftueUiElement.FtueTaggableId, true);
        if (!Object.Active) return;
        FlowAnimation_StartBlur(UIBlurrer.FadeTime);
        if (fadeInAni) fadeInAni.PlayFromStart();
    }

    /// <summary>Blurs the tab within these seconds, unless it is blurred already.</summary>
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
