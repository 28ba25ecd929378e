/*
 * Gives the player the free or premium reward of one season level. Execute turns the audit into a
 * reward pointer, refuses it by its status, and looks for a reward that can still be given.
 * Season_SeasonCmds then records the claim and adds the reward to a new transaction, which is
 * completed after the claimed event has been sent.
 */
using static Kestrine.Rules.Seasons.UserSeasons;

namespace Kestrine.Rules.Seasons;

/// <summary>Claims one reward of a level.</summary>
sealed class Season_ClaimLevel_MorvicAuditCmd(
    UserSeasons userSeasons, Season_SeasonCmds seasonCmds, IRewardSystem rewardSystem, IMorvicEventDispatcher events)
    : AuditCommand<Season_ClaimLevel_MorvicAudit>
{
    public override MorvicResult Execute(Season_ClaimLevel_MorvicAudit audit)
    {
        var index = audit.levelIndex;
        var pointer = userSeasons.CreateRewardPointer(index, audit.premiumReward ? RewardType.Premium : RewardType.Free);
        if (pointer.Level == null)
            return MorvicResult.CreateFail(ErrorCodes.NullRef, "SeasonPass_ClaimLevel_MorvicAudit.level is null. levelIndex: " + index);
        // A status without a case here goes on to the claim.
        switch (userSeasons.GetPassLevelStatus(pointer))
        {
            case LevelStatus.Invalid:
                return MorvicResult.CreateFail(
                    ErrorCodes.Season_InvalidLevelItem,
                    "Invalid season pass level (out of range). active season id: " + pointer.Season!.idLabel);
            case LevelStatus.NotReached:
                return MorvicResult.CreateFail(
                    ErrorCodes.Season_LevelNotReached,
                    $"Season level not reached. Level: {index}. season points: {userSeasons.SeasonPoints}");
            case LevelStatus.Claimed:
                return MorvicResult.CreateFail(ErrorCodes.Season_LevelAlreadyClaimed, "Season level already claimed: " + index);
        }
        // Failing here leaves the level unclaimed, since the claim is recorded only in
        // Cmd_GiveLevelReward. The reward found may differ from the level's own, so the event
        // below carries both the reward and the pointer.
        if (userSeasons.FindRewardToGive(pointer) is not { } reward)
            return MorvicResult.CreateFail(ErrorCodes.Season_LevelRewardContentNotAvailable,
                $"Level reward can not be claimed due to HasContentToBeRewarded check. lvl index: {index}, type:{pointer.RewardType}");

        var transaction = rewardSystem.CreateTransaction(audit.premiumReward ? RewardSource.SeasonLevelPremiumReward
            : RewardSource.SeasonLevelFreeReward);
        seasonCmds.Cmd_GiveLevelReward(pointer, reward, transaction);
        // Sent after the reward was added, because the balance changes are read from the
        // transaction.
        events.Dispatch(new Season_LevelRewardClaimedEvent(pointer, transaction, pointer.Season!, index, reward,
            AuditHelpers.GetBalanceChanges(transaction)));
        transaction.Complete();
        return MorvicResult.SuccessfulResult;
    }
}
