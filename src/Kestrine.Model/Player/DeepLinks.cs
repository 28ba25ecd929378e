/*
 * Keeps the rewards a player gets through deep links, and the results that claiming and collecting
 * them can have. A pending entry joins a reward to its campaign id, while the collected list holds
 * just the reward templates.
 */
namespace Kestrine.Model.Player;

public enum CollectRewardsState
{
    NullObject = 0,
    InvalidRewardCollection = 1,
    NotInPendingRewards = 2,
    AlreadyInCollectedRewards = 3,
    BeatmapNotAvailableToPlayer = 4,
    Success = 5,
}

/// <summary>
/// The numbers differ from those of CollectRewardsState, so convert by name. Success is 3 here,
/// which a cast would turn into AlreadyInCollectedRewards.
/// </summary>
public enum ClaimLinkResult { NullObject, AlreadyInPendingRewards, AlreadyInCollectedRewards, Success }

[Record]
public partial class DeeplinkRewardsTO : TesselItem
{
    [F(4)] public bool debugAllowDisabledRewards;
    [F(5)] public List<LiveOpsDeeplinkRewardPendingEntryTO> liveOpsPendingRewards;
    [F(6)] public partial List<LiveOpsDeeplinkRewardTemplate> liveOpsCollectedRewards { get; set; }
    [F(7)] public DeeplinkViewerType debugViewerType;
}

[Record]
public partial class LiveOpsDeeplinkRewardPendingEntryTO : TesselItem
{
    [F(1)] public partial LiveOpsDeeplinkRewardTemplate? rewardTemplate { get; set; }
    [F(2)] public string campaignIdForAnalytics;
}

[Record]
public partial class DeeplinkRewardPendingEntryTO : TesselItem
{
    [F(2)] public string campaignIdForAnalytics;
}
