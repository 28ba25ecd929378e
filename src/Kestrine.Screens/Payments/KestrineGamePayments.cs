using Kestrine.Online.Payments;

namespace Kestrine.Screens.Payments;

/// <summary>Tells the payment system which products this session sells, and which purchases of earlier sessions are still open.</summary>
public sealed class KestrineGamePayments : IGamePayments<IAPPurchaseData>
{
    const string Channel = "PurchasingV2";

    [Inject] readonly IMorvicPlayerData profile = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserPurchasingV2 userPurchasing = null!;
    [Inject] readonly PurchasingSystemV2 purchasingSystemV2 = null!;

    readonly Dictionary<string, IAPPurchaseData> iapPurchaseDataByIAPTemplateId = [], iapPurchaseDataById = [];
    IAPPurchaseData[] iapPurchaseData = [];

    [Inject]
    void Build(Signal<IAPSystemInitialisedEvent> iapSystemInitialised)
    {
        iapSystemInitialised.Add(IAPSystemInitialised);
        foreach (var template in gameConfig.IAPTemplates) iapPurchaseDataByIAPTemplateId.Add(template.id, template.ToIAPPurchaseData()!);
        foreach (var purchase in purchasingSystemV2.GetAllPossibleIAPPurchaseDataForSession())
            if (iapPurchaseDataById.TryAdd(purchase.id, purchase))
                Logger.LogCh(Channel, "Registering iapPurchaseData with id:", purchase.id);
            else
                Logger.LogCh(Channel, "Didn't register iapPurchaseData ", purchase.id, " as already added. This is probably bad");
        // The products of tracked purchases may no longer be on sale, but their payments can still arrive.
        foreach (var tracked in userPurchasing.GetItems())
            if (tracked.Purchase is { } purchase && iapPurchaseDataById.TryAdd(purchase.id, purchase))
                Logger.LogCh(Channel, "Registering pending purchase, id:", purchase.id);
        iapPurchaseData = [.. iapPurchaseDataByIAPTemplateId.Values, .. iapPurchaseDataById.Values];
    }

    /// <summary>Purchases from earlier sessions are loaded without prices. This adds the store's prices.</summary>
    void IAPSystemInitialised(IAPSystemInitialisedEvent _)
    {
        purchasingSystemV2.IAPSystemInitialised();
        foreach (var tracked in userPurchasing.GetItems())
        {
            if (tracked.Purchase is not { SkuDetails: null } purchase) continue;
            if (FindIAPPurchaseData(purchase.id)?.SkuDetails is not { } sku) continue;
            purchase.SkuDetails = sku;
            Logger.LogCh(
                Channel, "Assigning sku details to in progress purchase", purchase.id, " localised price:", purchase.GetLocalisedPrice());
        }
    }

    public IGameProductsConfig<IAPPurchaseData> GetGameProducts() =>
        new GameProductsConfig<IAPPurchaseData>(iapPurchaseData, gameConfig.IAPSkus);

    public string GetClide() => profile.Clide;

    /// <summary>Returns the product of an item in the configured shop, by the id of its template.</summary>
    public IAPPurchaseData? GetPurchaseData(string iapTemplateId) => iapPurchaseDataByIAPTemplateId.GetValueOrDefault(iapTemplateId);

    /// <summary>Returns a product that isn't part of the configured shop, by the id of its purchase data.</summary>
    public IAPPurchaseData? FindIAPPurchaseData(string? purchaseId) =>
        string.IsNullOrEmpty(purchaseId) ? null : iapPurchaseDataById.GetValueOrDefault(purchaseId);
}

public static class IAPTemplateExtensions
{
    public static IAPPurchaseData? ToIAPPurchaseData(this IAPTemplate? template) =>
        template is null ? null : new(template.Root) { id = template.id, iapSku = template.iapSku, rewards = template.rewards };

    public static IAPPurchaseData? ToIAPPurchaseData(this IAPSkuTemplate? sku, TesselRoot root) =>
        sku is null ? null : new(root) { id = sku.id, iapSku = sku };

    /// <summary>Returns the price as the store displays it. Null until the store has sent its prices.</summary>
    public static string? GetLocalisedPrice(this IAPPurchaseData? purchase) => purchase?.SkuDetails?.LocalisedPrice;

    public static string? GetLocalisedPrice(this LiveOpsBundleShopItem bundle) =>
        bundle.PurchaseDataWrapper.IAPPurchaseData.GetLocalisedPrice();
}
