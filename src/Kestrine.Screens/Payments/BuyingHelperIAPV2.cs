using System.Collections;
using Kestrine.Game.Alone;
using Kestrine.Game.Attribution;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Loading;
using Kestrine.Online.Payments;

namespace Kestrine.Screens.Payments;

/// <summary>
/// Buys offers for real money. Before the payment, the rules reserve the offer's contents, so that the player never pays for something that
/// can't be given.
/// </summary>
public sealed class BuyingHelperIAPV2
{
    const string Channel = "ShopV2";
    /// <summary>Seconds for which a purchase pauses after the payment, if a developer has enabled this pause.</summary>
    const int DeveloperPause = 15;
    /// <summary>If the server doesn't answer within this many seconds, the purchase is cancelled before the payment.</summary>
    const float ServerPatience = 10;

    [Inject(Optional = true)] readonly IPaymentSystem<IAPPurchaseData>? paymentSystem = null;
    [Inject(Optional = true)] readonly KestrineGamePayments? gamePayments = null;
    [Inject(Optional = true)] readonly PendingIAPDeviceStorage? pendingIapDeviceStorage = null;
    [Inject] readonly LocalServices services = null!;
    [Inject] readonly AppPauseResumeRestartDetection appPauseResumeRestartDetection = null!;
    [Inject] readonly UserShopIAPState userShopIAPState = null!;
    [Inject] readonly UserPurchasingV2 userPurchasing = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly LoadingScreenController loadingScreenController = null!;
    [Inject] readonly ExternalAppEventDispatcher externalAppEventDispatcher = null!;
    [Inject] readonly ShopItemPurchaseMessagePopupsV2 messages = null!;
    [Inject(Optional = true)] readonly CommsBootstrap? comms = null;

    /// <summary>Returns the store's product for an item. Null if no store currently sells it on this device.</summary>
    public IAPPurchaseData? FindProduct(IShopItem item)
    {
        if (paymentSystem is not { IsReady: true } || !featureFlags.IsEnabled(gameConfig.ShopSettings.ShopIAPsEnabled)) return null;
        var product = item is not LegacyShopItem configured ? item.PurchaseDataWrapper?.IAPPurchaseData
            : configured.GetPurchasable() is IAPPurchasableWrapper { Template.IAPTemplate: { } template }
                ? gamePayments!.GetPurchaseData(template.id) : null;
        if (product is { SkuDetails: null }) product.SkuDetails = gamePayments!.FindIAPPurchaseData(product.id)?.SkuDetails;
        return product is { SkuDetails: not null } ? product : null;
    }

    /// <param name="onBought">
    /// Called with each transaction that gives the player what they have bought. Not called if the purchase fails, is cancelled or stays
    /// pending.
    /// </param>
    public IEnumerator MakePurchase(ShopOffer offer, Action<Transaction> onBought)
    {
        if (paymentSystem is not { IsReady: true } || offer.Product is not { } product)
        {
            LogRefusal(paymentSystem is { IsReady: true } ? "Fail_IAPDataNotReadyYet" : "Fail_IAPSystemsNotReady");
            messages.ShowNotAvailable();
            yield break;
        }

        var isTracked = IsTracked(offer);
        // If the rules still track an earlier purchase of this offer, but the store has no pending payment, the purchase was never paid.
        // Then the player can try again, and gets the contents that were promised the first time.
        if (paymentSystem.IsPurchasePending && (!featureFlags.DeferredPaymentCanBuyOtherIAPs || isTracked))
        {
            LogRefusal(isTracked ? "Fail_AlreadyPurchasingThisItem" : "Fail_DeferredPaymentBlockingAllPurchases");
            messages.ShowPending(offer.Item);
            // The store may know the outcome by now, so it is queried again. Otherwise the player would have to restart the game to buy
            // again.
            paymentSystem.OnAsyncPurchaseUpdate?.Invoke();
            yield break;
        }

        if (!TryReserve(offer, isTracked))
        {
            messages.ShowOfferGone();
            yield break;
        }

        yield return loadingScreenController.ShowCoroutine(LoadingScreenType.Default);
        yield return Routine.WaitUntil(() => services.AreAllPurchasesKnown, ServerPatience);
        if (!services.AreAllPurchasesKnown)
        {
            Logger.WarnCh(Channel, "The server doesn't answer, so nobody is asked to pay. id:", product.id);
            SetStored(offer, false);
            TakeBack(offer);
            yield return loadingScreenController.HideCoroutine();
            messages.ShowNotAvailable();
            yield break;
        }

        Response<PurchaseResult<IAPPurchaseData>> answer = new();
        yield return Charge(offer, product, answer);
        LogOutcome(offer, product, answer);
        // The reservation is cancelled at once, before the loading screen closes. If the game ended first, the offer would stay reserved,
        // and no box could contain its songs.
        if (answer.Result is not ({ PurchaseProduct: not null } or { IsPending: true })) TakeBack(offer);
        var isGiven = answer.Result is { PurchaseProduct: { } bought } && Complete(offer, bought, onBought);

        yield return loadingScreenController.HideCoroutine();
        if (isGiven) yield break;
        if (answer.Result is { PurchaseProduct: not null }) messages.ShowNotGiven();
        else if (answer.Result is { IsPending: true }) messages.ShowPending(offer.Item);
        else if (answer is { Result: null, Error: { } error }) messages.ShowError(error);
    }

    /// <summary>Lets the rules reserve the offer's contents for the player. Returns false if the offer is no longer available.</summary>
    bool TryReserve(ShopOffer offer, bool isTracked)
    {
        // This device stores the purchase before the server is told of it. So the next session can cancel the purchase, even if the game
        // ends right after the server was told.
        SetStored(offer, true);
        if (offer.Item is LegacyShopItem configured) LogPromise(configured, isTracked);
        if (!isTracked) TryExecute(CreateStart(offer));
        if (IsTracked(offer)) return true;
        SetStored(offer, false);
        return false;
    }

    /// <summary>
    /// Lets the store charge the player. During the payment, the game may stay in the background for longer than usual without being
    /// restarted.
    /// </summary>
    IEnumerator Charge(ShopOffer offer, IAPPurchaseData product, Response<PurchaseResult<IAPPurchaseData>> answer)
    {
        LogStep(offer, "Shop", "Starting paymentSystem.Purchase");
        appPauseResumeRestartDetection.isIAPPurchaseActive = true;
        try
        {
            yield return paymentSystem!.Purchase(product, GetTrafficSource(offer).ToString(), answer);
            LogStep(offer, "Shop", "paymentSystem.Purchase complete");
            yield return PauseForDevelopers(offer);
            SetStored(offer, false);
        }
        finally { appPauseResumeRestartDetection.isIAPPurchaseActive = false; }
    }

    /// <summary>
    /// Returns the place of the purchase that is reported to the payment service. For offers that don't come from the configured shop, this
    /// is always the shop, except in the dialog for disabling ads.
    /// </summary>
    static IAPTrafficSource GetTrafficSource(ShopOffer offer) =>
        offer.Item is LegacyShopItem || offer.TrafficSource == IAPTrafficSource.DisableInterstitialAdsDialog
            ? offer.TrafficSource : IAPTrafficSource.Shop;

    /// <summary>Logs why a purchase ended before the store was contacted.</summary>
    public static void LogRefusal(string result) => Logger.LogCh(Channel, "Finishing purchase without transition, result:", result);

    /// <summary>Logs the contents that the player was promised before they paid, so that support can check complaints.</summary>
    static void LogPromise(LegacyShopItem item, bool isTracked)
    {
        const string StateChannel = "ShopIAPStateClientSystem";
        var template = item.GetTemplate();
        var purchasable = item.GetTemplate()?.PurchasableTemplate;
        Logger.LogCh(StateChannel, $"Going to purchase IAP for shopItemTemplate:{template?.id} {template?.idLabel}"
            + $", iapPurchasableTemplate:{purchasable?.id} {purchasable?.idLabel}, precalculated rewards:");

        foreach (var reward in item.GetPrecalculatedRewards()?.Rewards ?? [])
        {
            Logger.LogCh(StateChannel, " ->", reward.GetType().Name);
            if (reward is CurrencyRewardTO { Currency: var money })
                Logger.LogCh(StateChannel, money?.currency is { } currency
                    ? $"  () currency:{currency.id} {currency.idLabel} amount:{money.amount}" : "  () null currency");
            foreach (var beatmap in (reward as GachaBoxRewardTO)?.GachaBox?.beatmapSelection?.beatmaps ?? [])
                Logger.LogCh(StateChannel, beatmap == null ? "  [] null beatmap" : $"  [] beatmap :{beatmap.id} {beatmap.idLabel}");
        }

        if (isTracked) Logger.LogCh(StateChannel, "Didn't need to send UpdateShopIAPState audit because it's for the stored pending IAP.");
    }

    static void LogOutcome(ShopOffer offer, IAPPurchaseData product, Response<PurchaseResult<IAPPurchaseData>> answer)
    {
        if (answer.Result is { IsCancelled: true }) LogStep(offer, "Game", "Purchase was cancelled. Not doing anything else.");
        else if (answer.Result is { IsPending: true }) Logger.LogCh(Channel, "Purchase is pending. V2. id:", product.id);
        else if (offer.Item is LegacyShopItem && answer.Error is { } fault)
            Logger.WarnCh("Game", "Error with purchase. DebugMessage:", fault.DebugMessage,
                ", friendly message:", fault.FriendlyMessage, ", error code:", fault.ErrorCode);
        else if (answer.Error is { } error)
            Logger.WarnCh(Channel, "Error with purchase. V2. DebugMessage:", error.DebugMessage,
                ", friendly message:", error.FriendlyMessage, ", error code:", error.ErrorCode, ", id:", product.id);
        else if (answer.Result is null && offer.Item is LegacyShopItem) Logger.WarnCh("Game", "Purchase Result was null - aborting.");
        else if (answer.Result is null) Logger.WarnCh(Channel, "Purchase Result was null - aborting. V2. id:", product.id);
    }

    /// <summary>Logs a step of a purchase. The given channel is used only for offers of the configured shop.</summary>
    static void LogStep(ShopOffer offer, string configuredChannel, string step)
    {
        if (offer.Item is LegacyShopItem) Logger.LogCh(configuredChannel, step);
        else Logger.LogCh(Channel, step + " V2. id:", offer.Product?.id);
    }

    /// <summary>Simulates a long pause of the game right after a payment, if a developer has switched this on.</summary>
    IEnumerator PauseForDevelopers(ShopOffer offer)
    {
        if (deviceSettings.Developer.DebugSettings_IAPLongPauseAfterPurchase.Value)
        {
            LogStep(offer, "Game", "DebugSettings_IAPLongPauseAfterPurchase is set - so emulating and long app pause & resume.");
            appPauseResumeRestartDetection.DebugDispatchRestarting();
        }
        if (deviceSettings.Developer.DebugSettings_IAPPauseAfterPayment.Value) yield return new WaitSeconds(DeveloperPause);
    }

    /// <summary>Gives the player what they have paid for. Returns false if the rules gave nothing.</summary>
    bool Complete(ShopOffer offer, PurchasedProduct<IAPPurchaseData> bought, Action<Transaction> onBought)
    {
        var product = bought.ToPurchasedProductTO();
        if (offer.Purchase is BuyShopItem_MorvicAudit configured) configured.IAPPurchasesProduct = product;
        else if (offer.Purchase is CompleteIAPPurchase_MorvicAudit other)
        {
            other.purchasedProduct = product;
            other.purchaseData = bought.Product;
        }

        List<Transaction> given = [];
        CompleteIAPPurchaseEvent? completed = null;
        if (offer.Purchase is BuyShopItem_MorvicAudit) morvicClient.ExecuteAndCaptureEvents<Transaction>(offer.Purchase, given.Add);
        else morvicClient.ExecuteAndCaptureEvents<CompleteIAPPurchaseEvent>(offer.Purchase, raised => completed = raised);
        given.AddRange(completed?.Transactions ?? []);
        given.ForEach(onBought);

        if (given.Count > 0)
        {
            externalAppEventDispatcher.PurchaseComplete(bought.Product.SkuDetails, bought.UniquePurchaseId);
            return true;
        }

        if (completed is { IsSuccessful: false, Status: var status })
            Logger.WarnCh(Channel, "Complete audit V2 returned a failure status:", status, ", id:", bought.Product.id);
        else Logger.WarnCh(Channel, "Error in complete audit V2, didn't have a result. id:", bought.Product.id);
        return false;
    }

    /// <summary>Whether the player has begun to buy the offer, and the store is still waiting for the payment.</summary>
    public bool IsPending(ShopOffer offer) => offer.Product != null && paymentSystem is { IsPurchasePending: true } && IsTracked(offer);

    bool IsTracked(ShopOffer offer) => offer.Purchase is BuyShopItem_MorvicAudit configured
        ? userShopIAPState.HasDataForShopItemTemplate(configured.ToBuy) : userPurchasing.IsTrackingPurchase(offer.Product);

    static MorvicCmdAudit CreateStart(ShopOffer offer) => offer.Purchase is BuyShopItem_MorvicAudit configured
        ? new UpdateShopIAPState_MorvicAudit(configured.Root) { ForShopItem = configured.ToBuy }
        : new StartIAPPurchase_MorvicAudit(offer.Purchase.Root) { purchaseData = offer.Product };

    static MorvicCmdAudit CreateClear(ShopOffer offer) => offer.Purchase is BuyShopItem_MorvicAudit configured
        ? new ClearShopIAPState_MorvicAudit(configured.Root) { ForShopItem = configured.ToBuy }
        : new ClearIAPPurchase_MorvicAudit(offer.Purchase.Root) { iapPurchaseData = offer.Product };

    /// <summary>Cancels the purchase, and sends this to the server at once instead of with the next batch of commands.</summary>
    void TakeBack(ShopOffer offer)
    {
        TryExecute(CreateClear(offer));
        comms?.FlushServicesAndComms();
    }

    /// <summary>Executes a command. If the rules refuse it, it has no effect, and the session continues.</summary>
    void TryExecute(MorvicCmdAudit command) => morvicClient.ExecuteAndCaptureEvents<Transaction>(command, static _ => { });

    void SetStored(ShopOffer offer, bool isStored)
    {
        if (offer.Purchase is not BuyShopItem_MorvicAudit { ToBuy: { } item })
        {
            if (isStored) pendingIapDeviceStorage!.StoreV2(offer.Product!.id);
            else pendingIapDeviceStorage!.ClearV2();
        }
        else if (isStored) pendingIapDeviceStorage!.StoreLegacy(item.id);
        else pendingIapDeviceStorage!.ClearLegacy();
    }
}
