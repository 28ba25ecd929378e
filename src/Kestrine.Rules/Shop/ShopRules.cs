namespace Kestrine.Rules.Shop;

/// <summary>The kinds of offers are bound with the session, since their order counts.</summary>
static class ShopRules
{
    public static void Register(CommandsRegistry registry)
    {
        registry.Register<BuyShopItem_MorvicAudit, BuyShopItem_MorvicAuditCmd>();
        registry.Register<ShopSystemRefresh_MorvicAudit, ShopSystemRefresh_MorvicAuditCmd>();
        registry.Register<SetShopItemAlertShownDate_MorvicAudit, SetShopItemAlertShownDate_MorvicAuditCmd>();
        registry.Register<UpdateShopSystems_MorvicAudit, UpdateShopSystems_MorvicAuditCmd>();
        registry.Register<BuyShopThemedBox_MorvicAudit, BuyShopThemedBox_MorvicAuditCmd>();
        registry.Register<MakeGameCurrencyPurchase_MorvicAudit, MakeGameCurrencyPurchase_MorvicAuditCmd>();

        registry.Register<StartIAPPurchase_MorvicAudit, StartIAPPurchase_MorvicAuditCmd>();
        registry.Register<CompleteIAPPurchase_MorvicAudit, CompleteIAPPurchase_MorvicAuditCmd>();
        registry.Register<ClearIAPPurchase_MorvicAudit, ClearIAPPurchase_MorvicAuditCmd>();
        registry.Register<PurchasingRefreshAfterAlloc_MorvicAudit, PurchasingRefreshAfterAlloc_MorvicAuditCmd>();
        registry.Register<ClaimIAP_MorvicAudit, ClaimIAP_MorvicAuditCmd>();
        registry.Register<UpdateShopIAPState_MorvicAudit, UpdateShopIAPState_MorvicAuditCmd>();
        registry.Register<ClearShopIAPState_MorvicAudit, ClearShopIAPState_MorvicAuditCmd>();

        registry.Register<SetPromoInterstitialSeen_MorvicAudit, SetPromoInterstitialSeen_MorvicAuditCmd>();
        registry.Register<ClaimReactivationBundle_MorvicAudit, ClaimReactivationBundle_MorvicAuditCmd>();
        registry.Register<ClaimFreeSongChoicePromo_MorvicAudit, ClaimFreeSongChoicePromo_MorvicAuditCmd>();
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<ShopSystem>();
        bindings.Bind<UserShopItems>();
        bindings.Bind<LegacyShopSystemRoosters>();
        bindings.Bind<ShopSubSystems>();
        bindings.Bind<ShopSubSystemRoosters>();
        bindings.Bind<ShopOwnedSongRefundsSystem>();
        bindings.Bind<LeaderboardEventBundleBoxSystem>();

        bindings.Bind<PurchasingSystemV2>();
        bindings.Bind<PurchasingUtils>();
        bindings.Bind<PurchasingRefresher>();
        bindings.Bind<PendingIAPStateValidation>();
        bindings.Bind<UserShopIAPState>();
        bindings.Bind<IAPClaimingProcess>();

        bindings.Bind<PromoInterstitialSystem>();
        bindings.Bind<ReactivationBundleSystem>();
        bindings.Bind<UserFreeSongChoicePromos>();
    }
}
