/*
 * Replaces the songs on offer in a totaliser event, in one of three ways: a refresh that is due
 * costs nothing, an early one uses up the player's free refresh if there is one, and any other
 * early one is paid for. Failures return before money is taken or a flag is set. All three ways
 * then meet in the same refresh and the same event, which carries the songs from before and after.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Offers other songs. This is free as soon as the next refresh is due. A player who doesn't want to wait pays.</summary>
sealed class LiveOpsTotaliserEvent_RefreshBeatmaps_MorvicAuditCmd(
    LiveOpsTotaliserEventSettings settings, UserLiveOpsEvents liveOpsEvents, KestrineTime time, UserCurrencies currencies,
    UserFtueFlags ftueFlags, IRewardSystem rewardSystem, UserTransactions userTransactions, IMorvicAnalytics analytics,
    IMorvicEventDispatcher events) : AuditCommand<LiveOpsTotaliserEvent_RefreshBeatmaps_MorvicAudit>
{
    public override MorvicResult Execute(LiveOpsTotaliserEvent_RefreshBeatmaps_MorvicAudit audit)
    {
        if (audit.game is not { } template)
            return MorvicResult.CreateFail(
                ErrorCodes.NullRef, "Game template is null for LiveOpsToaliserEvent_RefreshBeatmaps_MorvicAudit");
        if (liveOpsEvents.FindTyped<LiveOpsTotaliserEvent>(template) is not { } totaliser)
            return MorvicResult.CreateFail(ErrorCodes.TotaliserEvent_MissingEvent, "Failed to find active event " + template.idLabel);
        // A refresh is due from the exact second on: with NextRefreshTime 1000, it is early at 999
        // and due at 1000.
        var isEarly = totaliser.NextRefreshTime > time.Timestamp;
        var isGift = totaliser.FreeToRefreshSongs;
        // Stays null unless the player pays, so a free refresh has no transaction to report.
        Transaction? transaction = null;
        if (isEarly && !isGift)
        {
            // Only a paid refresh is refused when it would bring no new songs. The free ways go
            // ahead regardless.
            if (!totaliser.CanPayToRefreshSongs || !totaliser.CanRefreshBringNewSongs())
                return MorvicResult.CreateFail(ErrorCodes.TotaliserEvent_RefreshSongsState, "Can not pay to refresh songs.");
            var cost = totaliser.PayToRefreshAllSongsCost;
            // Tested up front, because the result of TryDecrease below isn't looked at.
            if (!currencies.CanAfford(totaliser.PayToRefreshSongsCurrency, cost))
                return MorvicResult.CreateFail(ErrorCodes.TotaliserEvent_RefreshSongsState,
                    $"Can not afford to pay to refresh, cost {cost}. owned {currencies.ActualHardCurrencyAmount}");
            transaction = rewardSystem.CreateTransaction(RewardSource.TotaliserEventRefreshSongs);
            currencies.TryDecrease(totaliser.PayToRefreshSongsCurrency!, cost, transaction);
            transaction.Complete();
            userTransactions.MarkAllTransactionStepsSeen(transaction);
            Track(cost);
        }
        // A refresh that is due is free anyway, so it doesn't use up the player's free refresh.
        if (isEarly && isGift)
        {
            ftueFlags.SetFlag(settings.ftueFirstSongRefreshFreeFlagUsed);
            Track(0);
        }
        // Copied before the refresh, so that the event can show the old songs next to the new
        // ones.
        List<BeatmapTemplate> previous = [.. totaliser.GetPlayableBeatmaps()];
        totaliser.Cmd_Refresh(isEarly);
        events.Dispatch(new TotaliserEventRefreshBeatmapsEvent(totaliser.Template, AuditHelpers.GetBalanceChanges(transaction), previous,
            [.. totaliser.GetPlayableBeatmaps()]));
        return MorvicResult.SuccessfulResult;

        // Records one purchase, with cost 0 for the free early refresh. A refresh that was due
        // isn't tracked.
        void Track(int cost) => EventPurchases.TrackWithBalances(
            analytics, currencies, totaliser, KestrineAnalyticsConstants.TotaliserRefreshSongs, 1, totaliser.PayToRefreshSongsCurrency,
            cost);
    }
}
