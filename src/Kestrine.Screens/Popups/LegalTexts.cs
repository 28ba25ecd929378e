using Kestrine.Game.Alone;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Popups;

/// <summary>
/// The terms and the privacy policy: pages of the web where the configuration names them, or else short texts of the game's own.
/// </summary>
public sealed class LegalTexts
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly ConfigHandle<GameConfig> gameConfig = null!;
    [Inject] readonly LocalServices services = null!;
    [Inject] readonly EventBus eventBus = null!;

    /// <summary>The policy's text depends on whether there is a server, since without one the game sends no data.</summary>
    public void ShowPrivacyPolicy() => Show(
        URLUtils.GetPrivacyPolicyURL(gameConfig.Data), "privacy-title",
        services.StorageMode == StorageMode.Local ? "privacy-text" : "privacy-text-server");
    public void ShowTermsOfService() => Show(URLUtils.GetTermsOfServiceURL(gameConfig.Data), "terms-title", "terms-text");

    void Show(string address, string title, string text)
    {
        if (URLUtils.Open(address)) return;
        // A second tap would bring the same text again, over the first.
        var opening = eventBus.LockInteraction("LegalTexts");
        // Not opened by a session's screen manager: the texts are needed before there is a session, and above the title screen.
        vantorFactory.InstantiateUIScreen<InfoPopupDialog>(
            gameConfig.Data.UIConfig.Screens.InfoPopupDialog, gameCanvas.TransitionLayer, dialog =>
        {
            opening.Dispose();
            if (!dialog) return;
            dialog.Setup(Lang.Config.GetTranslationById(title), Lang.Config.GetTranslationById(text));
            dialog.SetDestroyOnTransitionOut(true);
            dialog.Enter();
        });
    }
}
