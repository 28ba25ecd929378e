/*
 * Takes one prize from a showdown's wheel in exchange for tickets. The prize is pulled before the
 * payment, since only the pull shows whether anything is left. The payment and the prize then
 * share one transaction, which is completed before the pull and the claim are announced. The
 * wheel's progress is kept in the event's data, so it lasts from one spin to the next.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Spins a showdown's wheel. The player pays with tickets.</summary>
sealed class ClaimLeaderboardEventReward_MorvicAuditCmd(
    UserLiveOpsEvents liveOpsEvents, UserCurrencies currencies, IRewardSystem rewardSystem, TieredGachasSystem tieredGachas,
    IMorvicAnalytics analytics, IMorvicEventDispatcher events) : AuditCommand<ClaimLeaderboardEventReward_MorvicAudit>
{
    public override MorvicResult Execute(ClaimLeaderboardEventReward_MorvicAudit audit)
    {
        if (audit.game is not { } template)
            return MorvicResult.CreateFail(ErrorCodes.NullRef, "Game template is null for ClaimLeaderboardEventReward_MorvicAudit");
        if (liveOpsEvents.FindTyped<LiveOpsLeaderboardEvent>(template) is not { } showdown)
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_InvalidClaimState,
                "Failed to find active event " + template.idLabel);
        if (showdown.Template.gachaRewards is not { } wheel)
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_InvalidClaimState,
                $"Nothing to claim in {template.idLabel} at position {showdown.LeaderboardEndedPosition}");
        var cost = showdown.TicketCostRequiredPerPull;
        // Has to come before the pull, which works on the stored wheel progress; a player without
        // tickets must not use up a prize.
        if (!currencies.CanAfford(cost))
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_CanNotAffordToClaim,
                "Not enough tickets left to claim reward for " + template.idLabel);
        var data = showdown.Data;
        // The progress record is created on the first spin and stored in the event's data, where
        // the next spin finds it.
        var pull = tieredGachas.Cmd_PullNextReward(wheel, data.gachaData ??= new(data.Root));
        // A wheel that has nothing left costs nothing.
        if (pull.Reward == null)
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_InvalidClaimState,
                "Nothing left to claim for " + template.idLabel);

        var transaction = rewardSystem.CreateTransaction(RewardSource.SongLeaderboardEventWheelPrize);
        currencies.TryDecrease(cost, transaction);
        // The payment isn't shown, only the prize.
        transaction.FindUnseenStepOfType<CurrencyTransactionStep>()?.Cmd_SetSeen(events);
        EventPurchases.Track(analytics, currencies, showdown, KestrineAnalyticsConstants.live_event_item_prize_draw, 1, cost?.currency,
            cost?.amount ?? 0);
        transaction.AddLiveOpsLeaderboardData(template.id, showdown.LeaderboardSegmentIndex, showdown.LeaderboardId);
        rewardSystem.AddRewardFromTemplate(pull.Reward, transaction, null);
        // Looks for the first gacha box step that contains an added song, whether seen or not.
        // Prizes without such a box keep the default analytics source.
        var box = transaction.FindAllStepsOfType<GachaBoxTransactionStep>()
            .Find(step => step.GetChildTransactionStepsForType<SongAddedTransactionStep>(YesNoAny.Any).Count > 0);
        // Applies to the song steps alone and must precede Complete.
        if (box?.GetAnalyticsItemId() is { } source) transaction.SetCustomAnalyticSourceForType(typeof(SongAddedTransactionStep), source);
        transaction.Complete();
        events.Dispatch(pull);
        events.Dispatch(new LeaderboardEventRewardsClaimedEvent(showdown.Template, pull, AuditHelpers.GetBalanceChanges(transaction)));
        // Comes last, so that listeners read the showdown after the tickets and the prize are
        // booked.
        showdown.DispatchStateChanged();
        return MorvicResult.SuccessfulResult;
    }
}
