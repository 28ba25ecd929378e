namespace Kestrine.Rules.Shop.Purchases;

/// <summary>The purchase data of an offer, for a store or for a currency of the game.</summary>
public sealed class ShopPurchaseDataWrapper
{
    public IAPPurchaseData? IAPPurchaseData { get; private set; }
    public GameCurrencyPurchaseData? GameCurrencyPurchaseData { get; private set; }

    public BasePurchaseDataPayload? Payload => IAPPurchaseData?.data ?? GameCurrencyPurchaseData?.data;

    /// <summary>Sets how the offer is paid for. Without a known price, the offer can't be bought, and this object stays invalid.</summary>
    public void Setup(string shopPurchaseId, BaseSkuMapping? pricePoint, BasePurchaseDataPayload payloadData)
    {
        if (pricePoint is SkuMappingGameCurrency price)
            GameCurrencyPurchaseData = new(price.Root) { data = payloadData, id = shopPurchaseId, cost = price.currency };
        else if (IAPSkuMappingLookupV2.GetIAPSku(pricePoint) is { } sku)
            IAPPurchaseData = new(sku.Root) { data = payloadData, iapSku = sku, id = shopPurchaseId };
    }

    public void Setup(IAPPurchaseData? data) => IAPPurchaseData = data;
    public void Setup(GameCurrencyPurchaseData? data) => GameCurrencyPurchaseData = data;
    public bool IsValid() => IsIAP() || IsGameCurrencyPurchase();
    public bool IsIAP() => IAPPurchaseData != null;
    public bool IsGameCurrencyPurchase() => GameCurrencyPurchaseData != null;

    public override string ToString() =>
        IsIAP() ? $"[IAP, id:{IAPPurchaseData!.id}]"
        : IsGameCurrencyPurchase() ? $"[GameCurrency, id:{GameCurrencyPurchaseData!.id}]"
        : "[invalid]";
}
