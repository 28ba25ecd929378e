/*
 * Registers the shop's services and screens separately for the session, the menus and a play. The
 * menus get the full set, with a tab, a badge, a home popup and offer dialogs, while a play gets
 * only what is needed to check a price and sell gems.
 */
using Kestrine.Game.Tutorials;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Shop;

[assembly: Feature<ShopFeature>]

namespace Kestrine.Screens.Shop;

/// <summary>Adds the shop, where players buy things for gems, coins or real money.</summary>
public sealed class ShopFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.Bind<ShopSystemUpdater>();
        container.Bind<LeaderboardEventBundleClientSystem>();
        container.BindCollection<IActionRunner>().From<ScrollToShopItemActionRunner>();
    }

    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<Signal<ShopContentsRequiresRefreshEvent>>();
        container.Bind<Signal<ShopItemDetailsDialogEvent>>();
        container.BindSignal<BuyShopItemHelperEvent>();
        container.BindSignal<ShopSongListChangedEvent>();
        // BuyingHelper injects this optionally. Without the binding, a player who lacks gems gets
        // only the warning, not the dialog with packs.
        container.Bind<GemProviders>();
        container.Bind<BuyingHelper>();
        container.Bind<BuyingStatusChecker>();
        container.Bind<ShopItemLocHelper>();
        container.Bind<ShopOffers>();
        container.Bind<ShopItemDialogs>();
        container.BindCollection<IOfferDialog>().From<NameChangeWait>();
        container.Bind<ShopItemPurchaseHandlerV2>();
        container.Bind<ShopItemAlerts>();
        container.Bind<ShopScreenController>();
        // The tab is resolved from the ShopScreenController binding above, so that binding has to
        // stay.
        container.BindCollection<IMenuTab>().FromMethod(static frontend => frontend.Resolve<ShopScreenController>()!);
        container.BindCollection<IHomePopup>().From<ShopAlerts>();
        container.Bind<ShopScreenRoosters>();
        container.BindCollection<IMenuTabBadge>().FromMethod(static frontend => frontend.Resolve<ShopScreenRoosters>()!);
    }

    /// <summary>
    /// ShopItemPurchaseHandlerV2 isn't bound here. GemPackElement takes it optionally, and when it
    /// is null runs the purchase in its own coroutine.
    /// </summary>
    public override void BindPlay(DiVantorContainer container)
    {
        container.Bind<BuyingStatusChecker>().Lazy();
        container.Bind<GemProviders>().Lazy();
        container.Bind<BuyingHelper>().Lazy();
    }

    /// <summary>Adds the dialog for buying gems during a play. A player who has failed a song may need gems to continue.</summary>
    public override void AddPlayScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.AddDialog<BuyGemsRhythmGameDialog>(templates.BuyGemsPopup, ScreenPersistenceType.DestroyWhenContextDisabled);

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.Add<ShopScreen>(templates.ShopScreen, ScreenLayer.Top, 0);
        screens.AddDialog<ShopItemDetailsDialog>(templates.ShopBundleFullscreenDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
        // BuyingHelper requests the base type BuyGemsDialog, so the menus and a play can each
        // register their own subclass.
        screens.AddDialog<BuyGemsFrontendDialog>(templates.BuyGemsPopupFrontend, ScreenPersistenceType.DestroyWhenContextDisabled);
    }
}
