using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Shell;

/// <summary>Asks for consent once, before the first session. Closing the screen is the consent, which the caller saves.</summary>
public sealed class GDPRPrivacyScreen : UIAnimationScreen
{
    [Inject(Optional = true)] readonly LegalTexts? legalTexts = null;

    [Authored] TamberText textLbl = null!;
    [Authored] UIButton textButton = null!;
    [Authored] UIButton continueBtn = null!;

    /// <summary>Called when the screen is gone.</summary>
    public Action? Closed;
    /// <summary>For automated runs, in which nobody presses the button.</summary>
    public bool AcceptsItself;

    protected override void OnStarted()
    {
        continueBtn.AddListener(OnContinueClicked);
        textButton.AddListener(OnTextAreaClicked);
    }

    protected override void OnTransitionInComplete()
    {
        if (AcceptsItself)
            OnContinueClicked();
        base.OnTransitionInComplete();
    }

    public void OnContinueClicked()
    {
        if (!CanClose()) return;
        Close(() =>
        {
            if (this)
                Object.Destroy();
            Closed?.Invoke();
        });
    }

    void OnTextAreaClicked()
    {
        if (textLbl.LinkAt(Input.PointerPosition) is not { } link) return;
        Logger.Log("CLICKED " + link);
        if (link == "privacy") legalTexts?.ShowPrivacyPolicy();
        else legalTexts?.ShowTermsOfService();
    }
}
