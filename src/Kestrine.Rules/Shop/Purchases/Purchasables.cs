namespace Kestrine.Rules.Shop.Purchases;

/// <summary>The product that a shop item sells, for money or for a currency of the game.</summary>
public interface IPurchasableItem
{
    BaseRewardCollectionTemplate? GetRewards();
    /// <summary>The price in a currency of the game. Null for free items, and for those that are paid for in a store.</summary>
    CurrencyAmountTO? GetCost();
    bool IsIAP();
}

public sealed record IAPPurchasableWrapper(IAPPurchasableTemplate Template) : IPurchasableItem
{
    public BaseRewardCollectionTemplate? GetRewards() => Template.IAPTemplate?.rewards;
    public CurrencyAmountTO? GetCost() => null;
    public bool IsIAP() => true;
}

public sealed record InGameCurrencyPurchasableWrapper(InGameCurrencyPurchasableTemplate Template) : IPurchasableItem
{
    public BaseRewardCollectionTemplate? GetRewards() => Template.Rewards;
    public CurrencyAmountTO? GetCost() => Template.Cost;
    public bool IsIAP() => false;
}

public static class PurchasableFactory
{
    public static IPurchasableItem? FromShopItemTemplate(ShopItemTemplate? template) => FromBasePurchasable(template?.PurchasableTemplate);

    public static IPurchasableItem? FromBasePurchasable(BasePurchasableTemplate? purchasable)
    {
        switch (purchasable)
        {
            case null: return null;
            case IAPPurchasableTemplate iap: return new IAPPurchasableWrapper(iap);
            case InGameCurrencyPurchasableTemplate inGame: return new InGameCurrencyPurchasableWrapper(inGame);
            default:
                Logger.WarnWithCode("Shop", ErrorCodes.PurchasableFactory, "Not handling type of BasePurchasableTemplate.");
                return null;
        }
    }
}

public static class BasePurchasableTemplateExtensions
{
    /// <summary>The product's id in analytics.</summary>
    public static string GetIAPGameProductId(this BasePurchasableTemplate? purchasable) =>
        purchasable == null ? "" : (purchasable as IAPPurchasableTemplate)?.IAPTemplate?.id ?? purchasable.idLabel;
}

public static class IAPSkuMappingLookupV2
{
    /// <summary>The store product with this price. Null for prices in a currency of the game.</summary>
    public static IAPSkuTemplate? GetIAPSku(BaseSkuMapping? mapping) => (mapping as SkuMappingIAP)?.defaultIAPSku;
}
