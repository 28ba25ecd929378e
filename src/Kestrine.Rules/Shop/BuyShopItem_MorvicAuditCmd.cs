namespace Kestrine.Rules.Shop;

/// <summary>Buys an item of the configured shop.</summary>
sealed class BuyShopItem_MorvicAuditCmd : AuditCommand<BuyShopItem_MorvicAudit>
{
    // empty yet: the shop's owner fills these in
    public override MorvicResult Execute(BuyShopItem_MorvicAudit audit) => BuyShopItem(null, null, default, default, null);

    public MorvicResult BuyShopItem(ShopItemTemplate? template, PurchasedProductTO? product, DateTime timeNow, RewardSource source, Transaction? transaction) =>
        MorvicResult.CreateFail(ErrorCodes.MissingImplementation, "The shop is closed.");
}
