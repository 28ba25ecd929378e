namespace Kestrine.Rules.Shop;

static class ShopRules
{
    public static void Register(CommandsRegistry registry)
    {
        registry.Register<BuyShopItem_MorvicAudit, BuyShopItem_MorvicAuditCmd>();
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<ShopSystem>();
        bindings.Bind<ShopSubSystems>();
        bindings.Bind<LegacyShopSystemRoosters>();
        bindings.Bind<LiveOpsBundlesSystem>();
        bindings.Bind<PromoInterstitialSystem>();
        bindings.Bind<PurchasingSystemV2>();
        bindings.Bind<ReactivationBundleSystem>();
        bindings.Bind<ThemedBoxesShopSystem>();
        bindings.Bind<UserShopIAPState>();
        bindings.Bind<UserShopItems>();
    }
}
