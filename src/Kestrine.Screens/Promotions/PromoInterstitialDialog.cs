using System.Collections;
using Kestrine.Game.UI.Images;

namespace Kestrine.Screens.Promotions;

/// <summary>An announcement: a picture, a few words, and a button that leads to what they are about.</summary>
public class PromoInterstitialDialog : UIDialog
{
    [Inject] protected readonly InterstitialActionRunner interstitialActionRunner = null!;

    /// <summary>Labels for the announcement's texts. If it leaves one out, the template's text stays.</summary>
    [Authored] TamberText? titleLabel = null, descriptionLabel = null, callToActionButtonText = null;
    /// <summary>Null in dialogs that lead through more than one page, and have buttons of their own.</summary>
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

    /// <param name="onCallToAction">
    /// Called with the routine that leads the player to where they want to go, to be run once the dialog has closed.
    /// </param>
    public virtual void Setup(PromoInterstitialTemplate template, Action<IEnumerator?> onCallToAction)
    {
        promoInterstitial = template;
        this.onCallToAction = onCallToAction;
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

    /// <summary>Whether home's other popups wait until the next visit, after the player has pressed the announcement's button.</summary>
    public virtual bool BreaksPopupsFlow => promoInterstitial.breakPopupsFlow;

    protected virtual bool ClosesAfterAction => !promoInterstitial.dontCloseAfterCTA;
    protected virtual void OnLaterPressed() => TryClose();

    protected virtual void CallToAction()
    {
        if (!CanClose()) return;
        var action = promoInterstitial.interstitalActionTemplate;
        var way = interstitialActionRunner.RunAction(action);
        // The account service's window lies above everything, so the dialog can stay open.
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
        // A dialog that stays open is closed with "Later". But it closes now if the action leads elsewhere, which it would cover.
        if (!ClosesAfterAction && way == null) return;
        onCallToAction(way);
        TryClose();
    }
}
