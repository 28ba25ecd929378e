/*
 * Registers what totaliser events need in the menus. BindFrontend puts their front end into the
 * container, also as one of the IOfferDialog collection, and AddFrontendScreens adds their
 * dialogs, with prefabs taken partly from the event settings and partly from the general screen
 * templates.
 */
using Kestrine.Screens.Shop;
using Kestrine.Screens.Totaliser;

[assembly: Feature<TotaliserFeature>]

namespace Kestrine.Screens.Totaliser;

/// <summary>
/// Adds totaliser events, which players know as tours. In a few songs, notes give points, and the points lead to rewards.
/// </summary>
public sealed class TotaliserFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container) =>
        container.Bind<LiveOpsTotaliserEventsFrontEnd>().AndCollection<IOfferDialog>();

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        var settings = Config.GameConfig.LiveOpsTotaliserEventSettings;
        screens.AddDialog<TotaliserEvent_MainDialog>(settings.mainDialog);
        screens.AddDialog<TotaliserEvent_SwapSongDialog>(settings.swapSongDialog);
        // Unlike the main and swap dialogs, this one names its persistence: it is destroyed when
        // its context is disabled.
        screens.AddDialog<TotaliserEvent_RefreshSongsConfirmationDlg>(
            templates.TotaliserRefreshSongsConfirmationDlg, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.AddDialog<TotaliserEvent_InfoDialog>(settings.infoDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.AddDialog<TotaliserEvent_EndedDialog>(templates.TotaliserEventEndedDlg);
        screens.AddDialog<TotaliserEvent_BoostBundleDialog>(settings.boostBundlePopupPrefab);
    }
}
