/*
 * Starts the payment system when a session starts, claims what the store reports as paid, and
 * disposes of the system when the session finishes. Claiming runs in rounds:
 * RefreshPendingPurchases repeats ClaimPendingPurchases, which queries the store, has
 * ClaimProducts send one command per product, and may then clear remembered purchases. Rounds run
 * after the start and when the store reports an update. A restore that the player asks for uses
 * ClaimProducts too, but also tells the player when nothing was found or the search failed. The
 * outcome of the claims goes to restoredIAPQueue for the home screen.
 */
using System.Collections;
using Kestrine.Game.Attribution;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Loading;
using Kestrine.Online.Payments;

namespace Kestrine.Screens.Payments;

/// <summary>Connects to the store for a session, and gives players what they have paid for, even if the payment arrives late.</summary>
public sealed class KestrinePaymentsLifecycle
{
    const string Channel = "Game";

    [Inject] readonly IPaymentSystem<IAPPurchaseData> paymentSystem = null!;
    [Inject] readonly ICoroutineRunner runner = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly IMorvicClient client = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly PendingIAPDeviceStorage pendingIAPDeviceStorage = null!;
    [Inject] readonly UserPurchasingV2 userPurchasing = null!;
    [Inject] readonly RestoredIAPQueue restoredIAPQueue = null!;
    [Inject] readonly ExternalAppEventDispatcher externalAppEventDispatcher = null!;
    [Inject] readonly AppPauseResumeRestartDetection appPauseResumeRestartDetection = null!;
    [Inject] readonly LoadingScreenController loadingScreenController = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;
    [Inject] readonly Signal<IAPSystemInitialisedEvent> iapSystemInitialised = null!;

    /// <summary>
    /// RefreshPendingPurchases shares these between its callers: isRefreshing keeps a second loop
    /// from claiming the same purchases in parallel, and hasNews tells the running loop that
    /// another round is needed.
    /// </summary>
    bool isRefreshing, hasNews;

    public bool IsReady => paymentSystem.IsReady;

    [Inject]
    void Init(Signal<ContinueWithSession_Event> sessionStarted, Signal<SessionFinished_Event> sessionFinished)
    {
        sessionStarted.Add(_ => runner.StartCoroutine(InitializePayments()));
        sessionFinished.Add(_ =>
        {
            // The handlers go before the system is disposed of, so a drop reported during or after
            // that can't queue a message for the finished session. Assigning null removes every
            // handler, not just this class's.
            paymentSystem.OnPurchaseDropped = null;
            paymentSystem.Dispose();
            // If the session ends during a purchase, the purchase can't reset this itself.
            appPauseResumeRestartDetection.isIAPPurchaseActive = false;
        });
    }

    IEnumerator InitializePayments()
    {
        if (!featureFlags.PaymentsSystemEnabled)
        {
            Logger.InfoCh(Channel, "PaymentSystem Disabled.");
            yield break;
        }
        if (paymentSystem.IsReady)
        {
            Logger.WarnCh(Channel, "PaymentSystem Already Initialised.");
            yield break;
        }

        // Added before Initialise, so that a drop reported while the store is still connecting
        // isn't missed.
        paymentSystem.OnPurchaseDropped += OnPurchaseDropped;
        yield return paymentSystem.Initialise(DelegateResponseHandler.Create(onError: static error => Logger.WarnCh(
            Channel, "PaymentSystem Failed to Initialize. Payments Unavailable.",
            error.ErrorCode, error.FriendlyMessage, error.DebugMessage)));
        // The error handler above only logs, so success is judged by IsReady. After a failure
        // nothing is claimed here and iapSystemInitialised isn't dispatched.
        if (!paymentSystem.IsReady) yield break;

        yield return RefreshPendingPurchases();
        paymentSystem.OnAsyncPurchaseUpdate += () => runner.StartCoroutine(RefreshPendingPurchases());
        iapSystemInitialised.Dispatch(default);
    }

    void OnPurchaseDropped(IPurchase _)
    {
        Logger.InfoCh(Channel, "KestrinePaymentsLifecycle - received 'OnPurchaseDropped' callback");
        restoredIAPQueue.PurchaseDropped();
    }

    /// <summary>For developers: shows the message about a dropped purchase.</summary>
    public void Debug_FakePurchaseDropped() => restoredIAPQueue.PurchaseDropped();

    /// <summary>Claims all paid purchases, and starts again if the store reports more of them in the meantime.</summary>
    IEnumerator RefreshPendingPurchases()
    {
        // Set before the check, since a caller that leaves at the next line relies on the running
        // loop to see it. Example: an update arrives while round one waits for the store; it sets
        // hasNews and leaves, and after round one the loop finds hasNews true and runs round two.
        hasNews = true;
        if (isRefreshing) yield break;
        isRefreshing = true;
        try
        {
            while (hasNews)
            {
                // Reset before the query, not after it: a reset afterwards would wipe out a report
                // that arrived during the round.
                hasNews = false;
                yield return ClaimPendingPurchases();
            }
        }
        // Reset even after a failure, otherwise later payments would never be claimed.
        finally { isRefreshing = false; }
    }

    IEnumerator ClaimPendingPurchases()
    {
        Response<List<PurchasedProduct<IAPPurchaseData>>> answer = new();
        yield return paymentSystem.QueryPurchases(answer);
        // An UnknownProductPaid error can still carry the other purchases in Others, and these are
        // claimed as usual. Only when both lists are null does the query count as failed; the
        // method then stops before it clears anything, since it doesn't know what was paid. An
        // empty list is a valid answer and goes on.
        var unknown = answer.Error as UnknownProductPaid<IAPPurchaseData>;
        if ((answer.Result ?? unknown?.Others) is not { } products)
        {
            HandleError(answer.Error);
            yield break;
        }

        if (products.Count > 0)
        {
            Logger.LogCh(Channel, "During RefreshPendingPurchases there were items that were recovered (", products.Count, ")");
            Logger.LogCh(Channel, "RecoverUnclaimedPurchases Claiming ", products.Count);
            yield return ClaimProducts(products);
        }
        if (unknown is not null) HandleError(unknown);
        // A payment that is pending or under way may still succeed, so neither the device's record
        // nor the tracked purchases may be cleared yet.
        if (paymentSystem.IsPurchasePending || paymentSystem.IsPurchasing) yield break;

        // The store has no pending purchase. So if this device still remembers one, it is outdated.
        pendingIAPDeviceStorage.ClearAnyPending();
        if (featureFlags.ClearGamePurchasesIfNothingPending && products.Count == 0) ClearTrackedPurchases();
    }

    /// <summary>Clears all tracked purchases: the store has no payment for them, so they will never be completed.</summary>
    void ClearTrackedPurchases()
    {
        // ToList copies the items before the first command runs, so commands that change them
        // can't disturb the loop.
        foreach (var item in userPurchasing.GetItems().Where(static item => item.Purchase != null).Reverse().ToList())
            client.Execute(new ClearIAPPurchase_MorvicAudit(gameConfig.Root) { iapPurchaseData = item.Purchase });
    }

    /// <summary>
    /// Logs an error. The player gets a message only if they have paid for a product that the game no longer has. After other errors, the
    /// game tries again later.
    /// </summary>
    void HandleError(IErrorIncident? error)
    {
        if (!featureFlags.HandlePaymentSystemErrors) return;
        Logger.WarnWithCode("PurchasingV2", ErrorCodes.IAPPurchase_PaymentSystemError,
            " Payment System ErrorCode:", error?.ErrorCode, " - ", error?.DebugMessage);
        if (error?.ErrorCode == (int)PaymentResponseCode.ProductNotFoundInInventory) restoredIAPQueue.UnknownProductPaid();
    }

    IEnumerator ClaimProducts(List<PurchasedProduct<IAPPurchaseData>> products)
    {
        Logger.LogCh(Channel, "Claiming ", products.Count);
        // Commands go out one at a time: before each one, the loop waits frame by frame until the
        // client no longer expects a result from the server.
        foreach (var product in products)
        {
            while (client.WaitingForRpcResult) yield return null;
            var known = product.ToPurchasedProductTO();
            Logger.LogCh(Channel, "Claiming a recovered payment:", known.productId);

            // Without purchase data, the template is looked up by the product's id, and the claim
            // yields a single transaction. With data, the completed event carries a success flag
            // and a list of transactions, so only that branch can queue an error.
            if (product.Product.data is null)
                client.ExecuteAndCaptureEvents<Transaction>(new ClaimIAP_MorvicAudit(gameConfig.Root)
                {
                    IAPTemplate = gameConfig.GetIAPTemplateById(product.Product.id), PurchasesProduct = known,
                }, transaction =>
                {
                    Logger.LogCh(Channel, "Restored a payment successfully:", known.productId);
                    restoredIAPQueue.IAPsRestoredSuccessfully([transaction]);
                });
            else
                client.ExecuteAndCaptureEvents<CompleteIAPPurchaseEvent>(new CompleteIAPPurchase_MorvicAudit(gameConfig.Root)
                {
                    purchasedProduct = known, purchaseData = product.Product,
                }, completed =>
                {
                    // A purchase can be recovered several times. It is reported only when the player actually gets something, which happens
                    // only the first time.
                    if (completed is { IsSuccessful: true, Transactions.Count: > 0 })
                        externalAppEventDispatcher.PurchaseComplete(product.Product.SkuDetails, product.UniquePurchaseId);
                    // A repeated recovery can succeed with zero transactions. It then passes here
                    // and queues an empty list, for which restoredIAPQueue finds no reward text
                    // and shows no popup.
                    if (!completed.IsSuccessful)
                    {
                        restoredIAPQueue.IAPErrorOccurred();
                        return;
                    }
                    Logger.LogCh("ShopV2", "Restored a payment successfully from V2:", known.productId);
                    restoredIAPQueue.IAPsRestoredSuccessfully(completed.Transactions);
                });
        }

        Logger.LogCh(Channel, "Recovered", products.Count, "Purchases");
    }

    /// <summary>Searches for paid purchases when the player asks for it, because they haven't received something.</summary>
    public void StartRestorePurchasesManually() => runner.StartCoroutine(Restore());

    IEnumerator Restore()
    {
        yield return loadingScreenController.ShowCoroutine(LoadingScreenType.Default);
        Response<List<PurchasedProduct<IAPPurchaseData>>> answer = new();
        yield return paymentSystem.RestorePurchases(answer);
        yield return loadingScreenController.HideCoroutine();

        var unknown = answer.Error as UnknownProductPaid<IAPPurchaseData>;
        var products = answer.Result ?? unknown?.Others;
        if (products is not null) Logger.LogCh(Channel, "StartRestorePurchasesManually count: ", products.Count);
        if (products is { Count: > 0 })
        {
            Logger.LogCh(Channel, "Automatically trying to claim products");
            yield return ClaimProducts(products);
        }

        // The unknown product is checked first, because its Others list may be empty or null: the
        // player would otherwise read that there is nothing to restore, or that the search failed,
        // despite having paid. Claimed products need no message here, since ClaimProducts queues
        // theirs.
        if (unknown is not null) Tell(RestoredIAPQueue.UnknownTitle, RestoredIAPQueue.UnknownBody);
        else if (products is { Count: 0 })
        {
            Logger.LogCh(Channel, "No purchases to restore.");
            Tell("iap-recover-empty-title", "iap-recover-empty-body");
        }
        else if (products is null)
        {
            Logger.WarnCh(Channel, "PaymentSystem Failed RestorePurchasesManually.",
                answer.Error?.ErrorCode, answer.Error?.FriendlyMessage, answer.Error?.DebugMessage);
            Tell("iap-recover-error-title", "iap-recover-error-body");
        }
    }

    void Tell(string titleId, string bodyId) => popupSignal.Dispatch(new()
    {
        PrefabAsset = gameConfig.UIConfig.Screens.PopupBoxScreen,
        TitleLoc = TamberLang.GetTranslator(titleId), DescriptionLoc = TamberLang.GetTranslator(bodyId),
        ButtonALoc = TamberLang.GetTranslator("ok"), DisableBlurBackground = true,
    });
}

/// <summary>
/// Gives recovered claims and direct shop purchases the same form.
/// </summary>
public static class PurchasedProductExtensions
{
    /// <summary>Converts the purchase for the rules' commands.</summary>
    public static PurchasedProductTO ToPurchasedProductTO(this PurchasedProduct<IAPPurchaseData> product) => new()
    {
        productId = product.Product.id, purchaseId = product.UniquePurchaseId, usdTierPrice = product.Product.USDReportingCents,
    };
}
