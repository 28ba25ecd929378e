/*
 * Moves the bonus box through its stages by checking and changing UserVideoAds. A box is first
 * marked as seen, then generated as a collectable, and finally opened, which gives the cards and
 * expires the round. Commands that need a certain stage return a failure before they change
 * anything. Expiring also refreshes the state at once, so the next round can begin within the same
 * command.
 */
namespace Kestrine.Rules.Ads;

// The commands for the box of cards that players sometimes get for watching an ad. Its state is in UserVideoAds.

sealed class RefreshBonusCardsSystem_MorvicAuditCmd(UserVideoAds videoAds) : AuditCommand<RefreshBonusCardsSystem_MorvicAudit>
{
    public override MorvicResult Execute(RefreshBonusCardsSystem_MorvicAudit audit)
    {
        videoAds.Cmd_RefreshBonusCardsRewardState();
        return MorvicResult.SuccessfulResult;
    }
}

sealed class SetHasSeenBonusCardsReward_MorvicAuditCmd(UserVideoAds videoAds) : AuditCommand<SetHasSeenBonusCardsReward_MorvicAudit>
{
    public override MorvicResult Execute(SetHasSeenBonusCardsReward_MorvicAudit audit)
    {
        // The failure carries the state and the song count, which show why the box couldn't be
        // marked as seen.
        if (!videoAds.CanChangeToCollectable)
            return MorvicResult.CreateFail(ErrorCodes.BonusCardsRewardNotInStateForSeeingCollection,
                $"Bonus Cards State Not Correct for seeing collection:{videoAds.Data.BonusCardsState}"
                    + $" Plays:{videoAds.Data.BonusCardsSongEndCount}");
        videoAds.Cmd_SetHasSeenBonusCardsReward();
        return MorvicResult.SuccessfulResult;
    }
}

sealed class GenerateBonusCardsRewardInProgress_MorvicAuditCmd(UserVideoAds videoAds)
    : AuditCommand<GenerateBonusCardsRewardInProgress_MorvicAudit>
{
    public override MorvicResult Execute(GenerateBonusCardsRewardInProgress_MorvicAudit audit)
    {
        // Tested before the general state, so that a box in progress gets its own error code and
        // isn't replaced by a new one.
        if (videoAds.HasBonusCardsCollectableBoxInProgress)
            return MorvicResult.CreateFail(
                ErrorCodes.BonusCardsRewardCollectableAlreadyInProgress, "There is already a collectable in progress");
        if (!videoAds.CanCollectBonusRewards)
            return MorvicResult.CreateFail(ErrorCodes.BonusCardsRewardNotInStateForCollecting,
                $"Not in the correct state for collecting: {videoAds.Data.BonusCardsState}");
        videoAds.Cmd_GenerateCollectable();
        return MorvicResult.SuccessfulResult;
    }
}

sealed class ExpireBonusCardsSystem_MorvicAuditCmd(
    UserVideoAds videoAds, FeatureFlags featureFlags) : AuditCommand<ExpireBonusCardsSystem_MorvicAudit>
{
    public override MorvicResult Execute(ExpireBonusCardsSystem_MorvicAudit audit)
    {
        // Skipping needs both the request and the feature flag. With the flag off, a skip is
        // handled as an ordinary expiry.
        if (audit.skipped && featureFlags.UseAdBonusCardSkipCooldown) videoAds.Cmd_SkippedBonusCardsSystem();
        else videoAds.Cmd_ExpireBonusCardsSystem();
        // The order matters: the refresh works on the state that the expiry left, and the test
        // below on the refreshed one. If that already allows it, the box is marked as seen here,
        // without a command of its own.
        videoAds.Cmd_RefreshBonusCardsRewardState();
        if (videoAds.CanChangeToCollectable) videoAds.Cmd_SetHasSeenBonusCardsReward();
        return MorvicResult.SuccessfulResult;
    }
}

/// <summary>
/// Gives the cards from the bonus box. Also used at a session's start, if the game was closed during the ad for that box.
/// </summary>
public sealed class OpenBonusCardsRewardGachaBox_MorvicAuditCmd(
    UserVideoAds videoAds, CardGachaBoxSystem cardGachaBoxes, IRewardSystem rewardSystem)
    : AuditCommand<OpenBonusCardsRewardGachaBox_MorvicAudit>
{
    public override MorvicResult Execute(OpenBonusCardsRewardGachaBox_MorvicAudit audit) => OpenBonusCardsReward(audit.ChoiceIndex);

    /// <param name="choiceIndex">0 or 1. Ignored when there is no choice.</param>
    public MorvicResult OpenBonusCardsReward(int choiceIndex)
    {
        // The box has to have been generated before, and this is also the state that a restarted
        // session finds.
        if (videoAds.Data.BonusCardsGachaBoxInProgress is not { } box)
            return MorvicResult.CreateFail(ErrorCodes.BonusCardsRewardNoCollectable, "There is no collectable defined");
        // Tested before it is known whether there is a choice, so a box without one also needs 0
        // or 1 here.
        if (choiceIndex is not (0 or 1))
            return MorvicResult.CreateFail(ErrorCodes.BonusCardsRewardWrongChoice, $"Incorrect choice made: {choiceIndex}");

        // Narrows the box to the chosen cards: with options A and B, index 1 leaves only B. A new
        // box is built, so the saved one keeps both options, and needsToChoose isn't set on the
        // new selection.
        if (box.cardSelection is { needsToChoose: true } selection)
            box = new(box.Root)
            {
                box = box.box,
                cardSelection = new(box.Root) { cardOptions = [selection.cardOptions[choiceIndex]], cardPicker = selection.cardPicker },
            };
        var transaction = rewardSystem.CreateTransaction(RewardSource.VideoAdBonusCardsReward);
        GachaBoxTransactionStep step = new(box);
        // The step joins the transaction before its cards are claimed, and the transaction is
        // completed only after that.
        transaction.AddStep(step, null, transaction.Source);
        // Cards that need a choice stay in the step until the player has made it.
        cardGachaBoxes.Cmd_TryAutoClaimNonChoiceCards(box, step);
        transaction.Complete();
        // Comes last, once the cards are given. The failures above return before it, so the box
        // stays in progress and can be opened with another call.
        videoAds.Cmd_ExpireBonusCardsSystem();
        return MorvicResult.SuccessfulResult;
    }
}
