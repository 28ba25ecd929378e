/*
 * Defines the audits for shop purchases, in-app purchases and the shop state around them. An
 * in-app purchase has separate audits for its start, clearing and completion, which share
 * IAPPurchaseData so that they can refer to the same purchase. The classes hold arguments alone,
 * and each has a Kind number of its own among the audits.
 */
namespace Kestrine.Model.Commands;

[Kind(7)]
public partial class ClaimReactivationBundle_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial ReactivationBundleTemplate? reactivationBundle { get; set; }
    [F(2)] public bool debugAllow;
}

[Kind(31)]
public partial class BuyShopItem_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial ShopItemTemplate? ToBuy { get; set; }
    /// <summary>
    /// Nullable, because the same audit also serves items bought without an in-app purchase.
    /// </summary>
    [F(2)] public PurchasedProductTO? IAPPurchasesProduct;
    [F(3)] public RewardSource RewardSource;
}

[Kind(32)]
public partial class ClaimIAP_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial IAPTemplate? IAPTemplate { get; set; }
    [F(2)] public PurchasedProductTO? PurchasesProduct;
}

[Kind(52)]
public partial class SetShopItemAlertShownDate_MorvicAudit : MorvicCmdAudit
{
    /// <summary>
    /// Names the item by its id, unlike the neighbouring audits, which refer to a ShopItemTemplate.
    /// </summary>
    [F(1)] public uint shopItemId;
    [F(2)] public partial DateTime time { get; set; }
}

[Kind(53)]
public partial class UpdateShopIAPState_MorvicAudit : MorvicCmdAudit
{
    [F(2)] public partial ShopItemTemplate? ForShopItem { get; set; }
}

[Kind(54)]
public partial class ClearShopIAPState_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial ShopItemTemplate? ForShopItem { get; set; }
}

[Kind(80)]
public partial class StartIAPPurchase_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public IAPPurchaseData? purchaseData;
}

[Kind(81)]
public partial class ClearIAPPurchase_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public IAPPurchaseData? iapPurchaseData;
}

[Kind(82)]
public partial class CompleteIAPPurchase_MorvicAudit : MorvicCmdAudit
{
    /// <summary>
    /// Completion carries the purchased product besides the purchase data, which the start and
    /// clear audits do without.
    /// </summary>
    [F(1)] public PurchasedProductTO? purchasedProduct;
    [F(2)] public IAPPurchaseData? purchaseData;
}

[Kind(83)]
public partial class BuyShopThemedBox_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial ShopThemedBoxTemplate? themeBox { get; set; }
}

[Kind(87)]
public partial class MakeGameCurrencyPurchase_MorvicAudit : MorvicCmdAudit
{
    /// <summary>
    /// Uses its own data type, so purchases with game currency stay apart from IAPPurchaseData.
    /// </summary>
    [F(1)] public GameCurrencyPurchaseData? purchaseData;
}
