/*
 * Configures where and when the game offers video ads. VideoAdsProfilePickerTemplate ties a
 * requirement, an A/B group and a priority to a VideoAdsProfileTemplate, and the profile holds a
 * settings record for each placement. Each of those records has its own enabled flag, ad type and
 * requirement, so a placement can be switched off or limited without touching the others.
 * VideoAdsConfigTemplate holds what applies across profiles.
 */
namespace Kestrine.Model.Ads;

public enum VideoAdsResultsTiming : byte { PostResultsShow, PreResultsShow }

/// <summary>
/// RewardedAd is zero, so a placement that sets no type uses a rewarded ad.
/// </summary>
public enum VideoAdType : byte { RewardedAd, Interstitial }

[Record]
public partial class VideoAdsConfigTemplate : TesselItem
{
    [F(15)] public partial TimeSpan TimeToPassAfterAdStartToRewardOnNewSession { get; set; }
    [F(17)] public bool SendRecoveryAnalytics;
    [F(100)] public string VideoAdsProfilePickerActiveABGroup;
    [F(101)] public VideoAdsCampaignBoxSpeedupGlobalSettings? campaignBoxSpeedupGlobalSettings;
    [F(102)] public RequirementTemplate? ShowIAPRemovesNonSpenderAdsRequirement;
    [F(103)] public partial VantorAsset? purchaseRemovesAdsShopItemAsset { get; set; }
    [F(104)] public RequirementTemplate? fallbackVideoAdsUnlockedRequirement;
    [F(105)] public RequirementTemplate? newInitialiseNoConsentRequirement;
    [F(106)] public int numberOfDaysToSaveWatchedAdData;
    [F(107)] public bool forceEarlyConsent;
    [F(110)] public DisableInterstitialAds_ShopItemGroup[] shopItemGroups;
    /// <summary>
    /// An index into shopItemGroups, so inserting, removing or reordering groups also changes which
    /// one this picks. Left unset it is 0.
    /// </summary>
    [F(111)] public int shopItemGroupIndexToUse;
}

[Record]
public partial class VideoAdsCampaignBoxSpeedupGlobalSettings : TesselItem
{
    [F(1)] public partial TimeSpan amountOfTimeToSkip { get; set; }
    [F(2)] public partial TimeSpan boxDurationToShowOn { get; set; }
    /// <summary>
    /// Decides how a box's duration is compared with boxDurationToShowOn, so that duration alone
    /// doesn't tell which boxes qualify: with 8 hours there, an equality test admits only boxes of
    /// exactly 8 hours, while an ordering test admits a whole range.
    /// </summary>
    [F(3)] public ComparisonOperator boxDurationToShowOnComparer;
}

[Record]
public partial class VideoAdsProfileTemplate : TesselItem
{
    [F(1, Always)] public string id;
    /// <summary>
    /// This and the other settings of a profile can be null, which is a different state from a
    /// record whose enabled is false; a reader has to handle both.
    /// </summary>
    [F(4)] public VideoAdsCampaignBoxSpeedupSettings? boxSpeedupSettings;
    [F(5)] public VideoAdsShopSettings? shopSettings;
    [F(6)] public VideoAdsBonusCardSettings? bonusCardSettings;
    [F(7)] public VideoAdsResultsSettings? resultsSettings;
    [F(8)] public VideoAdsHardGateSettings? hardGateSettings;
    [F(9)] public VideoAdsContinueGameplaySettings? continueGameplaySettings;
    [F(10)] public VideoAdsSongChoiceEventSettings? songChoiceEventSettings;
    [F(11)] public VideoAdsStartSongSettings? startSongSettings;
    [F(12)] public VideoAdsLiveOpsLeaderboardEventExtraTurnSettings? liveOpsLeaderboardExtraTurnSettings;
    [F(13)] public VideoAdsLiveOpsLeaderboardEventBuyPrizeTokenSettings? liveOpsLeaderboardBuyPrizeTokenSettings;
    [F(14)] public RequirementTemplate? videoAdsUnlockedRequirement;
    /// <summary>
    /// The type is VideoAdsAdTotaliserSettings. The class AdTotaliserSettings shares only the name
    /// of this field and holds placement and cooldown times instead.
    /// </summary>
    [F(15)] public VideoAdsAdTotaliserSettings? AdTotaliserSettings;
    [F(17)] public VideoAdsLiveOpsTotaliserEventSettings? liveOpsTotaliserEventSettings;
}

[Record]
public partial class VideoAdsProfilePickerTemplate : TesselItem
{
    [F(1, Always)] public string id;
    /// <summary>
    /// Left unset it is 0, so pickers that don't set a priority tie with each other.
    /// </summary>
    [F(2)] public int priority;
    [F(3)] public RequirementTemplate? requirement;
    [F(4)] public string abGroup;
    [F(5)] public bool enabled;
    /// <summary>
    /// Can be null, so a picker that is enabled and whose requirement holds may still yield no
    /// profile.
    /// </summary>
    [F(6)] public partial VideoAdsProfileTemplate? profile { get; set; }
}

[Record]
public partial class VideoAdsContinueGameplayBeatmapVariantSet : TesselItem
{
    [F(1, Always)] public string id;
    [F(2)] public string idLabel;
    [F(3)] public BeatmapVariantType beatmapVariantType;
    [F(4)] public bool enabled;
}

[Record]
public partial class AdTotaliserSettings : TesselItem
{
    [F(1)] public partial TimeSpan placementDuration { get; set; }
    [F(2)] public partial TimeSpan cooldownDuration { get; set; }
    [F(4), Unread] public partial SongDifficultyGameTemplate[] excludedDifficulties { get; set; }
}

[Record]
public partial class VideoAdsCampaignBoxSpeedupSettings : TesselItem
{
    [F(1)] public bool enabled;
    [F(3)] public VideoAdType adType;
    /// <summary>
    /// This cooldown is a CounterIntervalTemplate, while the shop and the bonus cards use a plain
    /// TimeSpan, so code that reads one kind can't read the other.
    /// </summary>
    [F(4)] public CounterIntervalTemplate? cooldownSettings;
    [F(5)] public RequirementTemplate? canShowRequirement;
}

[Record]
public partial class VideoAdsShopSettings : TesselItem
{
    [F(1)] public bool enabled;
    [F(2)] public partial TimeSpan freeGemAdCooldown { get; set; }
    [F(3)] public bool freeGemAdCancelOnSessionStart;
    [F(4)] public partial TimeSpan freeGemAdSessionExpiry { get; set; }
    [F(5)] public partial ShopItemVisualTemplate? freeGemShopItemVisual { get; set; }
    [F(6)] public VideoAdType freeGemAdType;
    [F(7)] public RequirementTemplate? canShowRequirement;
}

[Record]
public partial class VideoAdsBonusCardSettings : TesselItem
{
    [F(1)] public bool enabled;
    [F(2)] public bool resultsScreenWidgetEnabled;
    [F(3)] public bool homeScreenWidgetEnabled;
    [F(4)] public int numSongPlaysForBonusCards;
    [F(5)] public partial TimeSpan cooldown { get; set; }
    [F(6)] public partial TimeSpan activationDuration { get; set; }
    [F(7)] public partial GachaBoxTemplate? gachaBox { get; set; }
    /// <summary>
    /// A time of day held as the time since midnight, not a length to wait as in cooldown: 05:30 is
    /// a TimeSpan of five and a half hours. Values should stay from zero to below 24 hours.
    /// </summary>
    [F(8)] public partial TimeSpan resetTimeOfDay { get; set; }
    [F(9)] public int allowedPerDay;
    [F(10)] public partial TimeSpan skippedCooldown { get; set; }
    [F(11)] public VideoAdType adType;
    [F(12)] public RequirementTemplate? canShowRequirement;
}

[Record]
public partial class VideoAdsResultsSettings : TesselItem
{
    [F(1)] public CounterIntervalTemplate? cooldownSettings;
    [F(2)] public RequirementTemplate? canShowRequirement;
    [F(3)] public VideoAdType videoAdType;
    [F(4)] public bool enabled;
    [F(5)] public VideoAdsResultsTiming timing;
}

[Record]
public partial class VideoAdsHardGateSettings : TesselItem
{
    [F(1)] public bool enabled;
    [F(6)] public VideoAdType adType;
    [F(7)] public RequirementTemplate? canShowRequirement;
}

[Record]
public partial class VideoAdsContinueGameplaySettings : TesselItem
{
    [F(1)] public bool enabled;
    [F(2)] public CounterIntervalTemplate? cooldownSettings;
    [F(3)] public RequirementTemplate? canShowRequirement;
    [F(4)] public VideoAdType videoAdType;
    [F(5)] public partial VideoAdsContinueGameplayBeatmapVariantSet[] beatmapVariantSets { get; set; }
}

[Record]
public partial class VideoAdsSongChoiceEventSettings : TesselItem
{
    [F(1)] public bool enabled;
    /// <summary>
    /// The limit is for each event, not for each day as with allowedPerDay of the bonus cards.
    /// Unset it is 0.
    /// </summary>
    [F(2)] public int maxExtraTriesPerEvent;
    [F(3)] public RequirementTemplate? canShowRequirement;
    [F(4)] public VideoAdType videoAdType;
}

[Record]
public partial class VideoAdsStartSongSettings : TesselItem
{
    [F(1)] public CounterIntervalTemplate? cooldownSettings;
    [F(2)] public RequirementTemplate? canShowRequirement;
    [F(3)] public VideoAdType videoAdType;
    [F(4)] public bool enabled;
}

[Record]
public partial class VideoAdsLiveOpsLeaderboardEventExtraTurnSettings : TesselItem
{
    [F(1)] public bool enabled;
    [F(2)] public CounterIntervalTemplate? cooldownSettings;
    [F(4)] public VideoAdType videoAdType;
    [F(5)] public RequirementTemplate? canShowRequirement;
}

[Record]
public partial class VideoAdsLiveOpsLeaderboardEventBuyPrizeTokenSettings : TesselItem
{
    [F(1)] public bool enabled;
    [F(2)] public CounterIntervalTemplate? cooldownSettings;
    [F(4)] public VideoAdType videoAdType;
    [F(5)] public int prizeTokenCount;
    [F(6)] public RequirementTemplate? canShowRequirement;
}

[Record]
public partial class VideoAdsAdTotaliserSettings : TesselItem
{
    [F(1)] public bool enabled;
    [F(2)] public VideoAdType adType;
    [F(3, Repeated)] public partial TotaliserTemplate[] totalisers { get; set; }
    [F(4)] public RequirementTemplate? canShowRequirement;
}

[Record]
public partial class VideoAdsLiveOpsTotaliserEventSettings : TesselItem
{
    [F(1)] public bool enabled;
    [F(4)] public VideoAdType videoAdType;
    /// <summary>
    /// Takes the role that canShowRequirement has in the other placements; code that looks for that
    /// name will not find it here.
    /// </summary>
    [F(6)] public RequirementTemplate? requirement;
    /// <summary>
    /// Bonus point ads and song swap ads have separate limits, each counted for one song refresh:
    /// with 2 here and 1 below, the two limits together allow 3 ads between refreshes.
    /// </summary>
    [F(7)] public int numBonusPointAdsPerSongRefresh;
    [F(8)] public int numSongSwapAdsPerSongRefresh;
}
