/*
 * Registers the shop's classes with the container, which lets them receive each other by
 * injection, as UserShopIAPState does with ShopSystem and PendingIAPStateValidation.
 */
namespace Kestrine.Rules.Shop;

/// <summary>Binds the shop's systems. The kinds of offers are bound with the session instead, since their order matters.</summary>
static class ShopRules
{
    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<ShopSystem>();
        bindings.Bind<UserShopItems>();
        bindings.Bind<LegacyShopSystemRoosters>();
        // Also needs a SystemsInstaller for IShopSubSystem, which is not bound in this method.
        bindings.Bind<ShopSubSystems>();
        bindings.Bind<ShopSubSystemRoosters>();
        bindings.Bind<ShopOwnedSongRefundsSystem>();
        bindings.Bind<LeaderboardEventBundleBoxSystem>();

        bindings.Bind<PurchasingSystemV2>();
        bindings.Bind<PurchasingUtils>();
        bindings.Bind<PurchasingRefresher>();
        bindings.Bind<PendingIAPStateValidation>();
        // Its constructor takes the player's MyProfileTO, so that must be available when it is
        // created.
        bindings.Bind<UserShopIAPState>();
        bindings.Bind<IAPClaimingProcess>();

        bindings.Bind<PromoInterstitialSystem>();
        bindings.Bind<ReactivationBundleSystem>();
        bindings.Bind<UserFreeSongChoicePromos>();
    }
}
