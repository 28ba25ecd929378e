namespace Kestrine.Rules.Cosmetics;

/// <summary>Chooses the picture and the texts of a box.</summary>
public enum CosmeticBoxType { MixedMerch = 0, TrackSkin = 1, Emote = 2, Banner = 3, Avatar = 4 }

/// <summary>Boxes with one cosmetic of several, which the player doesn't own yet.</summary>
public sealed class CosmeticRewardsSystem
{
    // empty yet
    public bool HasContentToBeRewarded(CosmeticGachaBoxRewardTemplate rewardTemplate) => false;
    public void Cmd_UnlockCosmetic(CosmeticGachaBoxRewardTemplate rewardTemplate, Transaction? transaction, TransactionStep? parentStep, RewardSource rewardSource) { }
    public CosmeticBoxType GetCosmeticBoxType(CosmeticGachaBoxRewardTemplate cosmeticGachaBoxRewardTemplate) => CosmeticBoxType.MixedMerch;
}
