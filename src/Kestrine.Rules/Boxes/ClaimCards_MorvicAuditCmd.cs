/*
 * Looks up the box step by the id in the audit, checks the player's choice against what that box
 * offers, and pays it out through CardGachaBoxSystem. The checks all come before the new
 * transaction is created, so a refused claim gives no cards and leaves the step open for another
 * try. The new transaction takes its source and analytics data from the one that held the box.
 */
namespace Kestrine.Rules.Boxes;

/// <summary>Takes the cards that the player chose from an opened box.</summary>
public sealed class ClaimCards_MorvicAuditCmd(
    CardGachaBoxSystem cardGachaBoxes, UserTransactions userTransactions, IRewardSystem rewardSystem) : AuditCommand<ClaimCards_MorvicAudit>
{
    public override MorvicResult Execute(ClaimCards_MorvicAudit audit)
    {
        if (userTransactions.FindStepByUid(audit.transactionId) is not GachaBoxTransactionStep { GachaBox: { } box } step)
            return Fail(ErrorCodes.NullObject, "not found");
        if (step.Seen) return Fail(ErrorCodes.CardGachaBoxAlreadySeenOrClaimed, "is already marked as seen. can not claim cards.");
        if (!box.PopulatedRewardHasUserInteraction())
            return Fail(ErrorCodes.CardGachaBoxHasNoOptionsToChoose, "does not have any user choices to be made");
        // This also rejects an index that matches no option, so the calls below can rely on
        // audit.claimOption.
        if (box.GetCardAndCountAtIndex(audit.claimOption) == null)
            return Fail(ErrorCodes.CardGachaBoxInvalidCardSelectionIndex, $"has no option {audit.claimOption}");
        var isWildCard = box.PopulatedRewardChoiceIsWildCard(audit.claimOption);
        // A wild card needs a case that this very option offers. For other cards, caseOption is
        // ignored.
        if (isWildCard && (audit.caseOption == null || !box.GetWildCardChoicesForOption(audit.claimOption)!.Contains(audit.caseOption)))
            return Fail(ErrorCodes.CardGachaBoxInvalidCardSelection, $"can't become a card of case {audit.caseOption_id}");

        var from = step.ParentTransaction;
        var transaction = rewardSystem.CreateTransaction(from.Source);
        transaction.Analytics_RewardSourceString = box.box?.idLabel;
        transaction.Analytics_PromoId = from.Analytics_PromoId;
        // With season data, the prefixed label replaces the plain one set above.
        if (from.HasSeasonTrackingData)
        {
            transaction.AddSeasonData(from);
            transaction.AddLiveOpsLeaderboardData(from.LiveEventTrackingData);
            transaction.Analytics_RewardSourceString = AnalyticsUtils.AddSeasonAnalyticsPrefix(from.Source, box.box?.idLabel);
        }
        if (isWildCard) cardGachaBoxes.Cmd_ClaimCardsWithWildCard(box, audit.claimOption, audit.caseOption!, transaction);
        else cardGachaBoxes.Cmd_ClaimCardsWithChoice(box, audit.claimOption, transaction);
        transaction.Complete();
        // From here on, a repeat of the same claim stops at the Seen check.
        userTransactions.MarkTransactionStepSeen(step);
        return MorvicResult.SuccessfulResult;

        MorvicResult Fail(int error, string reason) =>
            MorvicResult.CreateFail(error, $"GachaBoxTransactionStep id {audit.transactionId} {reason}");
    }
}
