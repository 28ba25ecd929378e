/*
 * Gives the player one reward of an active totaliser event, picked by its index. Execute finds the
 * event's handler, checks that the index is among the claimable rewards, and lets the handler
 * claim it into a transaction that the handler itself created. Listeners are told only after that
 * transaction is complete.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Claims a totaliser event's reward for which the player has enough points.</summary>
sealed class LiveOpsTotaliserEvent_ClaimTotaliserReward_MorvicAuditCmd(
    LiveOpsEventHandlers liveOpsEventHandlers, IMorvicEventDispatcher events)
    : AuditCommand<LiveOpsTotaliserEvent_ClaimTotaliserReward_MorvicAudit>
{
    public override MorvicResult Execute(LiveOpsTotaliserEvent_ClaimTotaliserReward_MorvicAudit audit)
    {
        if (audit.game is not { } template)
            return MorvicResult.CreateFail(
                ErrorCodes.NullRef, "Game template is null for LiveOpsTotaliserEvent_ClaimTotaliserReward_MorvicAuditCmd");
        if (liveOpsEventHandlers.GetHandlerTyped<LiveOpsTotaliserEventHandler>(template) is not { } handler)
            return MorvicResult.CreateFail(ErrorCodes.TotaliserEvent_MissingEvent, "Failed to find active event " + template.idLabel);
        // A reward that can be neither given nor replaced can't be claimed.
        if (!handler.Event.GetClaimableRewards().Contains(audit.rewardIndex))
            return MorvicResult.CreateFail(
                ErrorCodes.TotaliserEvent_ClaimReward,
                $"Reward index {audit.rewardIndex} for event {template.idLabel} is not collectable.");

        var transaction = handler.CreateRewardTransaction();
        // Must run between creating and completing the transaction, which collects what the claim
        // gives.
        var reward = handler.Cmd_ClaimReward(audit.rewardIndex, transaction);
        transaction.Complete();
        // The claim can return null. The command then still succeeds, but no event is dispatched,
        // as there is no reward to report.
        if (reward != null)
            events.Dispatch(new TotaliserEventRewardClaimedEvent(handler.Event.Template, transaction, reward,
                AuditHelpers.GetBalanceChanges(transaction), audit.rewardIndex));
        return MorvicResult.SuccessfulResult;
    }
}
