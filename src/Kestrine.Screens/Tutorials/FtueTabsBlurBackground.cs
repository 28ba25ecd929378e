using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.Tutorials;

/// <summary>
/// Lies over a tab that isn't open yet: what waits there shows through, mostly blurred, behind the words that say what opens it.
/// </summary>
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

    /// <summary>Once, in these seconds.</summary>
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
