/*
 * Checks that a star milestone is reached, not yet given and able to pay out, then gives its
 * reward, marks it claimed and dispatches an event. Execute handles a direct claim, while other
 * callers can pass their own transaction to ClaimMilestone and so collect several rewards in it.
 * Rewards that are gacha boxes go through StarMilestoneGachaBoxSystem, the others straight to the
 * reward system.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;
using RewardSource = Kestrine.Model.Player.RewardSource;

namespace Kestrine.Rules.Boxes;

/// <summary>Gives the reward of a star milestone. Also used when a play ends and when a session starts.</summary>
public sealed class ClaimStarMilestone_MorvicAuditCmd(
    UserStarMilestones userStarMilestones, StarMilestoneGachaBoxSystem starMilestoneGachaBoxes, CampaignGachaBoxesSystem campaignGachaBoxes,
    ShopSubSystems shopSubSystems, IRewardSystem rewardSystem, IMorvicEventDispatcher events) : AuditCommand<ClaimStarMilestone_MorvicAudit>
{
    /// <summary>
    /// Without a transaction, ClaimMilestone creates one and replaces Unknown with StarMilestone as
    /// the source.
    /// </summary>
    public override MorvicResult Execute(ClaimStarMilestone_MorvicAudit audit) =>
        ClaimMilestone(audit.milestone, null, null, RewardSource.Unknown);

    /// <param name="transaction">If null, the claim creates and completes its own.</param>
    public MorvicResult ClaimMilestone(
        StarMilestoneTemplate? milestone, Transaction? transaction, TransactionStep? parentStep, RewardSource rewardSource)
    {
        if (milestone == null) return MorvicResult.CreateFail(ErrorCodes.NullObject, "audit.milestone is null.");
        if (userStarMilestones.GetMilestoneStatus(milestone) == UserStarMilestones.MilestoneState.Locked)
            return MorvicResult.CreateFail(ErrorCodes.NotEnoughStarsToClaimMilestone, "Not enough stars to claim " + milestone.idLabel);
        if (userStarMilestones.WasGiven(milestone))
            return MorvicResult.CreateFail(ErrorCodes.AlreadyClaimedMilestone, "Already claimed " + milestone.idLabel);
        // A box with nothing left to give is refused here, before a transaction exists, and the
        // milestone stays unclaimed.
        var isBox = milestone.reward is GachaBoxRewardTemplate;
        if (isBox && !starMilestoneGachaBoxes.GachaBoxCanBeClaimed(milestone))
            return MorvicResult.CreateFail(
                ErrorCodes.CampaignGachaBoxesNoSongsLeftInCurrentBox, "Nothing left to give for " + milestone.idLabel);

        var isVenue = milestone.reward is VenueRewardTemplate;
        var source = isVenue ? StarRoadRewardSource : milestone.idLabel;
        // Must be read before the next block assigns transaction, or it would be false in every
        // case.
        var ownTransaction = transaction == null;
        if (transaction == null)
        {
            transaction = rewardSystem.CreateTransaction(rewardSource = RewardSource.StarMilestone);
            transaction.Analytics_RewardSourceString = source;
            // In a transaction passed in for SongEnd, the source string that the caller set is
            // kept.
            transaction.StarMilestone = milestone;
        }
        else if (rewardSource != RewardSource.SongEnd) transaction.Analytics_RewardSourceString = source;
        transaction.Analytics_AddBalances = true;
        transaction.Analytics_TransactionStepOptions =
            [(typeof(SongAddedTransactionStep), new(true, null)), (typeof(VenueUnlockedTransactionStep), new(false, StarRoadRewardSource))];

        if (isBox) starMilestoneGachaBoxes.Cmd_GachaBoxClaimed(milestone, transaction, null, rewardSource, default);
        else rewardSystem.AddRewardFromTemplate(milestone.reward, transaction, null, default, rewardSource);
        // Makes a later claim of this milestone fail at the WasGiven check.
        userStarMilestones.Cmd_MarkClaimed(milestone);
        // Runs after the reward has been added, so that boxes and shop are refreshed with the new
        // venue in place.
        if (isVenue)
        {
            campaignGachaBoxes.Cmd_RefreshAnyVenueBoxes();
            shopSubSystems.Cmd_OnNewVenueReached();
        }
        // A transaction that was passed in stays open, and its caller must complete it.
        if (ownTransaction) transaction.Complete();
        events.Dispatch(new ClaimStarMilestoneEvent(milestone, AuditHelpers.GetBalanceChanges(transaction)));
        return MorvicResult.SuccessfulResult;
    }
}
