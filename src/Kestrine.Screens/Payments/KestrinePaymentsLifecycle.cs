using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Online.Payments;

namespace Kestrine.Screens.Payments;

/// <summary>Opens the store for a session, and gives players what they have paid for, whenever the payment arrives.</summary>
public sealed class KestrinePaymentsLifecycle
{
    const string Channel = "Game";

    [Inject] readonly IPaymentSystem<IAPPurchaseData> paymentSystem = null!;
    [Inject] readonly ICoroutineRunner runner = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly IMorvicClient client = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly PendingIAPDeviceStorage pendingIAPDeviceStorage = null!;
    [Inject] readonly Signal<IAPProductsClaimedEvent> iapProductsClaimed = null!;
    [Inject] readonly Signal<IAPSystemInitialisedEvent> iapSystemInitialised = null!;

    bool isRefreshing, hasNews;

    [Inject]
    void Init(Signal<ContinueWithSession_Event> sessionStarted, Signal<SessionFinished_Event> sessionFinished)
    {
        sessionStarted.Add(_ => runner.StartCoroutine(InitializePayments()));
        sessionFinished.Add(_ => paymentSystem.Dispose());
    }

    IEnumerator InitializePayments()
    {
        if (!featureFlags.PaymentsSystemEnabled)
        {
            Logger.InfoCh(Channel, "PaymentSystem Disabled.");
            yield break;
        }
        yield return paymentSystem.Initialise(DelegateResponseHandler.Create(onError: static error => Logger.WarnCh(
            Channel, "PaymentSystem Failed to Initialize. Payments Unavailable.", error.ErrorCode, error.FriendlyMessage, error.DebugMessage)));
        if (!paymentSystem.IsReady) yield break;
        yield return RefreshPendingPurchases();
        paymentSystem.OnAsyncPurchaseUpdate += () => runner.StartCoroutine(RefreshPendingPurchases());
        iapSystemInitialised.Dispatch(default);
    }

    /// <summary>What is reported meanwhile is looked for afterwards.</summary>
    IEnumerator RefreshPendingPurchases()
    {
        hasNews = true;
        if (isRefreshing) yield break;
        isRefreshing = true;
        while (hasNews)
        {
            hasNews = false;
            Response<List<PurchasedProduct<IAPPurchaseData>>> answer = new();
            yield return paymentSystem.QueryPurchases(answer);
            if (answer.Result is not { } products) continue;
            if (products.Count > 0) ClaimProducts(products);
            // Nobody knows of it but this device.
            if (!paymentSystem.IsPurchasePending && !paymentSystem.IsPurchasing) pendingIAPDeviceStorage.ClearAnyPending();
        }
        isRefreshing = false;
    }

    void ClaimProducts(List<PurchasedProduct<IAPPurchaseData>> products)
    {
        List<IAPPurchaseData> claimed = [];
        foreach (var product in products)
        {
            var purchase = product.Product;
            var known = product.ToPurchasedProductTO();
            if (purchase.data is not null)
                client.ExecuteAndCaptureEvent<CompleteIAPPurchaseEvent>(
                    new CompleteIAPPurchase_MorvicAudit(gameConfig.Root) { purchasedProduct = known, purchaseData = purchase });
            else if (client.ExecuteAndCaptureEvent<ClaimIAPEvent>(new ClaimIAP_MorvicAudit(gameConfig.Root)
                { IAPTemplate = gameConfig.GetIAPTemplateById(purchase.id), PurchasesProduct = known }).HasValue) claimed.Add(purchase);
        }
        Logger.LogCh(Channel, "Recovered", products.Count, "Purchases");
        if (claimed.Count > 0) iapProductsClaimed.Dispatch(new(claimed));
    }
}

public static class PurchasedProductExtensions
{
    /// <summary>For the rules.</summary>
    public static PurchasedProductTO ToPurchasedProductTO(this PurchasedProduct<IAPPurchaseData> product) => new()
    {
        productId = product.Product.id, purchaseId = product.UniquePurchaseId, usdTierPrice = product.Product.USDReportingCents,
    };
}
