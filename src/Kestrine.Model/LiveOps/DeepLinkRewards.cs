namespace Kestrine.Model.LiveOps;

public enum DeeplinkViewerType : byte { Unknown, OnlyLive, CanClaimDraft, CanClaimDraftAndIgnoreRequirements }

public enum DeeplinkViewerStatus : byte { Unknown, Draft, Live }

[Database]
public partial class LiveOpsDeeplinkRewardConfig : TesselDatabase
{
    [Table(1)] public LiveOpsDeeplinkRewardTemplate[] LiveOpsDeeplinkRewards;
    [F(100)] public string version;
}

[Record]
public partial class LiveOpsDeeplinkRewardTemplate : TesselItem
{
    [F(1, Always)] public string id;
    [F(2)] public string idLabel;
    /// <summary>Who can claim the reward: with Draft only testers, with Unknown no player.</summary>
    [F(3)] public DeeplinkViewerStatus viewerStatus;
    [F(4, Repeated)] public partial RequirementTemplate[] claimRequirements { get; set; }
    [F(5)] public partial DateTime startTime { get; set; }
    [F(6)] public partial DateTime endTime { get; set; }
    [F(7)] public BaseRewardCollectionTemplate? rewards;
    [F(8)] public string claimLinkPopupUrl;
    [F(9), Unread] public bool draft;
}

[Record]
public partial class DeeplinkRewardSettings : TesselItem
{
    /// <summary>The name of the link's parameter that contains the reward's id.</summary>
    [F(1)] public string linkParameterString;
    [F(2)] public RequirementTemplate? claimOnHomescreenRequirement;
    [F(3)] public float toasterStayOnScreenDurationSecs;
    [F(5)] public ToasterDisplayTemplate? toasterClaim_NotInGameConfig;
    [F(6)] public ToasterDisplayTemplate? toasterClaim_CannotRewardNotEnabled;
    [F(7)] public ToasterDisplayTemplate? toasterClaim_CannotRewardRequirementsFailed;
    [F(8)] public ToasterDisplayTemplate? toasterClaim_AlreadyInPendingRewards;
    [F(9)] public ToasterDisplayTemplate? toasterClaim_AlreadyCollectedRewards;
    [F(10)] public ToasterDisplayTemplate? toasterClaim_UnknownClaimLinkResult;
    [F(11)] public ToasterDisplayTemplate? toasterClaim_CanClaimLink;
    [F(12)] public ToasterDisplayTemplate? toasterClaim_ClaimWhenHomescreenRequirementsPass;
    [F(13)] public ToasterDisplayTemplate? toasterCannotCollectReward;
    [F(14)] public string campaignIdForAnalyticsParameterString;
    [F(15)] public ToasterDisplayTemplate? toasterCannotCollectRewardGachaBox;
    [F(16)] public ToasterDisplayTemplate? toasterCannotCollectRewardBeatmapRemoved;
    [F(17)] public ToasterDisplayTemplate? toasterClaim_CannotRewardRequirementsFailedTimeBased;
    [F(18), Unread] public int maximumHistoryToKeepInProfile_NOTUSED;
    [F(19)] public string firstLaunchParameterString;
    [F(20)] public ToasterDisplayTemplate? toasterClaim_CannotRewardNotInCurrentLocalisedCampaign;
    [F(21)] public partial List<GachaBoxTemplate> allowedGachaBoxes { get; set; }
    [F(22)] public partial List<RequirementTemplate> allowedRequirements { get; set; }
}
