/*
 * Holds settings for the app's features, links, analytics, downloads and Apple Music rewards.
 * Config is the widest: many of its switches are arrays of DeviceFilter instead of a bool, so that
 * a feature can be on for some devices and off for others. The other records each cover one area
 * and do not refer to each other, so they can be changed independently.
 */
using Kestrine.Model.Rpc;
using Kestrine.Model.Scaling;

namespace Kestrine.Model.App;

/// <summary>Settings of the app. Some of them depend on the device.</summary>
[Record]
public partial class Config : TesselItem
{
    [F(13), Unread] public partial VantorAsset? CharacterEditorVisuals { get; set; }
    /// <summary>
    /// Each entry joins an address to a filter, so the address can differ by device; where filters
    /// overlap, the order of entries can matter.
    /// </summary>
    [F(16)] public StringDeviceFilter[] qlProfilePicturesUrl;
    [F(17)] public string facebookGraphProfileUrl;
    [F(18)] public bool headerValidationsEnabled;
    [F(19)] public RpcServicesConfig? RpcServicesConfig;
    [F(20)] public partial TimeSpan restartAfterPausedDuration { get; set; }
    [F(21)] public FeedbackTemplate? Feedback;
    /// <summary>
    /// Extra time on top of restartAfterPausedDuration for purchases, which can take the player out
    /// of the app for longer. With 10 minutes there and 5 here, the app would restart after 15.
    /// </summary>
    [F(22)] public partial TimeSpan restartAfterPausedExtraTimeForIAP { get; set; }
    [F(25)] public GachaBoxRewardTemplate? SongRemovalGachaBoxReward;
    /// <summary>
    /// Takes the place of SongRemovalGachaBoxReward when that can't be given.
    /// </summary>
    [F(26)] public CurrencyRewardTemplate? SongRemovalFallbackReward;
    [F(27)] public DeviceFilter[] ShowRestorePurchasesButtonInSupport;
    [F(28)] public DeviceFilter[] FacebookEnabled;
    [F(29)] public DeviceFilter[] FriendListEnabled;
    [F(30)] public DeviceFilter[] GlobalLeaderboardEnabled;
    [F(31)] public DeviceFilter[] FriendsLeaderboardEnabled;
    [F(32)] public DeviceFilter[] FriendsSongLeaderboardEnabled;
    [F(33)] public DeviceFilter[] HYIDEnabled;
    [F(34)] public DeviceFilter[] PaymentsSystemEnabled;
    [F(35), Unread] public DeviceFilter[] HYIDSocialEnabled;
    [F(36)] public bool ShowGetFriendsResponseErrorPopup;
    [F(37), Unread] public float nativeRefreshRateCacheExpireSecs = 1.0f;
    [F(38)] public DeviceFilter[] sendLoadTimeTesting;
    [F(39)] public DeviceFilter[] SendSongPreviewAnalyticsEvent;
    [F(40)] public DeviceFilter[] SendSongCollectionFilterAnalyticsEvent;
    [F(41)] public DeviceFilter[] UseFakeBotProfilePictures;
    [F(42)] public DeviceFilter[] ShowdownAnalyticsSubViews;
    [F(43)] public DeviceFilter[] HidePlaySongScreenOnStarRoad;
    [F(45)] public DeviceFilter[] FacebookLogoutOnSessionStart;
    [F(46)] public DeviceFilter[] CasesSongInfoScreenAutoDownloads;
    [F(47), Unread] public string appReviewIosFallbackUrl;
    [F(48)] public DeviceFilter[] DeferredPaymentCanBuyOtherIAPs;
    [F(49)] public DeviceFilter[] ATTGamePopups;
    [F(50)] public DeviceFilter[] sendGameplayPerformanceTesting;
    /// <summary>
    /// Sets another scaling level for the groups listed, for A/B tests; a group that isn't listed
    /// is not affected.
    /// </summary>
    [F(54)] public ScalingGroupToLevel[] scalingLevelABTestingOverrides;
    /// <summary>
    /// This link and the three below are Translations rather than strings, so each language can
    /// have its own page.
    /// </summary>
    [F(55)] public partial Translation? dropRatesInfoUrlLoc { get; set; }
    [F(56)] public partial Translation? helpPortalUrlLoc { get; set; }
    [F(57)] public partial Translation? termsOfServiceUrlLoc { get; set; }
    [F(58)] public partial Translation? privacyPolicyUrlLoc { get; set; }
    [F(59)] public bool EnableFallbackFonts;
    [F(60)] public DeviceFilter[] MusicKitEnabled;
    [F(61)] public DeviceFilter[] PlayerSupportEnabled;
    [F(62)] public DeviceFilter[] DeeplinkRewardsEnabled;
    [F(64)] public partial FreeSongChoicePromoTemplate? hyidBtnFreeSongChoice { get; set; }
    [F(65)] public bool HardGateEnabled;
    [F(66)] public int hyidFriendBatchSize;
    [F(67), Unread] public int maxSimultaneousImageDownloads;
    [F(68)] public RequirementTemplate? ShowMoreBundlesInGameContinue;
    [F(69)] public string appsFlyerHostName;
    [F(70)] public string appsFlyerHostPrefix;
}

[Record]
public partial class CommonDefines : TesselItem
{
    /// <summary>
    /// Points to the record that counts as extreme, so code can refer to a difficulty without
    /// knowing its id. It is nullable, as are the two below.
    /// </summary>
    [F(1)] public partial SongDifficulty? ExtremeDifficulty { get; set; }
    [F(2)] public partial SongDifficulty? HardDifficulty { get; set; }
    [F(3)] public partial SongDifficulty? NormalDifficulty { get; set; }
}

[Record]
public partial class AnalyticsDefines : TesselItem
{
    [F(1)] public bool enabled = true;
    [F(3), Unread] public float sendShowdownBotResultsPercent;
    [F(4)] public bool canFlushDuringGameplay;
    [F(5)] public partial TimeSpan sendInterval { get; set; }
    /// <summary>
    /// An upper bound for the time between sends, so it should not be less than sendInterval.
    /// </summary>
    [F(6)] public partial TimeSpan sendMaxInterval { get; set; }
    [F(7)] public int maxBatchSize;
}

[Record]
public partial class AssetStreamingTemplate : TesselItem
{
    [F(1)] public ulong MaxNumConcurrentBytesOfDownloadQueue;
    /// <summary>
    /// Works beside MaxNumConcurrentBytesOfDownloadQueue: a few large bundles can reach the byte
    /// limit first, many small ones this limit.
    /// </summary>
    [F(2)] public int MaxNumConcurrentDownloads;
    [F(3), Unread] public bool StorageCheckEnabledIOS;
    [F(4)] public bool StorageCheckEnabledAndroid;
    /// <summary>
    /// In bytes, not megabytes: 100 MiB is 104857600.
    /// </summary>
    [F(5)] public ulong MinStorageRequiredToDownloadBundleBytes;
}

[Record]
public partial class StreamingSettings : TesselItem
{
    /// <summary>Downloads time out after this many seconds.</summary>
    [F(1)] public float timeoutDuration;
}

[Record]
public partial class AppleMusicSettingsTemplate : TesselItem
{
    [F(1)] public RequirementTemplate? MusicKitActiveRequirement;
    [F(2)] public partial TimeSpan MaxTimeForPlaylistRewardScan { get; set; }
    [F(3)] public BeatmapPickerTemplate[] FalbackBeatmapPickers;
    [F(4)] public BaseRewardTemplate[] FallbackRewards;
    /// <summary>
    /// Counts only the song rewards; AdditionalRewards are listed separately.
    /// </summary>
    [F(5)] public int NumberOfSongRewards;
    [F(6)] public BaseRewardTemplate[] AdditionalRewards;
}

[Record]
public partial class GooglePlayGroupingSettings : TesselItem
{
    [F(1)] public RequirementTemplate? supportedPlatformRequirement;
}

[Record]
public partial class EditorOnlySettings : TesselItem;

[Record]
public partial class PerformanceTesting : TesselItem
{
    [F(1)] public partial BeatmapTemplate? beatmap { get; set; }
}
