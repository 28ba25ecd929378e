using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Shell;

/// <summary>
/// Asks the player once, before the first session, to accept the privacy notice. The player accepts by closing the screen. The caller saves
/// that they have accepted.
/// </summary>
public sealed class GDPRPrivacyScreen : UIAnimationScreen
{
    [Inject(Optional = true)] readonly LegalTexts? legalTexts = null;

    [Authored] TamberText textLbl = null!;
    [Authored] UIButton textButton = null!;
    [Authored] UIButton continueBtn = null!;

    /// <summary>Called after the screen has closed.</summary>
    public Action? Closed;
    /// <summary>Whether the screen closes by itself, for automated runs without a player.</summary>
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
