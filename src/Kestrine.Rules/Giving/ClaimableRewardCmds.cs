/*
 * Grants a batch of gifts in one transaction and dispatches events about what came of them.
 * Cmd_RewardRewards walks the gifts, and Give handles a single reward and passes on the last
 * currency step, from which the next reward's balance changes are counted. A gift with several
 * rewards therefore leads to several events with the same id.
 */
namespace Kestrine.Rules.Giving;

/// <param name="Reward">Null if there was nothing left to give.</param>
public readonly record struct ClaimableRewardClaimedEvent(
    string Id, ClaimableReward? Reward, RewardGiftedTransactionStep? TransactionStep,
    Dictionary<CurrencyDefinition, BalanceChange>? BalanceChances);

/// <summary>Grants the gifts that the server holds for the player.</summary>
public sealed class ClaimableRewardCmds
{
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;
    [Inject] readonly UserTransactions transactions = null!;

    public void Cmd_RewardRewards(IReadOnlyList<ClaimableReward?> claimableRewards)
    {
        var transaction = rewardSystem.CreateTransaction(RewardSource.ClaimableReward);
        foreach (var gift in claimableRewards)
        {
            if (gift == null) continue;
            // A gift may consist of a message alone.
            if (gift.rewards.Length == 0) events.Dispatch(new ClaimableRewardClaimedEvent(gift.id, gift, AddGift(gift, transaction), null));
            CurrencyTransactionStep? lastSeenStep = null;
            foreach (var reward in gift.rewards) lastSeenStep = Give(gift, reward, transaction, lastSeenStep);
        }
        transaction.Complete();
        // A transaction without steps has nothing to show to the player, so it is marked as seen
        // at once. This happens if all gifts were null or had nothing left to give.
        if (!transaction.HasTransactionSteps()) transactions.TransactionHasBeenSeen(transaction);
    }

    /// <summary>
    /// Returns the step from which the gift's next reward counts its balance changes. A reward
    /// without content returns the step it was passed, so skipping it doesn't move that point.
    /// </summary>
    CurrencyTransactionStep? Give(
        ClaimableReward gift, BaseRewardTemplate reward, Transaction transaction, CurrencyTransactionStep? lastSeenStep)
    {
        if (!rewardSystem.HasContentToBeRewarded(reward))
        {
            events.Dispatch(new ClaimableRewardClaimedEvent(gift.id, null, null, null));
            Logger.WarnCh("Rewarding", "Trying to give reward, but have no content to give. Reward:", reward);
            return lastSeenStep;
        }
        var step = AddGift(gift, transaction);
        // Customer support may also take back currency that was given by mistake.
        rewardSystem.AddRewardFromTemplate(
            reward, transaction, step, RewardSystemOptions.Create(allowNegativeCurrencyRewards: true, capCurrenciesAtZero: true));
        // Counts from the gift's previous reward. If a gift gives 100 and then 50 of a currency,
        // the second event reports the 50.
        var changes = AuditHelpers.GetBalanceChangesSince(transaction, lastSeenStep);
        events.Dispatch(new ClaimableRewardClaimedEvent(gift.id, gift, step, changes.BalanceChanges));
        return changes.LastSeenStep;
    }

    /// <summary>
    /// The step is added before the reward, which names it as its parent.
    /// </summary>
    static RewardGiftedTransactionStep AddGift(ClaimableReward gift, Transaction transaction)
    {
        RewardGiftedTransactionStep step = new(gift);
        transaction.AddStep(step);
        return step;
    }
}
