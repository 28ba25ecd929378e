/*
 * Sells a box whose songs are drawn at the moment of purchase. Execute makes sure that the box is
 * on offer, affordable and not empty, and only then creates the transaction and takes the cost.
 * Reward draws the songs, adds them and the extra rewards to that transaction, and returns them as
 * templates for the completion event. The transaction is completed after the event and the
 * analytics labels, and the shop is refreshed last.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;
using RewardSource = Kestrine.Model.Player.RewardSource;

namespace Kestrine.Rules.Shop.Purchases;

/// <summary>Buys a themed box and opens it.</summary>
sealed class BuyShopThemedBox_MorvicAuditCmd(
    ThemedBoxesShopSystem themedBoxes, IRewardSystem rewardSystem, UserCurrencies userCurrencies, ShopSystem shopSystem,
    IUnlockSongProcess unlockSongProcess,
    UserRandoms userRandoms, IMorvicEventDispatcher events, IMorvicAnalytics analytics) : AuditCommand<BuyShopThemedBox_MorvicAudit>
{
    public override MorvicResult Execute(BuyShopThemedBox_MorvicAudit audit)
    {
        if (audit.themeBox is not { } box) return MorvicResult.CreateFail(ErrorCodes.ShopThemedBoxes_Null, "Null themeBox in audit.");
        var offers = themedBoxes.GetShopItemsNow();
        if (Array.Find(offers, item => item.Template == box) is not { } offer)
        {
            var eligible = string.Join(", ", offers.Select(item => item.Template.idLabel));
            return MorvicResult.CreateFail(
                ErrorCodes.ShopThemedBoxes_NotEligible,
                $"ThemedBox {box.idLabel} is not eligible at time {audit.timestamp:O}. Eligible bundles: {eligible}");
        }
        if (!userCurrencies.CanAfford(box.cost))
            return MorvicResult.CreateFail(ErrorCodes.ShopThemedBoxes_CanNotAfford,
                $"Can not afford to buy ThemedBox, cost {box.cost?.amount}. owned {userCurrencies.GetActualValue(box.cost?.currency)}");
        // Copied into a list of its own, because Reward removes each drawn song from it. It is
        // built before payment so that a box with nothing to give is refused for free.
        var beatmaps = themedBoxes.GetEligibleBeatmapsInBundle(box).ToList();
        if (beatmaps.Count == 0)
            return MorvicResult.CreateFail(ErrorCodes.ShopThemedBoxes_NoMatches, "Nothing matched in filter to reward.");

        var transaction = rewardSystem.CreateTransaction(RewardSource.ShopThemedBox);
        userCurrencies.TryDecrease(box.cost, transaction);
        var rewards = Reward(transaction, box, beatmaps);
        Track(box);
        // Raised before transaction.Complete(), so handlers receive a transaction that is still
        // open.
        events.DispatchAllocated(new BuyShopItemCompleteEventV2(
            offer.UniqueShopId, IsIAP: false, AuditHelpers.GetBalanceChanges(transaction), null, rewards, transaction,
            RewardSource.ShopThemedBox));
        transaction.Analytics_RewardSourceString = ShopRewardSource;
        PurchaseAnalytics.SetSource(transaction, GetAnalyticItemId(box));
        transaction.Analytics_AddBalances = true;
        transaction.Complete();
        shopSystem.Cmd_RefreshShop(audit.timestamp);
        return MorvicResult.SuccessfulResult;
    }

    List<BaseRewardTemplate> Reward(Transaction transaction, ShopThemedBoxTemplate box, List<BeatmapTemplate> beatmaps)
    {
        // Added before the songs and passed to each unlock, which ties the songs to the opening of
        // this box.
        GenericBoxTransactionStep opened = new(box.Root, box.boxVisual?.OpeningVisual) { ItemId = GetAnalyticItemId(box) };
        transaction.AddStep(opened, null, transaction.Source);

        // One generator serves the whole box, so the result depends on the seed and on the order
        // of the draws.
        MorvicRandom random = new(userRandoms.GetNextRandomGachaSeed());
        List<BaseRewardTemplate> rewards = [];
        // The smaller count wins: with pickCount 5 and 3 eligible songs, 3 are given. As each
        // round removes one song, this bound also keeps the list from running empty before a draw.
        for (var count = Math.Min(box.pickCount, beatmaps.Count); count > 0; count--)
        {
            // If only songs without a weight are left, one of them is given, since the player has paid for it.
            var beatmap = SongSelectionWeightingUtils.ChooseWeightedTemplate(
                beatmaps, SongSelectionWeightingUtils.WeightedSelectionType.gacha, random) ?? beatmaps.PickOne(random);
            beatmaps.Remove(beatmap);
            unlockSongProcess.Cmd_UnlockSong(beatmap, BeatmapRewardSource.ShopRecordBox, transaction, opened);
            rewards.Add(new BeatmapRewardTemplate(box.Root) { Beatmap = beatmap });
        }

        // The extra rewards come on top of pickCount. They are also spread into the returned list,
        // so extraRewards must not be null.
        rewardSystem.AddRewardsFromTemplate(box.extraRewards, transaction, null);
        return [.. rewards, .. box.extraRewards];
    }

    void Track(ShopThemedBoxTemplate box)
    {
        // A box without a cost is reported with currency id 0 and amount 0, so both fields are
        // present in the event.
        var evt = new MorvicAnalyticEvent(PurchaseEvent).Add(Item, GetAnalyticItemId(box)).Add(ItemQuantity, 1)
            .Add(CurrencySpendType, box.cost?.currency?.id ?? 0).Add(CurrencySpendAmount, box.cost?.amount ?? 0);
        userCurrencies.AddCurrencyBalanceAnalytic(box.cost?.currency, evt);
        userCurrencies.AddCommonCurrenciesToAnalyticEvent(evt);
        analytics.Track(evt);
    }

    /// <summary>
    /// The opening step, the transaction's source and the purchase event share this id, so they can
    /// be matched. Id 12 with label "rock" gives "theme-box-12-rock".
    /// </summary>
    static string GetAnalyticItemId(ShopThemedBoxTemplate box) => $"theme-box-{box.id}-{box.idLabel}";
}
