namespace Kestrine.Rules.Shop;

/// <summary>A bundle on sale.</summary>
public sealed class LiveOpsBundleShopItem
{
    // empty yet: the shop's owner fills these in
    public BaseLiveOpsBundleTemplate? template => null;
    public ShopPurchaseDataWrapper? purchaseDataWrapper => null;
}
