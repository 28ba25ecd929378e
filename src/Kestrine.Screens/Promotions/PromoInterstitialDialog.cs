using System.Collections;
using Kestrine.Game.UI.Images;

namespace Kestrine.Screens.Promotions;

/// <summary>An announcement: a picture, a few words, and a button that leads to what they are about.</summary>
public class PromoInterstitialDialog : UIDialog
{
    [Inject] protected readonly InterstitialActionRunner interstitialActionRunner = null!;

    [Authored] TamberText titleLabel = null!, descriptionLabel = null!, callToActionButtonText = null!;
    [Authored] UIButton callToActionButton = null!, laterButton = null!;
    [Authored] StreamableImageUI image = null!;

    PromoInterstitialTemplate promoInterstitial = null!;
    Action<IEnumerator?> onCallToAction = null!;

    [Inject]
    void Listen()
    {
        AddExits(OnLaterPressed, laterButton);
        callToActionButton.AddListener(CallToAction);
    }

    /// <param name="onCallToAction">Gets the way to where the player wants to go, for when the dialog has made room.</param>
    public void Setup(PromoInterstitialTemplate template, Action<IEnumerator?> onCallToAction)
    {
        (promoInterstitial, this.onCallToAction) = (template, onCallToAction);
        titleLabel.SetLoc(template.title);
        descriptionLabel.SetLoc(template.description);
        callToActionButtonText.SetLoc(template.callToActionText);
        image.Load(template.artwork);
        laterButton.Object.Active = !template.forceCallToAction;
    }

    protected virtual bool ClosesAfterAction => !promoInterstitial.dontCloseAfterCTA;
    protected virtual void OnLaterPressed() => TryClose();

    protected virtual void CallToAction()
    {
        if (CanClose()) GoOn(interstitialActionRunner.RunAction(promoInterstitial.interstitalActionTemplate));
    }

    protected void GoOn(IEnumerator? way)
    {
        onCallToAction(way);
        // Whatever leads elsewhere would lie below it.
        if (ClosesAfterAction || way != null) TryClose();
    }
}
