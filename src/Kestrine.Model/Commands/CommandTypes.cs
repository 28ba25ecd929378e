/*
 * Commands with little or no data, whose type is most of the message. Those for campaign boxes
 * name a slot, and the rest have only what their base class gives them.
 * ClaimClaimableReward_MorvicRpcReq derives from MorvicRpcRequest and so needs the server's
 * answer; the others are audits, which the device runs at once.
 */
namespace Kestrine.Model.Commands;

[Kind(23)]
public partial class DisconnectFacebook_MorvicAudit : MorvicCmdAudit;

[Kind(30)]
public partial class ShopSystemRefresh_MorvicAudit : MorvicCmdAudit;

[Kind(39)]
public partial class StartCountdownOnCampaignGachaBox_MorvicAudit : MorvicCmdAudit
{
    /// <summary>
    /// Names the slot and not the box in it, as the commands that open, skip or pay do. The effect
    /// therefore depends on the slot's content when the command runs, which has to be the same on
    /// the device and later on the server.
    /// </summary>
    [F(1)] public partial CampaignGachaBoxSlotTemplate? slotTemplate { get; set; }
    /// <summary>
    /// Part of the command that starts the countdown, so the speed-up doesn't need a second one.
    /// </summary>
    [F(2)] public bool speedupForVideoAd;
}

[Kind(40)]
public partial class OpenCampaignGachaBox_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial CampaignGachaBoxSlotTemplate? slotTemplate { get; set; }
}

[Kind(41)]
public partial class SkipOpeningOfCampaignGachaBox_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial CampaignGachaBoxSlotTemplate? slotTemplate { get; set; }
}

[Kind(44)]
public partial class PayToForceOpenCampaignGachaBox_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial CampaignGachaBoxSlotTemplate? slotTemplate { get; set; }
}

[Kind(56)]
public partial class SetHasSeenBonusCardsReward_MorvicAudit : MorvicCmdAudit;

[Kind(57)]
public partial class GenerateBonusCardsRewardInProgress_MorvicAudit : MorvicCmdAudit;

[Kind(58)]
public partial class RefreshBonusCardsSystem_MorvicAudit : MorvicCmdAudit;

[Kind(62)]
public partial class ClaimVideoAdRewardsOnRestart_MorvicAudit : MorvicCmdAudit;

[Kind(72)]
public partial class Season_UpdateSeason_MorvicAudit : MorvicCmdAudit;

[Kind(85)]
public partial class PurchasingRefreshAfterAlloc_MorvicAudit : MorvicCmdAudit;

[Kind(86)]
public partial class UpdateShopSystems_MorvicAudit : MorvicCmdAudit;

[Kind(101)]
public partial class OfferAd_MorvicAudit : MorvicCmdAudit;

[Kind(102)]
public partial class AdTotaliserExpired_MorvicAudit : MorvicCmdAudit;

[Kind(103)]
public partial class WatchAdTotaliserAd_MorvicAudit : MorvicCmdAudit;

[Kind(113)]
public partial class UpdateEventTotaliserVideoAds_MorvicAudit : MorvicCmdAudit;

[Kind(7)]
public partial class ClaimClaimableReward_MorvicRpcReq : MorvicRpcRequest;
