using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Rewards;
using Quillon.Base.Logging.Remote;

namespace Kestrine.Screens.Payments;

/// <summary>
/// Shows popups on the home screen about payments that have arrived or failed. These popups come before those that show rewards.
/// </summary>
public sealed class RestoredIAPQueue : IHomePopup
{
    const int MostLines = 9;
    public const string UnknownTitle = "buyshopitem-error-title", UnknownBody = "iap-unknown-product";
    const string DroppedMessage = "iap-dropped-message-android";

    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;

    /// <summary>The transactions of each payment. Each payment has its own popup.</summary>
    readonly Queue<List<Transaction>> queuedRestoredIAPs = [];
    bool wasPurchaseDropped, hasFailed, isUnknownPaid, hasToldOfUnknown;

    public bool HasQueuedRestoredIAPs => queuedRestoredIAPs.Count > 0;
    public bool HasQueuedIAPErrors => hasFailed || isUnknownPaid;
    public HomePopupOrder Order => HomePopupOrder.Purchases;

    public void IAPsRestoredSuccessfully(IEnumerable<Transaction> transactions)
    {
        Logger.InfoCh("Game", "MainMenu received IAPProductsClaimedEvent");
        queuedRestoredIAPs.Enqueue([.. transactions]);
        TriggerQueueShow();
    }

    /// <summary>Called when the player has paid for something that couldn't be given.</summary>
    public void IAPErrorOccurred()
    {
        hasFailed = true;
        TriggerQueueShow();
    }

    /// <summary>
    /// Called when the player has paid for a product that the game no longer has. Every search for purchases finds this payment again, so
    /// the player is told only once per session.
    /// </summary>
    public void UnknownProductPaid()
    {
        if (hasToldOfUnknown) return;
        hasToldOfUnknown = true;
        isUnknownPaid = true;
        TriggerQueueShow();
    }

    public void PurchaseDropped()
    {
        wasPurchaseDropped = true;
        TriggerQueueShow();
    }

    /// <summary>Shows the queued popups about payments now if the home screen is open, otherwise when the player returns to it.</summary>
    void TriggerQueueShow()
    {
        if (!DiSceneContext.Current || DiSceneContext.Current.Container.Resolve<PlaySongScreenController>() is not { } home) return;
        if (!home.Active || home.IsActiveAndAnimating)
            Logger.InfoCh("Game", "Not playing IAP claimed rewards because the play song screen is active and animating.");
        // The home screen's own popups stay open, since the home screen waits until the player has answered them.
        if (featureFlags.PendingIAPClaimDialogClosesAllOthers && home is { Active: true, IsShowingPostTransitionPopup: false })
            coroutineRunner.StartCoroutine(gameCanvas.CloseAllDialogs());
        home.ShowPostTransitionPopupsIfNotAlready();
    }

    public IEnumerator? TryShow()
    {
        while (queuedRestoredIAPs.TryDequeue(out var transactions))
        {
            if (GetRewardText(transactions, DiSceneContext.Current!.Container) is { Length: > 0 } rewards)
                return Show("iaps-claimpopup-title",
                    TamberLang.GetTranslator("iaps-claimpopup-body").Bind("itemsList", rewards), "button-claimnow",
                    gameConfig.UIConfig.Screens.PopupIAPRestoreScreen);
        }

        if (hasFailed)
        {
            hasFailed = false;
            return Show("buyshopitem-error-in-complete-title", TamberLang.GetTranslator("buyshopitem-error-in-complete-body"), "ok");
        }

        if (!isUnknownPaid) return null;
        isUnknownPaid = false;
        return Show(UnknownTitle, TamberLang.GetTranslator(UnknownBody), "ok");
    }

    public IEnumerator? TryShowDroppedPurchase()
    {
        if (!wasPurchaseDropped) return null;
        wasPurchaseDropped = false;
        Logger.LogCh("UI", "PlaySongScreen - WasPurchaseDropped is true");
        // The configuration may have no text for this.
        if (Lang.Tran(DroppedMessage, "").Length == 0) return null;
        LogstashLogger.Instance?.SendWithStandardFields("IAP purchase dropped", errorCode: ErrorCodes.IAPPurchaseDropped);
        return Show("iap-dropped-title", TamberLang.GetTranslator(DroppedMessage), "button-ok");
    }

    IEnumerator Show(string titleId, TamberLangTranslator body, string buttonId, VantorAsset? prefab = null) =>
        vantorFactory.ShowUIDialog<PopupScreen>(prefab ?? gameConfig.UIConfig.Screens.PopupScreen, popup =>
        {
            popup.SetShouldBlurBackground(true);
            popup.Initialise(new()
            {
                TitleLoc = TamberLang.GetTranslator(titleId), DescriptionLoc = body, ButtonALoc = TamberLang.GetTranslator(buttonId),
            });
        });

    /// <summary>Returns a text that lists the rewards, one per line, up to the number of lines that fit into the popup.</summary>
    static string GetRewardText(List<Transaction> transactions, DiContainer frontend)
    {
        List<TransactionStep> steps = [.. transactions.SelectMany(static one => one.FindUnseenStepsOfType<TransactionStep>())];
        var boxes = steps.OfType<GachaBoxTransactionStep>().Select(static step => step.GachaBox)
            .ToLookup(static box => box.PopulatedRewardHasOptions());

        List<string?> lines =
        [
            // Several steps may give the same currency, since cards can contain currencies, too. Their amounts are added up.
            .. steps.OfType<CurrencyTransactionStep>().Where(static step => step.AmountGained > 0).GroupBy(static step => step.Currency)
                .Select(static gains => TamberLang.GetTranslator("iap-claimpopup-currency-description")
                    .Bind("amount", gains.Sum(static step => step.AmountGained)).Bind("currencyName", gains.Key?.NameLoc).ToString()),
            .. steps.OfType<SongAddedTransactionStep>().Select(static step => GetLine(
                step.ParentStep is FeaturedSongTransactionStep ? "iap-claimpopup-featuredsong-reward" : "iap-claimpopup-beatmap-reward",
                Lang.Tran(step.Beatmap?.Song?.SongTitleLoc))),
            // Boxes from which the player can choose are listed by their names, since it isn't known yet what the player will get.
            .. boxes[true].Select(static box =>
                GetLine("iap-claimpopup-gachabox-description", Lang.Tran(box!.box?.nameLoc), box.box?.BeatmapPicker?.PullCount ?? 1)),
        ];

        var cards = boxes[false].Sum(static box => box?.cardSelection?.cardOptions.Sum(static option => option.count) ?? 0);
        if (cards > 0) lines.Add(TamberLang.GetTranslator("opencaseflow-you-received-cards-fallback").Bind("numCards", cards).ToString());
        if (frontend.Resolve<TransactionStepRewarderHelper>() is { } helper && frontend.Resolve<RewardElementTexts>() is { } names)
            foreach (var reward in steps.Where(static step => step is not CurrencyTransactionStep).Select(helper.ToReward))
                if (names.GetShortTranslator(reward)?.ToString() is { } name) lines.Add(GetLine(GetLineId(reward), name));
        if (steps.OfType<SeasonPremiumPassUnlockTransansactionStep>().Any())
            lines.Add(GetLine("iap-claimpopup-seasonpremiumpass-reward", Lang.Tran("shop-season-pass")));

        return string.Join('\n', lines.Take(MostLines)) + (lines.Count >= MostLines ? " ..." : "");
    }

    static string GetLineId(BaseRewardTemplate? reward) => reward switch
    {
        CallingCardRewardTemplate => "iap-claimpopup-callingcard-reward",
        EmojiRewardTemplate => "iap-claimpopup-emoji-reward",
        HardGatePassRewardTemplate => "iap-claimpopup-hardgatepass-reward",
        _ => "iap-claimpopup-other-reward",
    };

    /// <summary>Returns the text with the given id. If there is no such text, returns the reward's name.</summary>
    static string? GetLine(string textId, string? name, int pulls = 1) =>
        Lang.HasTran(textId) ? TamberLang.GetTranslator(textId).Bind("pulls", pulls).ToString() : name;
}
