using System.Collections;
using Kestrine.Game.UI.Images;

namespace Kestrine.Screens.Promotions;

/// <summary>An announcement: a picture, a few words, and a button that leads to what they are about.</summary>
public class PromoInterstitialDialog : UIDialog
{
    [Inject] protected readonly InterstitialActionRunner interstitialActionRunner = null!;

    /// <summary>Whatever an announcement leaves out stays as the template has it.</summary>
    [Authored] TamberText? titleLabel = null, descriptionLabel = null, callToActionButtonText = null;
    /// <summary>A dialog that leads through more than one page brings buttons of its own.</summary>
    [Authored] UIButton? callToActionButton = null, laterButton = null;
    [Authored] StreamableImageUI? image = null;

    PromoInterstitialTemplate promoInterstitial = null!;
    Action<IEnumerator?> onCallToAction = null!;

    [Inject]
    void Listen()
    {
        AddExits(OnLaterPressed, laterButton);
        callToActionButton.TryAddListener(CallToAction);
    }

    /// <param name="onCallToAction">Gets the way to where the player wants to go, for when the dialog has made room.</param>
    public virtual void Setup(PromoInterstitialTemplate template, Action<IEnumerator?> onCallToAction)
    {
        (promoInterstitial, this.onCallToAction) = (template, onCallToAction);
        Show(titleLabel, template.title);
        Show(descriptionLabel, template.description);
        Show(callToActionButtonText, template.callToActionText);
        if (image) image.Load(template.artwork);
        GameObjectUtils.SetActiveIfExists(laterButton, !template.forceCallToAction);
    }

    static void Show(TamberText? label, Translation? text)
    {
        if (label && text != null) label.SetLoc(text);
    }

    /// <summary>After its button, what else waits at home does so until the next visit.</summary>
    public virtual bool BreaksPopupsFlow => promoInterstitial.breakPopupsFlow;

    protected virtual bool ClosesAfterAction => !promoInterstitial.dontCloseAfterCTA;
    protected virtual void OnLaterPressed() => TryClose();

    protected virtual void CallToAction()
    {
        if (!CanClose()) return;
        var action = promoInterstitial.interstitalActionTemplate;
        var way = interstitialActionRunner.RunAction(action);
        // The account service's window lies above everything.
        if (!ClosesAfterAction && action is HYIDInterstitialActionTemplate && way != null) StartRoutine(StayOpen(way));
        else GoOn(way);
    }

    IEnumerator StayOpen(IEnumerator way)
    {
        callToActionButton!.Interactable = false;
        yield return way;
        callToActionButton.Interactable = true;
    }

    protected void GoOn(IEnumerator? way)
    {
        // One that stays open is left by "Later". But whatever leads elsewhere would lie below it.
        if (!ClosesAfterAction && way == null) return;
        onCallToAction(way);
        TryClose();
    }
}
