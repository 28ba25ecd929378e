using System.Collections;
using Kestrine.Game.Alone;
using Kestrine.Game.Attribution;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Loading;
using Kestrine.Online.Payments;

namespace Kestrine.Screens.Payments;

/// <summary>
/// Lets the store charge for an offer. The rules first fix what the player will get, so that nothing is paid for that can't be given.
/// </summary>
public sealed class BuyingHelperIAPV2
{
    const string Channel = "ShopV2";
    /// <summary>How many seconds a purchase pauses after the payment, if developers ask for that.</summary>
    const int DeveloperPause = 15;
    /// <summary>How many seconds to wait for the server before a purchase is given up.</summary>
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

    /// <summary>Returns the store's product for an item. Null if no store sells it here at present.</summary>
    public IAPPurchaseData? FindProduct(IShopItem item)
    {
        if (paymentSystem is not { IsReady: true } || !featureFlags.IsEnabled(gameConfig.ShopSettings.ShopIAPsEnabled)) return null;
        var product = item is not LegacyShopItem configured ? item.PurchaseDataWrapper?.IAPPurchaseData
            : configured.GetPurchasable() is IAPPurchasableWrapper { Template.IAPTemplate: { } template }
                ? gamePayments!.GetPurchaseData(template.id) : null;
        if (product is { SkuDetails: null }) product.SkuDetails = gamePayments!.FindIAPPurchaseData(product.id)?.SkuDetails;
        return product is { SkuDetails: not null } ? product : null;
    }

    /// <param name="onBought">Called with what was bought. Not called if the player has cancelled, or was told what went wrong.</param>
    public IEnumerator MakePurchase(ShopOffer offer, Action<Transaction> onBought)
    {
        if (paymentSystem is not { IsReady: true } || offer.Product is not { } product)
        {
            LogRefusal(paymentSystem is { IsReady: true } ? "Fail_IAPDataNotReadyYet" : "Fail_IAPSystemsNotReady");
            messages.ShowNotAvailable();
            yield break;
        }

        var isTracked = IsTracked(offer);
        // A purchase that is tracked but no longer pending was never paid. It can be tried again, and gives what was promised at first.
        if (paymentSystem.IsPurchasePending && (!featureFlags.DeferredPaymentCanBuyOtherIAPs || isTracked))
        {
            LogRefusal(isTracked ? "Fail_AlreadyPurchasingThisItem" : "Fail_DeferredPaymentBlockingAllPurchases");
            messages.ShowPending(offer.Item);
            // Asks the store again, which may know the outcome by now, so that the player needn't restart the game to buy again.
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
        // Cancelled at once: if the game ended behind the loading screen, the offer would stay reserved, and its songs would be missing
        // from all boxes.
        if (answer.Result is not ({ PurchaseProduct: not null } or { IsPending: true })) TakeBack(offer);
        var isGiven = answer.Result is { PurchaseProduct: { } bought } && Complete(offer, bought, onBought);

        yield return loadingScreenController.HideCoroutine();
        if (isGiven) yield break;
        if (answer.Result is { PurchaseProduct: not null }) messages.ShowNotGiven();
        else if (answer.Result is { IsPending: true }) messages.ShowPending(offer.Item);
        else if (answer is { Result: null, Error: { } error }) messages.ShowError(error);
    }

    /// <summary>Lets the rules fix what the player will get. Returns false if the offer has gone.</summary>
    bool TryReserve(ShopOffer offer, bool isTracked)
    {
        // Stored first: if the game ends right after the server was told of the purchase, the next start cancels it.
        SetStored(offer, true);
        if (offer.Item is LegacyShopItem configured) LogPromise(configured, isTracked);
        if (!isTracked) TryExecute(CreateStart(offer));
        if (IsTracked(offer)) return true;
        SetStored(offer, false);
        return false;
    }

    /// <summary>Lets the store charge the player. Meanwhile, the game may be paused for longer than usual before it restarts.</summary>
    IEnumerator Charge(ShopOffer offer, IAPPurchaseData product, Response<PurchaseResult<IAPPurchaseData>> answer)
    {
        LogStep(offer, "Shop", "Starting paymentSystem.Purchase");
        appPauseResumeRestartDetection.isIAPPurchaseActive = true;
        try
        {
            yield return paymentSystem!.Purchase(product, GetTrafficSource(offer).ToString(), answer);
            LogStep(offer, "Shop", "paymentSystem.Purchase complete");
            yield return PauseAsDevelopersWish(offer);
            SetStored(offer, false);
        }
        finally { appPauseResumeRestartDetection.isIAPPurchaseActive = false; }
    }

    /// <summary>
    /// Returns where the player buys, for the payment service. For offers that aren't configured, it knows only the shop and the dialog for
    /// disabling ads.
    /// </summary>
    static IAPTrafficSource GetTrafficSource(ShopOffer offer) =>
        offer.Item is LegacyShopItem || offer.TrafficSource == IAPTrafficSource.DisableInterstitialAdsDialog
            ? offer.TrafficSource : IAPTrafficSource.Shop;

    /// <summary>Logs why the store wasn't asked.</summary>
    public static void LogRefusal(string result) => Logger.LogCh(Channel, "Finishing purchase without transition, result:", result);

    /// <summary>Logs what the player was promised when they paid, for support to look into complaints.</summary>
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

    /// <summary>Configured offers have their own channels in the log.</summary>
    static void LogStep(ShopOffer offer, string configuredChannel, string step)
    {
        if (offer.Item is LegacyShopItem) Logger.LogCh(configuredChannel, step);
        else Logger.LogCh(Channel, step + " V2. id:", offer.Product?.id);
    }

    /// <summary>Simulates a long pause of the game right after a payment, if a developer has switched this on.</summary>
    IEnumerator PauseAsDevelopersWish(ShopOffer offer)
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

    /// <summary>Whether the player has begun to buy the offer, and the store still waits for the money.</summary>
    public bool IsPending(ShopOffer offer) => offer.Product != null && paymentSystem is { IsPurchasePending: true } && IsTracked(offer);

    bool IsTracked(ShopOffer offer) => offer.Purchase is BuyShopItem_MorvicAudit configured
        ? userShopIAPState.HasDataForShopItemTemplate(configured.ToBuy) : userPurchasing.IsTrackingPurchase(offer.Product);

    static MorvicCmdAudit CreateStart(ShopOffer offer) => offer.Purchase is BuyShopItem_MorvicAudit configured
        ? new UpdateShopIAPState_MorvicAudit(configured.Root) { ForShopItem = configured.ToBuy }
        : new StartIAPPurchase_MorvicAudit(offer.Purchase.Root) { purchaseData = offer.Product };

    static MorvicCmdAudit CreateClear(ShopOffer offer) => offer.Purchase is BuyShopItem_MorvicAudit configured
        ? new ClearShopIAPState_MorvicAudit(configured.Root) { ForShopItem = configured.ToBuy }
        : new ClearIAPPurchase_MorvicAudit(offer.Purchase.Root) { iapPurchaseData = offer.Product };

    /// <summary>Cancels the purchase, and tells the server at once instead of with the next batch.</summary>
    void TakeBack(ShopOffer offer)
    {
        TryExecute(CreateClear(offer));
        comms?.FlushServicesAndComms();
    }

    /// <summary>
    /// Executes a command without ending the session if the rules refuse it. Callers notice that from the unchanged state.
    /// </summary>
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
