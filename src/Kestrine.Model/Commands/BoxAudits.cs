/*
 * Commands that claim, buy or open rewards: star milestones, cards, bonus card boxes, season
 * levels and wishlist boxes. Each inherits the time and the device's header from MorvicCmdAudit,
 * and adds the arguments of its own action.
 */
namespace Kestrine.Model.Commands;

[Kind(47)]
public partial class ClaimStarMilestone_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial StarMilestoneTemplate? milestone { get; set; }
}

[Kind(49)]
public partial class ClaimCards_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public int transactionId;
    [F(2)] public int claimOption;
    [F(3)] public partial CaseTemplate? caseOption { get; set; }
}

[Kind(55)]
public partial class ExpireBonusCardsSystem_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public bool skipped;
}

[Kind(59)]
public partial class OpenBonusCardsRewardGachaBox_MorvicAudit : MorvicCmdAudit
{
    [F(2)] public int ChoiceIndex;
}

[Kind(73)]
public partial class Season_ClaimLevel_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public int levelIndex;
    /// <summary>
    /// Tells apart two claims that have the same levelIndex.
    /// </summary>
    [F(2)] public bool premiumReward;
}

[Kind(74)]
public partial class Season_BuyLevel_MorvicAudit : MorvicCmdAudit
{
    /// <summary>
    /// A quantity, unlike levelIndex in Season_ClaimLevel_MorvicAudit, which picks out one level.
    /// </summary>
    [F(1)] public int numLevels;
}

[Kind(79)]
public partial class ContinueWithWishlistBoxOpen_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public LikeSongsToOpenWishlistTransactionStepTO? likeSongsToOpenWishlistTransactionStep;
}
