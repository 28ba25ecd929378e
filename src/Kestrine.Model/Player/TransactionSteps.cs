/*
 * Models the single changes inside a TransactionTO, which holds them as a list of
 * BaseTransactionStepTO. The base carries the ids and the seen flag, and a subclass adds the data
 * of one sort of change; GachaBoxCollectionTransactionStepTO adds nothing, so its type alone is
 * the message. The Kind numbers tell the subclasses apart, so a new step needs one that no other
 * step has. F numbers count per class: CurrencyTransactionStepTO uses 3 again although the base
 * has it for uid.
 */
namespace Kestrine.Model.Player;

/// <summary>One of the changes that a reward has made.</summary>
[Family]
public partial class BaseTransactionStepTO : TesselItem
{
    [F(3)] public int uid;
    [F(4)] public bool seen;
    /// <summary>
    /// An id, not an object reference, so the parent has to be looked up by its uid. It is 0 until
    /// it is set.
    /// </summary>
    [F(5)] public int parentUid;
}

[Kind(3)]
public partial class UnlimitedPlayTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public partial TimeSpan unlimitedPlayTime { get; set; }
}

[Kind(6)]
public partial class CurrencyTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public partial CurrencyDefinition? currency { get; set; }
    [F(2)] public int amountBefore;
    /// <summary>
    /// Can be negative: 100 before and -30 gained leave 70. ZigZag keeps small negative numbers
    /// short, as -30 is written as 59.
    /// </summary>
    [F(3, ZigZag)] public int amountGained;
}

[Kind(9)]
public partial class TotalMedalScoreMilestoneTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public partial PlayerTotalMedalScoreMilestone? milestone { get; set; }
}

[Kind(10)]
public partial class GachaBoxTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public GachaBoxTO? gachaBox;
    [F(2)] public BoxOpeningVisual? openingVisuals;
}

[Kind(12)]
public partial class RewardGiftedTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public ClaimableReward? reward;
}

[Kind(14)]
public partial class CampaignGachaBoxSlotTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public partial CampaignGachaBoxSlotTemplate? slot { get; set; }
    [F(2)] public int amountBefore;
    /// <summary>
    /// Written without ZigZag, unlike the field of the same name in CurrencyTransactionStepTO. The
    /// encodings can't be swapped: 3 is written as 3 here, but as 6 there.
    /// </summary>
    [F(3)] public int amountGained;
}

[Kind(15)]
public partial class VenueUnlockedTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public partial VenueTemplate? venue { get; set; }
}

[Kind(16)]
public partial class CardsClaimedTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public GachaBoxTO? box;
    [F(2)] public int optionIndex;
    [F(3)] public List<CardAndCountTO> cardsBefore;
    [F(4)] public List<CardAndCountTO> requiredCardsBefore;
}

[Kind(17)]
public partial class BasicRewardTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public BaseRewardTemplate? rewardTemplate;
}

[Kind(20)]
public partial class SeasonPremiumPassUnlockTransansactionStepTO : BaseTransactionStepTO
{
    [F(1)] public partial LiveOpsSeasonTemplate? season { get; set; }
}

[Kind(21)]
public partial class DeepLinkRewardCollectionTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public BaseRewardTemplate[] rewards;
    [F(3)] public partial LiveOpsDeeplinkRewardTemplate? liveOpsDeepLinkTemplate { get; set; }
}

[Kind(22)]
public partial class LikeSongsToOpenWishlistTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public GachaBoxTO? gachaBox;
}

[Kind(23)]
public partial class GenericBoxTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public BoxOpeningVisual? openingVisuals;
}

[Kind(24)]
public partial class GachaBoxCollectionTransactionStepTO : BaseTransactionStepTO;

[Kind(30)]
public partial class PlayerNameChangeTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public int amountGained;
}
