namespace Kestrine.Rules.Cosmetics;

/// <summary>
/// What players get for cosmetics that left the game: another one of the same kind, or something else when they own them all.
/// </summary>
public sealed class CosmeticRemovalSystem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly CosmeticRewardsSystem cosmeticRewards = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    /// <summary>Notes that a cosmetic was removed, so that the player is told and can claim something for it.</summary>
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
