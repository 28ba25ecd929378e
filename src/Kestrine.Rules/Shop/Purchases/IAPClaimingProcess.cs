namespace Kestrine.Rules.Shop.Purchases;

/// <summary>Completes payments whose rewards were given.</summary>
public sealed class IAPClaimingProcess(
    MyProfileTO profile, UserCurrencies userCurrencies, GameConfig gameConfig, UserShopIAPState userShopIAPState,
    UserPurchasingV2 userPurchasing,
    IMorvicEventDispatcher events)
{
    /// <summary>Whether the payment was already rewarded. Stores may report a payment several times.</summary>
    public bool IsAlreadyClaimed(PurchasedProductTO? product) =>
        !string.IsNullOrEmpty(product?.purchaseId) && profile.recentIAPs.Exists(recent => recent.purchaseId == product.purchaseId);

    /// <summary>Raises the event after which the store is told that the purchase is complete.</summary>
    public void AnnounceClaimed(PurchasedProductTO product) => events.Dispatch(new ClaimIAPEvent([], product));

    public void Cmd_ClaimIAPItem(Transaction? transaction, PurchasedProductTO product)
    {
        if (transaction != null) userCurrencies.AddToBoughtIAPPremiumBalance(transaction);
        Cmd_ClaimIAPItemV2(transaction, product);
    }

    /// <summary>Finishes the payment. The caller has already counted the transaction's currencies as bought.</summary>
    public void Cmd_ClaimIAPItemV2(Transaction? transaction, PurchasedProductTO product)
    {
        events.Dispatch(new ClaimIAPEvent(AuditHelpers.GetBalanceChanges(transaction), product));
        userShopIAPState.Cmd_IAP_Claimed(product);
        userPurchasing.UntrackPurchase(product.productId);
        if (profile.recentIAPs.Exists(recent => recent.purchaseId == product.purchaseId)) return;
        profile.recentIAPs.Add(product);
        profile.recentIAPs.RemoveRange(0, Math.Max(0, profile.recentIAPs.Count - Math.Max(0, gameConfig.IAPSettings.recentIAPHistorySize)));
    }
}
