using System.Collections;
using Kestrine.Game.UI.Images;

namespace Kestrine.Screens.Promotions;

/// <summary>An announcement with a picture, a short text, and a button that leads to its subject.</summary>
public class PromoInterstitialDialog : UIDialog
{
    [Inject] protected readonly InterstitialActionRunner interstitialActionRunner = null!;

    /// <summary>Labels for the announcement's texts. If the announcement has no text for a label, the template's text stays.</summary>
    [Authored] TamberText? titleLabel = null, descriptionLabel = null, callToActionButtonText = null;
    /// <summary>Null in dialogs with several pages, which have buttons of their own.</summary>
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
    /// Called if the announcement's button closes the dialog. The callback has to run the routine that it receives, which is null if there
    /// is nothing left to do.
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

    /// <summary>
    /// Whether the home screen's other popups are postponed until the next visit if the player presses the announcement's button.
    /// </summary>
    public virtual bool BreaksPopupsFlow => promoInterstitial.breakPopupsFlow;

    protected virtual bool ClosesAfterAction => !promoInterstitial.dontCloseAfterCTA;
    protected virtual void OnLaterPressed() => TryClose();

    protected virtual void CallToAction()
    {
        if (!CanClose()) return;
        var action = promoInterstitial.interstitalActionTemplate;
        var way = interstitialActionRunner.RunAction(action);
        // The account service's window covers everything, so the dialog can stay open below it.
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
        // Even a dialog that should stay open closes if the action opens another screen, since the dialog would cover that screen.
        if (!ClosesAfterAction && way == null) return;
        onCallToAction(way);
        TryClose();
    }
}
