namespace Kestrine.Rules.Cosmetics;

/// <summary>
/// Compensates players for cosmetics that were removed from the game: with another one of the same kind or, if they own them all, with
/// something else.
/// </summary>
public sealed class CosmeticRemovalSystem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly CosmeticRewardsSystem cosmeticRewards = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    /// <summary>Records that a cosmetic was removed. The player is told about it, and can claim a compensation.</summary>
    public void Cmd_NoteRemoval(string kind, CosmeticType cosmeticType, uint cosmeticId)
    {
        Logger.LogCh("CosmeticRemoval", kind + " has become null,", cosmeticId);
        var transaction = rewardSystem.CreateTransaction(RewardSource.CosmeticRemoval);
        transaction.AddStep(new CosmeticRemovedTransactionStep(gameConfig.Root, cosmeticId, cosmeticType));
        transaction.Complete();
    }

    public MorvicResult Cmd_ClaimCosmeticRemovalReward(uint cosmeticId, CosmeticType cosmeticType)
    {
        var box = cosmeticRewards.CreateReplacementBox(cosmeticType);
        var reward = box != null && cosmeticRewards.HasContentToBeRewarded(box)
            ? box : gameConfig.CosmeticSettings.secondaryCompensationReward;
        Transaction? transaction = null;
        if (reward != null)
        {
            transaction = rewardSystem.AddRewardFromTemplate(
                reward, rewardSystem.CreateTransaction(RewardSource.CosmeticRemoval), parentStep: null);
            transaction.Complete();
        }
        events.Dispatch(new CosmeticRemovalCompensationEvent(cosmeticId, cosmeticType, box, AuditHelpers.GetBalanceChanges(transaction)));
        return MorvicResult.SuccessfulResult;
    }
}
