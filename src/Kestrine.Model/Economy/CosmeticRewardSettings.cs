namespace Kestrine.Model.Economy;

[Record]
public partial class CosmeticSettings : TesselItem
{
    [F(1)] public partial VantorAsset? defaultRewardImg { get; set; }
    [F(2)] public partial FtueFlag? trackSkinUnlockSeenFlag { get; set; }
    [F(3)] public partial VantorAsset? avatarBoxRewardImage { get; set; }
    [F(4)] public partial VantorAsset? skinBoxRewardImage { get; set; }
    [F(5)] public partial VantorAsset? bannerBoxRewardImage { get; set; }
    [F(6)] public partial VantorAsset? emoteBoxRewardImage { get; set; }
    /// <summary>A cosmetic that can no longer be given is replaced by another that has one of these tags.</summary>
    [F(7)] public partial CosmeticRewardTag[] fallbackRewardTags { get; set; }
    /// <summary>The reward that replaces a cosmetic if there is no other cosmetic to give.</summary>
    [F(8)] public BaseRewardTemplate? secondaryCompensationReward;
    [F(9)] public BaseActionTemplate? lockedCosmeticBubbleActionSeasonPassAndBox;
    [F(10)] public BaseActionTemplate? lockedCosmeticBubbleActionEventsAndBox;
}
