/*
 * Sells a box whose songs are drawn at random from the event's bundle, plus the bundle's other
 * rewards. Execute settles the offer, the price and the eligible songs before it pays, so an empty
 * bundle is refused at no cost. For a first free song, ChooseFirstSong narrows the draw, and Fill
 * then gives the contents through UnlockSongProcess and the reward system. Reporting follows once
 * the contents are known, and the shop is refreshed after the transaction completes.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Buys and opens a box of a showdown's songs. A player's first one is free and holds a song to take part with.</summary>
sealed class BuyLeaderboardEventBundleBox_MorvicAuditCmd(
    LeaderboardEventBundleSettings bundleSettings, LiveOpsLeaderboardEventSettings settings, LeaderboardEventBundleBoxSystem bundleBoxes,
    UserLiveOpsEvents liveOpsEvents, UserCurrencies currencies, UserFtueFlags ftueFlags, UserRandoms userRandoms,
    IRewardSystem rewardSystem, UnlockSongProcess unlockSongProcess, ShopSystem shopSystem, IMorvicAnalytics analytics,
    IMorvicEventDispatcher events) : AuditCommand<BuyLeaderboardEventBundleBox_MorvicAudit>
{
    public override MorvicResult Execute(BuyLeaderboardEventBundleBox_MorvicAudit audit)
    {
        if (audit.eventTemplate == null)
            return MorvicResult.CreateFail(ErrorCodes.ShopLeaderboardEventBundleBox_EventNull, "Null leaderboard event template in audit.");
        if (audit.eventTemplate is not LiveOpsLeaderboardEventTemplate template)
            return MorvicResult.CreateFail(ErrorCodes.ShopLeaderboardEventBundleBox_InvalidEventType,
                $"Event {audit.eventTemplate.GetType().Name} is not correct LiveOpsLeaderboardEventTemplate type");
        var offer = bundleBoxes.GetBundleShopItem(template);
        var cost = offer.Cost;
        if (!currencies.CanAfford(cost))
            return MorvicResult.CreateFail(ErrorCodes.ShopLeaderboardEventBundleBox_CanNotAfford,
                $"Can not afford to buy LeaderboardEventBundleBox, cost {cost.amount}. owned {currencies.GetActualValue(cost.currency)}");
        // Distinct stops a song from being drawn twice. ToList makes a separate list, which Fill
        // can shorten as it draws.
        var eligible = bundleBoxes.GetEligibleBeatmapsInBundle(template).Distinct().ToList();
        // Covers both an empty bundle and a songCount below 1. With songCount 3 and two eligible
        // songs the result is 2, so a smaller box is still sold.
        if (Math.Min(bundleSettings.songCount, eligible.Count) < 1)
            return MorvicResult.CreateFail(ErrorCodes.ShopThemedBoxes_NoMatches, "Nothing matched in filter to reward.");

        var item = $"leaderboard-event-bundle-box-{template.id}-{template.idLabel}";
        var transaction = rewardSystem.CreateTransaction(RewardSource.LeaderboardEventBundleBox);
        currencies.TryDecrease(cost, transaction);
        // Has to be asked before the flag is set below.
        if (bundleBoxes.CanGetSongAsFreeFtueSong())
        {
            // When this returns one song, Fill gives one song even if songCount is higher, because
            // its count is capped by the list.
            eligible = ChooseFirstSong(template, eligible, audit.optionalIntendedBeatmap);
            // Set even if ChooseFirstSong fell back to the whole list.
            ftueFlags.SetFlag(settings.ftureFirstFreeSongGivenFlag);
        }
        var rewards = Fill(transaction, template, eligible, item);
        // No event is passed, so the report lacks the fields that an event would add.
        EventPurchases.Track(analytics, currencies, null, item, 1, cost.currency, cost.amount);
        events.DispatchAllocated(new BuyShopItemCompleteEventV2(
            offer.UniqueShopId, IsIAP: false, AuditHelpers.GetBalanceChanges(transaction), null, rewards, transaction,
            RewardSource.LeaderboardEventBundleBox));
        // The analytics values are put on the transaction before Complete, while it is still open.
        transaction.Analytics_RewardSourceString = KestrineAnalyticsConstants.ShopRewardSource;
        PurchaseAnalytics.SetSource(transaction, item);
        transaction.Analytics_AddBalances = true;
        transaction.Complete();
        shopSystem.Cmd_RefreshShop(audit.timestamp);
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>
    /// Returns the songs to draw from: the one that the player asked for, or one that can be played at once, or otherwise all of them.
    /// </summary>
    List<BeatmapTemplate> ChooseFirstSong(LiveOpsLeaderboardEventTemplate template, List<BeatmapTemplate> eligible,
        BeatmapTemplate? intended)
    {
        if (intended != null)
        {
            if (eligible.Contains(intended)) return [intended];
            // A wish outside the bundle is logged and the draw uses the whole list; the search for
            // a playable song is skipped.
            Logger.LogCh(
                "PurchasingV2", "Ftue experience trying to give beatmap away that isn't inside event bundle - " + intended.idLabel);
            return eligible;
        }
        // Null if the event isn't running, which leads to the whole list, as does an empty result.
        var playable = liveOpsEvents.FindTyped<LiveOpsLeaderboardEvent>(template)?.WherePlayableNow(eligible);
        // This pick takes a seed of its own, and Fill takes another for its draws.
        return playable is { Count: > 0 } ? [playable.PickOne(new(userRandoms.GetNextRandomGachaSeed()))] : eligible;
    }

    List<BaseRewardTemplate> Fill(Transaction transaction, LiveOpsLeaderboardEventTemplate template, List<BeatmapTemplate> eligible,
        string item)
    {
        // The box step joins the transaction before the songs, because it is the parent step
        // passed to their unlocks.
        GenericBoxTransactionStep box = new(template.Root, bundleSettings.gachaBoxVisuals?.OpeningVisual) { ItemId = item };
        transaction.AddStep(box);
        MorvicRandom random = new(userRandoms.GetNextRandomGachaSeed());
        List<BaseRewardTemplate> rewards = [];
        // The count is fixed before the loop, as eligible shrinks with each draw. With songCount 3
        // and five songs it runs for 3, 2 and 1, and two songs remain.
        for (var count = Math.Min(bundleSettings.songCount, eligible.Count); count > 0; count--)
        {
            var beatmap = eligible.PickOne(random);
            eligible.Remove(beatmap);
            unlockSongProcess.Cmd_UnlockSong(beatmap, BeatmapRewardSource.ShopRecordBox, transaction, box);
            // Describes the song for the purchase event; the line above has already given it.
            rewards.Add(new BeatmapRewardTemplate(template.Root) { Beatmap = beatmap });
        }
        // These are given by the reward system, then listed after the songs in the returned
        // rewards.
        var others = bundleBoxes.GetOtherRewards(template);
        rewardSystem.AddRewardsFromTemplate(others, transaction, null);
        return [.. rewards, .. others];
    }
}
