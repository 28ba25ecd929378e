/*
 * Resumes a box opening that was put on hold as a step in the player's transactions. The step sent
 * with the audit serves only to find the stored one by uid, and the box comes from the stored
 * step. Once the checks pass, the stored step is marked seen and a new transaction gives either
 * the wishlist box or its replacement.
 */
namespace Kestrine.Rules.Boxes;

/// <summary>
/// Opens a wishlist box that had to wait until the player had liked enough songs. If no song is left to win, the player gets a replacement.
/// </summary>
sealed class ContinueWithWishlistBoxOpen_MorvicAuditCmd(
    UserTransactions userTransactions, IRewardSystem rewardSystem, LikedBeatmapsSystem likedBeatmaps, GameConfig gameConfig)
    : AuditCommand<ContinueWithWishlistBoxOpen_MorvicAudit>
{
    const string Step = "ContinueWithWishlistBoxOpen TransactionStep";

    public override MorvicResult Execute(ContinueWithWishlistBoxOpen_MorvicAudit audit)
    {
        if (audit.likeSongsToOpenWishlistTransactionStep is not { } wanted)
            return MorvicResult.CreateFail(ErrorCodes.ContinueWithWishlistBoxOpenTransactionStepNull, "Null TransactionStep");
        if (userTransactions.FindStepByUid(wanted.uid) is not { } found)
            return MorvicResult.CreateFail(ErrorCodes.ContinueWithWishlistBoxOpenTransactionStepNotInProfile, $"{Step} not in profile");
        // Checked before the type, so a seen step of another type is reported as seen.
        if (found.Seen)
            return MorvicResult.CreateFail(
                ErrorCodes.ContinueWithWishlistBoxOpenTransactionStepInProfileSeen, $"{Step} in profile is seen");
        if (found is not LikeSongsToOpenWishlistTransactionStep step)
            return MorvicResult.CreateFail(ErrorCodes.ContinueWithWishlistBoxOpenTransactionStepInProfileWrongType,
                $"{Step} in profile is wrong type");
        if (step.GachaBox == null)
            return MorvicResult.CreateFail(
                ErrorCodes.ContinueWithWishlistBoxOpenTransactionStepInProfileHasNoBox, $"{Step} in profile has null box");
        // The step can hold a box whose template is null, and the reward below is built from that
        // template.
        if (step.GachaBox.box is not { } box)
            return MorvicResult.CreateFail(ErrorCodes.ContinueWithWishlistBoxOpenTransactionStepInProfileHasNullBoxTemplate,
                $"{Step} in profile has null box template");

        var from = step.ParentTransaction;
        // Closes the waiting step, so sending the same audit again fails at the Seen check and
        // gives no second box.
        userTransactions.MarkTransactionStepSeen(step);
        var transaction = rewardSystem.CreateTransaction(from.Source);
        transaction.Analytics_RewardSourceString = from.Analytics_RewardSourceString;
        // The reward is built here around the box's template, since the step holds a box and the
        // reward system takes a reward template.
        GachaBoxRewardTemplate reward = new(gameConfig.Root) { GachaBox = box };
        rewardSystem.AddRewardFromTemplate(
            likedBeatmaps.CanShowShowWishlistBoxDisplay() ? reward : rewardSystem.TryCreateReplacementRewardTemplate(reward), transaction,
            null);
        transaction.Complete();
        return MorvicResult.SuccessfulResult;
    }
}
