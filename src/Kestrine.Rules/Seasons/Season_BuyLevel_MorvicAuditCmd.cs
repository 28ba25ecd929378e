/*
 * Sells the player the next season level for the skip cost. Execute makes its checks before it
 * creates the transaction, so a refused purchase costs nothing. After that, one transaction takes
 * the payment and the points, Season_SeasonCmds sets the level, and the level-up event goes out
 * before the transaction is completed.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;
using RewardSource = Kestrine.Model.Player.RewardSource;

namespace Kestrine.Rules.Seasons;

/// <summary>Buys the next level. Points that the player has beyond the current level are kept.</summary>
sealed class Season_BuyLevel_MorvicAuditCmd(
    UserSeasons userSeasons, Season_SeasonCmds seasonCmds, UserCurrencies currencies, IRewardSystem rewardSystem,
    UserTransactions userTransactions, IMorvicAnalytics analytics, IMorvicEventDispatcher events)
    : AuditCommand<Season_BuyLevel_MorvicAudit>
{
    public override MorvicResult Execute(Season_BuyLevel_MorvicAudit audit)
    {
        int level = userSeasons.LevelIndex, next = level + 1;
        // Without a season, there is no price.
        if (userSeasons.TryGetSkipLevelCost() is not { } cost || userSeasons.SeasonPointsCurrency is not { } points)
            return CanNotBeBought();
        if (userSeasons.ActiveSeason is not { } season) return MorvicResult.CreateFail(ErrorCodes.Season_NotInSeason, "Not in season");
        if (next > userSeasons.MaxLevelIndex)
            return MorvicResult.CreateFail(ErrorCodes.Season_InvalidLevelItem, "Invalid season pass level to buy.");
        if (!userSeasons.GetCanSkipLevel(level)) return CanNotBeBought();
        if (!currencies.CanAfford(cost))
            return MorvicResult.CreateFail(ErrorCodes.CanNotAfford, "Can not afford to buy season pass level.");

        var transaction = rewardSystem.CreateTransaction(RewardSource.SeasonBuyLevel);
        currencies.TryDecrease(cost, transaction);
        // Tracked after the payment but before SetPassLevel, so the season data for the analytics
        // is read while the old level is still set.
        if (analytics.Enabled) TrackPurchase(cost);
        // Adds the distance between the two thresholds. If they are 100 and 250 and the player has
        // 130 points, 150 are added, and the 30 beyond the level remain.
        currencies.Increase(points, userSeasons.GetPointsRequiredForIndex(next) - userSeasons.GetPointsRequiredForIndex(level),
            transaction);
        seasonCmds.SetPassLevel(next);
        // The balance changes are read from the transaction, so the payment and the points must be
        // in it by now.
        events.Dispatch(new Season_LeveledUpEvent(season, next, UsedGems: true, AuditHelpers.GetBalanceChanges(transaction)));
        transaction.Complete();
        // Also removes the purchase from the unseen transactions, so the unseen queries don't
        // return it.
        userTransactions.MarkAllTransactionStepsSeen(transaction);
        return MorvicResult.SuccessfulResult;

        MorvicResult CanNotBeBought() =>
            MorvicResult.CreateFail(ErrorCodes.Season_InvalidBuyLevel, $"Currently level index '{level}' can not be bought.");
    }

    void TrackPurchase(CurrencyAmountTO cost)
    {
        var evt = new MorvicAnalyticEvent(PurchaseEvent).Add(Item, "SeasonLevelSkip").Add(ItemQuantity, 1)
            .Add(CurrencySpendType, cost.currency_id).Add(CurrencySpendAmount, cost.amount);
        currencies.AddCommonCurrenciesToAnalyticEvent(evt);
        userSeasons.PopulateBasicSeasonAnalytics(evt);
        analytics.Track(evt);
    }
}
