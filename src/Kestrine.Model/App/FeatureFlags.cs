/*
 * Describes feature switches whose reach is a set of devices instead of a plain on or off.
 * FeatureFlagsConfig holds an optional FeatureFlagGroup for nearly every switch, a group holds
 * DeviceFilter entries, and a filter lists the device properties it accepts. To settle a switch
 * for one device, a reader takes the group from the config and tests the device against the
 * filters until one is met. A null group and a group without filters are different states, and a
 * reader has to deal with both.
 */
namespace Kestrine.Model.App;

/// <summary>
/// The two names after NA repeat the property names TrackSkinsEnabled and AutoQueueEnabled in
/// FeatureFlagsConfig, but the compiler doesn't tie them together, so a rename on one side leaves
/// the other unchanged. The values follow from position: NA is 0, TrackSkinsEnabled 1 and
/// AutoQueueEnabled 2. Add new members at the end to keep these values.
/// </summary>
public enum RequireFeatureFlagType { NA, TrackSkinsEnabled, AutoQueueEnabled }

/// <summary>
/// The values are implicit and depend on order, from NA = 0 through IOS = 1 and ANDROID = 2 to
/// UNUSED6 = 6. UNUSED5 and UNUSED6 keep 5 and 6 occupied, so a member added at the end gets 7.
/// Removing or moving an entry would renumber those after it.
/// </summary>
public enum Platform { NA, IOS, ANDROID, WEB, WINDOWS_PHONE, UNUSED5, UNUSED6 }

[Record]
public partial class DeviceFilter : TesselItem
{
    /// <summary>
    /// Plain strings, so nothing at compile time catches a misspelt entry, unlike the enum values
    /// in platforms.
    /// </summary>
    [F(1)] public List<string> enviroments;
    /// <summary>
    /// A filter whose lists are all empty has no conditions and so is met by every device,
    /// including one whose platform is NA. Clearing the last entry of a filter therefore widens the
    /// group instead of closing it.
    /// </summary>
    [F(2, Repeated)] public List<Platform> platforms;
    [F(3)] public List<string> countries;
}

/// <summary>
/// A group of devices. It contains each device that meets one of its filters. A filter without conditions is met by every device.
/// </summary>
[Record]
public partial class FeatureFlagGroup : TesselItem
{
    [F(1, Always)] public string id;
    /// <summary>
    /// One met filter is enough, so adding a filter can only widen the group. With one filter for
    /// IOS and a second for the country "GB", an ANDROID device in "GB" is in the group through the
    /// second. An empty list contains no device, while a list with one condition-free filter
    /// contains them all.
    /// </summary>
    [F(2)] public List<DeviceFilter> matches;
}

/// <summary>Defines which features are enabled on which groups of devices.</summary>
[Record]
public partial class FeatureFlagsConfig : TesselItem
{
    /// <summary>
    /// Null here means that no group is set, which is not the same as a group that matches nothing,
    /// so check for null before reading matches. The numbers in F don't repeat within this class,
    /// and they skip some values, such as 3, 6 and 9. Give a new flag a number that no other member
    /// has.
    /// </summary>
    [F(1)] public partial FeatureFlagGroup? PlayerViewingEnabled { get; set; }
    [F(2)] public partial FeatureFlagGroup? HardGatePassShopBundleEnabled { get; set; }
    [F(4)] public partial FeatureFlagGroup? LiveConfigEnabled { get; set; }
    [F(5)] public partial FeatureFlagGroup? HardGatePassFromChestSkipping { get; set; }
    [F(7)] public partial FeatureFlagGroup? FriendSyncBragUpdateFixEnabled { get; set; }
    [F(8)] public partial FeatureFlagGroup? KeepLocalBundlesWithSameHash { get; set; }
    [F(10)] public partial FeatureFlagGroup? NewsFeedStreamableImages { get; set; }
    [F(11)] public partial FeatureFlagGroup? IAPDontAddEmptyGachaStepFixEnabled { get; set; }
    [F(13)] public partial FeatureFlagGroup? RewardSystemDontAddEmptyGachaStepsFixEnabled { get; set; }
    [F(14)] public partial FeatureFlagGroup? CanPurchaseMoreGemsFromContinue { get; set; }
    [F(15)] public partial FeatureFlagGroup? CanPurchaseMoreGemsFromBundlesPopup { get; set; }
    [F(16)] public partial FeatureFlagGroup? FailingKeepsStreak { get; set; }
    [F(17)] public partial FeatureFlagGroup? ShopBundlesUseStreamingAssets { get; set; }
    [F(18)] public partial FeatureFlagGroup? SongStartLeaderboard { get; set; }
    [F(19)] public partial FeatureFlagGroup? NotEnoughGemsShowIAPPopup { get; set; }
    [F(21)] public partial FeatureFlagGroup? RankUpRooster { get; set; }
    [F(22)] public partial FeatureFlagGroup? VideoAdsBonusCardsTimingV2 { get; set; }
    [F(23)] public partial FeatureFlagGroup? ShowBundlesIfOwnOverPercentLeft { get; set; }
    [F(25)] public partial FeatureFlagGroup? SanitiseBrags { get; set; }
    [F(26)] public partial FeatureFlagGroup? RemoveBeatenBrags { get; set; }
    /// <summary>
    /// A plain bool without a device group, so it has one value for all devices that share this
    /// config. The initializer makes it true in a new instance, and it stays true until something
    /// assigns false, whereas an unset group flag is null.
    /// </summary>
    [F(28)] public bool v15_unlimitedPlayButtonFix = true;
    [F(29)] public partial FeatureFlagGroup? SeasonsEnabled { get; set; }
    /// <summary>
    /// Like v15_unlimitedPlayButtonFix, this starts as true and can't be limited to some devices.
    /// Turning it off takes an explicit false.
    /// </summary>
    [F(30)] public bool UseVantorBasedServerTime = true;
    [F(31)] public partial FeatureFlagGroup? StreakFailExploitFixEnabled { get; set; }
    [F(32)] public partial FeatureFlagGroup? LiveOpsEventsEnabled { get; set; }
    [F(33)] public partial FeatureFlagGroup? PendingIAPRepurchaseAttemptShowsPopup { get; set; }
    [F(34)] public partial FeatureFlagGroup? PendingIAPClaimDialogClosesAllOthers { get; set; }
    [F(35)] public partial FeatureFlagGroup? SanitiseRoostersOnStartup { get; set; }
    [F(37)] public partial FeatureFlagGroup? UseAdBonusCardSkipCooldown { get; set; }
    [F(38)] public partial FeatureFlagGroup? MusicChangeAnticipationEventEnabled { get; set; }
    [F(39)] public partial FeatureFlagGroup? SyncFriendsOnSessionStart { get; set; }
    /// <summary>
    /// The sense is inverted: a device in this group has the level skip disabled. Matching every
    /// device therefore removes the skip everywhere, and an empty group removes it nowhere. The
    /// free and premium passes have separate groups, so changing one leaves the other as it was.
    /// </summary>
    [F(40)] public partial FeatureFlagGroup? DisableFreeSeasonPassLevelSkipAfterMaxContentLevel { get; set; }
    [F(41)] public partial FeatureFlagGroup? DisablePremiumSeasonPassLevelSkipAfterMaxContentLevel { get; set; }
    [F(42)] public partial FeatureFlagGroup? SanitisePendingIAPsOnSessionStart { get; set; }
    [F(43)] public partial FeatureFlagGroup? ReEvaluateShopItemsAfterSanitisePendingIAPs { get; set; }
    [F(44)] public partial FeatureFlagGroup? SanitiseCompleteTransactions { get; set; }
    [F(45)] public partial FeatureFlagGroup? DeleteAccountEnabled { get; set; }
    [F(46)] public partial FeatureFlagGroup? ShopItemsAbGroupsEnabled { get; set; }
    [F(47)] public partial FeatureFlagGroup? FriendLeaderboardRefreshBugfix { get; set; }
    [F(48)] public partial FeatureFlagGroup? LiveOpsBundlesEnabled { get; set; }
    [F(50)] public partial FeatureFlagGroup? bonusCardAdsInEventsTab { get; set; }
    [F(51)] public partial FeatureFlagGroup? SilentBeatmapReplacementEnabled { get; set; }
    [F(52)] public partial FeatureFlagGroup? HandlePaymentSystemErrors { get; set; }
    [F(53)] public partial FeatureFlagGroup? ThemedBoxesEnabled { get; set; }
    /// <summary>
    /// The legacy and V2 flags are independent groups, not two values of one setting. The types
    /// allow a device to be in both, in one or in neither, so moving devices from one to the other
    /// means editing both groups.
    /// </summary>
    [F(54)] public partial FeatureFlagGroup? StorePendingIAPOnDeviceLegacy { get; set; }
    [F(55)] public partial FeatureFlagGroup? StorePendingIAPOnDeviceV2 { get; set; }
    [F(56)] public partial FeatureFlagGroup? FeaturedSongEnabled { get; set; }
    [F(57)] public partial FeatureFlagGroup? NewsFeedContentTypeEnabled { get; set; }
    [F(59)] public partial FeatureFlagGroup? VideoAdsEnabled { get; set; }
    [F(60)] public partial FeatureFlagGroup? HoldScoreFix { get; set; }
    [F(61)] public partial FeatureFlagGroup? HoldSwipeBugFix { get; set; }
    [F(62)] public partial FeatureFlagGroup? HoldSwipesAlwaysPerfectPlus { get; set; }
    [F(63)] public partial FeatureFlagGroup? FacebookProfilePicturesEnabled { get; set; }
    [F(64)] public partial FeatureFlagGroup? FirebaseAnalyticsEnabled { get; set; }
    [F(65)] public partial FeatureFlagGroup? DeeplinksWithClaimPopupLinkAlwaysOpen { get; set; }
    [F(66)] public partial FeatureFlagGroup? SongLeaderboardLiveOpsEvent { get; set; }
    [F(67)] public partial FeatureFlagGroup? EnableTouchBugDataLogging { get; set; }
    /// <summary>
    /// Applying and logging are separate switches, so a device can log the offsets without having
    /// them applied. The tap-below and adjacent-interaction flags that follow are split in the same
    /// way, into one flag that changes behaviour and one that logs.
    /// </summary>
    [F(68)] public partial FeatureFlagGroup? ApplyTouchTimestampOffsets { get; set; }
    [F(69)] public partial FeatureFlagGroup? LogTouchTimestampOffsets { get; set; }
    [F(70)] public partial FeatureFlagGroup? EnableTapBelowFix { get; set; }
    [F(71)] public partial FeatureFlagGroup? LogTapBelowBug { get; set; }
    [F(72)] public partial FeatureFlagGroup? EnableSingleTouchCanClaimAdjacentInteraction { get; set; }
    [F(73)] public partial FeatureFlagGroup? LogWhenSingleTouchCanClaimAdjacentInteraction { get; set; }
    /// <summary>
    /// This flag and the next three each have their own group, so one device can have any of 2 x 2
    /// x 2 x 2 = 16 combinations of these hold-score changes. Consider the combinations, not just
    /// each flag alone, before widening a group.
    /// </summary>
    [F(74)] public partial FeatureFlagGroup? HoldScoreLenientEndFix { get; set; }
    [F(75)] public partial FeatureFlagGroup? HoldScoreGiveAllAtEndFix { get; set; }
    [F(76)] public partial FeatureFlagGroup? HoldScoreOnlyTickWhenTouchingFix { get; set; }
    [F(77)] public partial FeatureFlagGroup? HoldScoreDisregardExpiredPointsOnTouch { get; set; }
    [F(78)] public partial FeatureFlagGroup? DisableFacebookInitWhenFeatureDisabled { get; set; }
    [F(79)] public partial FeatureFlagGroup? SwitchHoldInteractionEnabled { get; set; }
    [F(80)] public partial FeatureFlagGroup? DiagonalSwipeInteractionEnabled { get; set; }
    [F(83)] public partial FeatureFlagGroup? DeluxeModeEnabled { get; set; }
    [F(84)] public partial FeatureFlagGroup? ShufflePlayEnabled { get; set; }
    /// <summary>
    /// The flags that start with ShufflePlay are siblings, not children of this one. A device can
    /// be in the group of a narrower flag without being in this group, as nothing in the types
    /// makes the narrower flag depend on it.
    /// </summary>
    [F(85)] public partial FeatureFlagGroup? ShufflePlayAutoShuffleEnabled { get; set; }
    [F(86)] public partial FeatureFlagGroup? ShufflePlayResultsFlowPlayNextEnabled { get; set; }
    [F(87)] public partial FeatureFlagGroup? ShufflePlayNoAutoShuffleIfBragActive { get; set; }
    [F(88)] public partial FeatureFlagGroup? ShufflePlayAlbumArtOpensSongCollection { get; set; }
    [F(89)] public partial FeatureFlagGroup? ShufflePlayAlbumArtPlaysSong { get; set; }
    [F(90)] public partial FeatureFlagGroup? FrontendPerformanceAnalytics { get; set; }
    [F(91)] public partial FeatureFlagGroup? GiveFullVersionForFTUEBeatmap { get; set; }
    [F(92)] public partial FeatureFlagGroup? SendNextGenAnalyticsTestEvent { get; set; }
    [F(93)] public partial FeatureFlagGroup? ClaimRemovedSongValidation { get; set; }
    [F(96)] public partial FeatureFlagGroup? MusicPreferenceChangeEnabled { get; set; }
    [F(97)] public partial FeatureFlagGroup? FreeGemsRoosterEnabled { get; set; }
    [F(98)] public partial FeatureFlagGroup? ArtistLoadingScreenEnabled { get; set; }
    [F(99)] public partial FeatureFlagGroup? ArtistPromoArtEnabled { get; set; }
    [F(100)] public partial FeatureFlagGroup? AdTotaliserEnabled { get; set; }
    /// <summary>
    /// Occupies number 101, so no other member can take that number while this one stays.
    /// </summary>
    [F(101)] public partial FeatureFlagGroup? NotUsed1 { get; set; }
    [F(102)] public partial FeatureFlagGroup? LogAndroidExitInfo { get; set; }
    [F(103)] public partial FeatureFlagGroup? SendFailedToRecoverPurchaseAudit { get; set; }
    [F(104)] public partial FeatureFlagGroup? ExtraFinalPurchaseCheck { get; set; }
    [F(105)] public partial FeatureFlagGroup? GiveLiveOpsCardsEvenIfNoSong { get; set; }
    [F(106)] public partial FeatureFlagGroup? NextCampaignGachaBoxContributeBugfix { get; set; }
    [F(108)] public partial FeatureFlagGroup? LeaderboardEventsShop { get; set; }
    [F(109)] public partial FeatureFlagGroup? AndroidBackButtonMinimises { get; set; }
    [F(110)] public partial FeatureFlagGroup? LeaderboardEventGachaPurchaseFlowEnabled { get; set; }
    [F(111)] public partial FeatureFlagGroup? v26_unlimitedPlayCreateAnimation { get; set; }
    /// <summary>
    /// This and the next two flags switch the waiting separately for each operation, so a change to
    /// one group doesn't affect the other two operations.
    /// </summary>
    [F(112)] public partial FeatureFlagGroup? MarkTransactionSeenWaitForRPCs { get; set; }
    [F(113)] public partial FeatureFlagGroup? OfferAdWaitForRPCs { get; set; }
    [F(114)] public partial FeatureFlagGroup? SetSelectedSongWaitForRPCs { get; set; }
    [F(115)] public partial FeatureFlagGroup? TrackLiveOpsBundlesInProfile { get; set; }
    [F(116)] public partial FeatureFlagGroup? SendLiveOpsBundleStartEndAnalytics { get; set; }
    [F(117)] public partial FeatureFlagGroup? RefreshShopSystemsOnLiveOpsBundlePopup { get; set; }
    [F(118)] public partial FeatureFlagGroup? CheckHasSongToGiveInGachaBoxValidToShow { get; set; }
    [F(120)] public partial FeatureFlagGroup? SendServerSidePaymentAttributionEvents { get; set; }
    [F(121)] public partial FeatureFlagGroup? LiveOpsTotaliserEvent { get; set; }
    /// <summary>
    /// The numbers jump here from 121 to 126, so position in the class doesn't give a member's
    /// number. Read it from the attribute.
    /// </summary>
    [F(126)] public partial FeatureFlagGroup? TextureCompressionSendTimingsToLogstash { get; set; }
    [F(127)] public partial FeatureFlagGroup? RemoveNullOrNonTrackedGenreSkinsFromProfile { get; set; }
    [F(128)] public partial FeatureFlagGroup? LiveOpsSongShuffleEvent { get; set; }
    /// <summary>
    /// RequireFeatureFlagType has a value with this same name, as it has for AutoQueueEnabled
    /// below. Keep both sides in step when renaming.
    /// </summary>
    [F(129)] public partial FeatureFlagGroup? TrackSkinsEnabled { get; set; }
    [F(130)] public partial FeatureFlagGroup? CosmeticsRefreshHashCodeEnabled { get; set; }
    [F(131)] public partial FeatureFlagGroup? ResolveTransactionsAfterCosmeticsRemoval { get; set; }
    [F(132)] public partial FeatureFlagGroup? ShowBonusCardsVideoAdsAfterLiveOpsEvent { get; set; }
    [F(133)] public partial FeatureFlagGroup? SuspendEndingOfEventsWhileGoingIntoRhythmGame { get; set; }
    [F(134)] public partial FeatureFlagGroup? TurnOnEventTrackerAfterStartSeasonSequence { get; set; }
    [F(135)] public partial FeatureFlagGroup? NewsFeedHudWidgetEnabled { get; set; }
    [F(136)] public partial FeatureFlagGroup? PromoInterstitialsEnabled { get; set; }
    [F(137)] public partial FeatureFlagGroup? GooglePlayGroupingEnabled { get; set; }
    [F(138)] public partial FeatureFlagGroup? ClearGamePurchasesIfNothingPending { get; set; }
    [F(139)] public partial FeatureFlagGroup? ConvertNewsfeedsToContentStories { get; set; }
    [F(140)] public partial FeatureFlagGroup? AutoQueueEnabled { get; set; }
    [F(141)] public partial FeatureFlagGroup? IntroQuestionnaireHYIDLoginEnabled { get; set; }
    [F(142)] public partial FeatureFlagGroup? PlayerNameChangesAllowed { get; set; }
    [F(143)] public partial FeatureFlagGroup? CleanUpCustomisationTabs { get; set; }
    [F(144)] public partial FeatureFlagGroup? CleanUpCustomisationEmotes { get; set; }
    [F(145)] public partial FeatureFlagGroup? CleanUpCustomisationBanners { get; set; }
    [F(146)] public partial FeatureFlagGroup? CleanUpCustomisationSkins { get; set; }
    [F(147)] public partial FeatureFlagGroup? CleanUpCustomisationProfiles { get; set; }
    [F(148)] public partial FeatureFlagGroup? CheckIfNameUidNeedsSync { get; set; }
    [F(149)] public partial FeatureFlagGroup? AccuracyTextSetting { get; set; }
    /// <summary>
    /// Holds the highest number in this class, 150, so 151 is the first number above all those
    /// taken.
    /// </summary>
    [F(150)] public partial FeatureFlagGroup? CheckForUnlimitedPlayDuringCaseAndBoxFlows { get; set; }
}
