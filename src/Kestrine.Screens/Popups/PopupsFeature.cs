/*
 * Registers the popup services and screens by lifetime. The session gets the listener that takes
 * over from the app-wide one, the toast queue, and the screens for warnings and toasts. The
 * frontend gets the information dialog together with the command that opens it.
 */
using Kestrine.Screens.Popups;

[assembly: Feature<PopupsFeature>]

namespace Kestrine.Screens.Popups;

/// <summary>Adds popups and short notices, which all other features can show.</summary>
public sealed class PopupsFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.Bind<PopupListenerSessionContext>();
        container.Bind<ToasterManager>();
    }

    public override void BindFrontend(DiVantorContainer container) => container.Bind<ShowInfoPopupCommand>();

    public override void AddSessionScreens(ContextScreens screens, UIConfigScreens templates)
    {
        // Warnings.ShowWarning requests this dialog by its type, so it works only where the dialog
        // is registered.
        screens.AddDialog<WarningPopup>(templates.WarningPopup, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.Add<ToasterScreen>(templates.GenericToasterScreen, ScreenLayer.Dialog, 1000);
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.AddDialog<InfoPopupDialog>(templates.InfoPopupDialog);
}
