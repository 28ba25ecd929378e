using Kestrine.Game.Alone;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Popups;

/// <summary>
/// Shows the terms of service and the privacy policy: as web pages if the configuration has their addresses, otherwise as short texts in
/// the game.
/// </summary>
public sealed class LegalTexts
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly ConfigHandle<GameConfig> gameConfig = null!;
    [Inject] readonly LocalServices services = null!;
    [Inject] readonly EventBus eventBus = null!;

    /// <summary>
    /// Shows the privacy policy. Its text depends on whether there is a server, since without one the game sends no data.
    /// </summary>
    public void ShowPrivacyPolicy() => Show(
        URLUtils.GetPrivacyPolicyURL(gameConfig.Data), "privacy-title",
        services.StorageMode == StorageMode.Local ? "privacy-text" : "privacy-text-server");
    public void ShowTermsOfService() => Show(URLUtils.GetTermsOfServiceURL(gameConfig.Data), "terms-title", "terms-text");

    void Show(string address, string title, string text)
    {
        if (URLUtils.Open(address)) return;
        // The input is locked until the text appears. Otherwise, a second tap would open the same text again on top.
        var opening = eventBus.LockInteraction("LegalTexts");
        // The dialog is created without a session's screen manager, since players also open it above the title screen, before there is a
        // session.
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
