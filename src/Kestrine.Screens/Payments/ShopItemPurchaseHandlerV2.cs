using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Payments;

/// <summary>Buys an offer, and shows what was bought.</summary>
public sealed class ShopItemPurchaseHandlerV2
{
    /// <summary>For this many seconds after a purchase, the next one is ignored, since it was caused by a double tap.</summary>
    const double TimeBetweenPurchases = 0.5;
    /// <summary>Seconds for which the player sees a newly opened tab before rewards fly there.</summary>
    const float TimeToLook = 0.5f;
    const string PurchaseLock = "ShopItemPurchaseHandling";

    [Inject] readonly BuyingHelper buyingHelper = null!;
    [Inject] readonly BuyingHelperIAPV2 buyingHelperIAPV2 = null!;
    [Inject] readonly BuyingStatusChecker buyingStatusChecker = null!;
    [Inject] readonly ShopItemPurchaseMessagePopupsV2 messages = null!;
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly CurrencyCollector currencyCollector = null!;
    [Inject] readonly TransactionStepRewarderHelper transactionStepRewarderHelper = null!;
    [Inject] readonly GenericRewardProcess genericRewardProcess = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly Signal<ShopContentsRequiresRefreshEvent> refreshSignal = null!;
    [Inject] readonly Signal<FtueTriggerEvent> ftueTriggers = null!;
    [Inject] readonly Signal<BuyShopItemStartEvent> startSignal = null!;
    [Inject] readonly Signal<BuyShopItemHelperEvent> boughtSignal = null!;
    [Inject] readonly DailyGiftAd dailyGiftAd = null!;
    [Inject] readonly LiveOpsLeaderboardEventSettings showdownSettings = null!;

    double nextPurchaseTime;

    /// <summary>Whether a purchase is in progress. It ends when the player has seen what they got.</summary>
    public bool IsBuying { get; private set; }

    /// <param name="source">The place from which the bought rewards fly to their counters.</param>
    /// <param name="onDecided">
    /// Called with false if a payment failed or was cancelled, otherwise with true. After true, a dialog that shows only this offer can
    /// close.
    /// </param>
    /// <param name="onShown">
    /// Called with the player's new songs after they were shown. Only called if <see cref="ShopOffer.IsOpenedInPlace"/> is true.
    /// </param>
    public void Buy(ShopOffer offer, UIRect? source, Action<bool>? onDecided = null, Action<IReadOnlyList<BeatmapTemplate>>? onShown = null)
    {
        if (offer.Item.PurchaseDataWrapper is { } data) Logger.LogCh("ShopV2", "Starting BuyingHelperV2 for:", data);
        if (IsClosed(offer))
        {
            BuyingHelperIAPV2.LogRefusal("Fail_ShopSystemsDisabled");
            messages.ShowNotAvailable();
            return;
        }
        // The boosters are no longer on sale. The rules still accept payments for them for a while, but no new purchase may begin.
        if (offer is { Product: not null, Item: TotaliserEvtBoosterShopItem { HasExpired: true } })
        {
            messages.ShowOfferGone();
            return;
        }
        if (Time.Now < nextPurchaseTime) return;
        // Checked before the price: players who can't open the box yet shouldn't be offered gems for it.
        if (offer.WishlistBox is { } box && !likedBeatmapsSystem.HasEnoughLikedSongsToOpen())
        {
            Start(genericRewardProcess.EnsureEnoughSongsLikedForWishlistBox(box));
            return;
        }
        if (!buyingHelper.CanAffordOrShowDialog(offer.Cost, offer.TrafficSource))
        {
            LogUnfinished(offer, "Can afford was cancelled.");
            return;
        }
        nextPurchaseTime = Time.Now + TimeBetweenPurchases;
        if (offer.Use is { } use)
        {
            onDecided?.Invoke(true);
            Start(use());
        }
        else if (offer.WatchFirst is { } watch)
            watch(() => Start(BuyAndShow(offer, source, onDecided, onShown)), () => refreshSignal.Dispatch(default));
        else
        {
            if (offer.Item is LegacyShopItem item) dailyGiftAd.OnBuying(item);
            Start(BuyAndShow(offer, source, onDecided, onShown));
        }

        void Start(IEnumerator routine) => coroutineRunner.StartCoroutine(RunAndRefresh(routine));
    }

    /// <summary>
    /// Whether the offer can't be bought because the shop is disabled. This applies to offers on other screens, too, but items that were
    /// bought earlier can still be used.
    /// </summary>
    bool IsClosed(ShopOffer offer) =>
        offer is { Use: null, Purchase: MakeGameCurrencyPurchase_MorvicAudit or CompleteIAPPurchase_MorvicAudit }
            && !buyingStatusChecker.IsShopEnabled();

    static void LogUnfinished(ShopOffer offer, string why)
    {
        if (offer.Purchase is MakeGameCurrencyPurchase_MorvicAudit { purchaseData.id: var id })
            Logger.LogCh("ShopV2", why + " Not doing anything else. V2. id:", id);
    }

    /// <summary>Runs the routine, and then refreshes the offers, which may have changed.</summary>
    IEnumerator RunAndRefresh(IEnumerator routine)
    {
        IsBuying = true;
        try { yield return routine; }
        finally { IsBuying = false; }
        refreshSignal.Dispatch(default);
    }

    IEnumerator BuyAndShow(ShopOffer offer, UIRect? source, Action<bool>? onDecided, Action<IReadOnlyList<BeatmapTemplate>>? onShown)
    {
        List<Transaction> transactions = [];
        if (offer.Item is LegacyShopItem) startSignal.Dispatch(default);
        if (offer.Product == null) yield return BuyInGame(offer, source, onDecided, transactions);
        else
        {
            yield return BuyForMoney(offer, source, onDecided, transactions);
            if (transactions.Count == 0) yield break;
        }

        if (offer.IsOpenedInPlace)
        {
            List<BeatmapTemplate> beatmaps = [.. transactions.SelectMany(
                static transaction => transaction.FindUnseenStepsOfType<SongAddedTransactionStep>()).Select(static step => step.Beatmap!)];
            yield return ShowRewards(transactions, source);
            if (StaysUntilLanded(offer))
            {
                yield return currencyCollector.WaitUntilLanded();
                onDecided?.Invoke(true);
            }
            onShown?.Invoke(beatmaps);
        }
        else yield return ShowWhereTheyBelong(offer, source, transactions);
        if (transactions.Count > 0) offer.Confirm?.Invoke();
    }

    /// <summary>
    /// Whether the offer stays open until its contents have reached their counters. Boosters need this, since the tour's dialog plays an
    /// animation for them as soon as the offer closes.
    /// </summary>
    static bool StaysUntilLanded(ShopOffer offer) => offer.Item is TotaliserEvtBoosterShopItem;

    /// <summary>Buys an offer for real money.</summary>
    /// <param name="transactions">Receives what the player got. Stays empty if the payment failed or was cancelled.</param>
    IEnumerator BuyForMoney(ShopOffer offer, UIRect? source, Action<bool>? onDecided, List<Transaction> transactions)
    {
        yield return buyingHelperIAPV2.MakePurchase(offer, transactions.Add);
        AnnounceIfBought(offer, transactions);
        if (transactions.Count == 0 || !StaysUntilLanded(offer))
            onDecided?.Invoke(transactions.Count > 0 || buyingHelperIAPV2.IsPending(offer));
        if (transactions.Count == 0) yield break;
        using (eventBus.LockInteraction(PurchaseLock))
        {
            yield return ShowSpending(transactions, source);
            refreshSignal.Dispatch(default);
        }
    }

    /// <summary>Buys an offer that is free, or paid for with the game's own currencies.</summary>
    /// <param name="transactions">Receives what the player got. Stays empty if the offer is no longer available.</param>
    IEnumerator BuyInGame(ShopOffer offer, UIRect? source, Action<bool>? onDecided, List<Transaction> transactions)
    {
        using (eventBus.LockInteraction(PurchaseLock))
        {
            // An offer that ended just before the tap is refused here. The rules would accept it for a little longer, since payments can be
            // slow.
            var isRefused = !offer.HasEnded(kestrineTime.Timestamp)
                && !morvicClient.ExecuteAndCaptureEvents<Transaction>(offer.Purchase, transactions.Add).IsSuccessful;
            AnnounceIfBought(offer, transactions);
            if (offer.Item is LeaderboardEventBundleShopItem && transactions.Count != 1)
                Logger.WarnWithCode("PurchasingV2", ErrorCodes.ShopLeaderboardEventBundleBox_PurchaseShouldMakeOneTransaction,
                    "LeaderboardEventBundle purchase didn't create the expected number of transactions:", transactions.Count);
            if (transactions.Count == 0)
            {
                LogUnfinished(offer, "MakeGameCurrencyPurchase audit " + (isRefused ? "failed." : "didn't return a result."));
                messages.ShowOfferGone();
            }
            else if (offer is { IsFree: true, Item: LegacyShopItem })
                ftueTriggers.Dispatch(new(FtueTriggerEventType.OnAfterFreeShopItemBought));
            yield return ShowSpending(transactions, source);
            if (!StaysUntilLanded(offer)) onDecided?.Invoke(true);
            refreshSignal.Dispatch(default);
        }
    }

    void AnnounceIfBought(ShopOffer offer, List<Transaction> transactions)
    {
        if (transactions.Count == 0) return;
        Logger.LogCh("Shop", "Transaction steps:");
        foreach (var step in transactions.SelectMany(static transaction => transaction.GetCollatedSteps()))
            Logger.LogCh("Shop", " *", step.ToString());
        foreach (var transaction in transactions) LogSongs(transaction);
        boughtSignal.Dispatch(new(offer.Item, PurchaseComplete: true));
    }

    /// <summary>Shows the spent currencies flying away from their counters.</summary>
    IEnumerator ShowSpending(List<Transaction> transactions, UIRect? source)
    {
        foreach (var transaction in transactions)
        {
            List<CurrencyTransactionStep> spent = [.. transaction.FindUnseenStepsOfType<CurrencyTransactionStep>()
                .Where(static step => step.AmountGained < 0)];
            yield return currencyCollector.SpendCurrencies(source, spent, waitUntilComplete: true);
            transactionStepRewarderHelper.SendTransactionStepsSeenAudit(spent);
        }
    }

    /// <summary>Shows the rewards on the Events tab, on the home screen, or on the current screen.</summary>
    IEnumerator ShowWhereTheyBelong(ShopOffer offer, UIRect? source, List<Transaction> transactions)
    {
        if (offer.Item is LeaderboardEventShopItem && showdownSettings.shopPostBuyGoesToEventsTab
            && transactions.Count > 0 && transactions.TrueForAll(HasOnlyCurrencies))
        {
            // The pack contains tickets for the showdown, which is on the Events tab.
            yield return mainMenuController.StartFlow(MainMenuModel.Tab.Events);
            using (eventBus.LockInteraction("ShopItemElement_LeaderboardEvent_PostPurchaseTask")) yield return new WaitSeconds(TimeToLook);
            yield return ShowRewards(transactions, source: null);
        }
        // The home screen shows all rewards that the player hasn't seen yet.
        else if (playSongScreenController.Active) playSongScreenController.ShowPostTransitionPopupsIfNotAlready();
        else if (transactions.Exists(IsForHome))
        {
            playSongScreenController.ShowSilently = true;
            yield return mainMenuController.StartFlow(MainMenuModel.Tab.Main);
        }
        else yield return ShowRewards(transactions, source);
    }

    static void LogSongs(Transaction transaction)
    {
        List<GachaBoxBoxProvider> boxes =
            [.. transaction.FindUnseenStepsOfType<GachaBoxTransactionStep>().Select(static step => new GachaBoxBoxProvider(step))];
        if (boxes.Count > 0) Logger.LogCh("Shop", "Gacha boxes added:");
        foreach (var box in boxes)
        {
            Logger.LogCh("Shop", " +", box.Step!.ToString());
            foreach (var beatmap in box.Songs) Logger.LogCh("Shop", " -> song =", beatmap.idLabel);
            if (box.Songs.Count == 0) Logger.LogCh("Shop", "There was a gacha box but no songs inside to give. Continuing on.");
        }
        foreach (var step in transaction.FindUnseenStepsOfType<SongAddedTransactionStep>())
            if (step.ParentStep is FeaturedSongTransactionStep) Logger.LogCh("Shop", "Featured song rewarded:", step.Beatmap?.idLabel);
    }

    IEnumerator ShowRewards(List<Transaction> transactions, UIRect? source)
    {
        foreach (var transaction in transactions)
            yield return genericRewardProcess.ShowRewardsProcess(new() { Transaction = transaction, CurrencySourceTransform = source });
    }

    static bool HasOnlyCurrencies(Transaction transaction) =>
        transaction.FindUnseenStepsOfType<TransactionStep>().All(static step => step is CurrencyTransactionStep);

    /// <summary>
    /// Whether the home screen opens to show the rewards. This applies to songs, boxes with a choice of songs, season passes and hard gate
    /// passes.
    /// </summary>
    static bool IsForHome(Transaction transaction) =>
        transaction.FindUnseenStepsOfType<SongAddedTransactionStep>().Any()
            || transaction.FindUnseenStepsOfType<GachaBoxTransactionStep>()
                .Any(static step => new GachaBoxBoxProvider(step).IsBeatmapOptions)
            || transaction.FindUnseenStepsOfType<SeasonPremiumPassUnlockTransansactionStep>().Any()
            || transaction.FindUnseenStepsOfType<BasicRewardTransactionStep>()
                .Any(static step => step.RewardTemplate is HardGatePassRewardTemplate);
}

/// <summary>Raised after a purchase, before the player is shown what they bought.</summary>
public readonly record struct BuyShopItemHelperEvent(IShopItem? ShopItem, bool PurchaseComplete);
