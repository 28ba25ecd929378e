/*
 * Gathers the assets from which the user interface is built, with UIConfig as the root. Its nested
 * records split them into full screens and dialogs, a few shared elements, and loading screens. A
 * reader goes from the root through one of these records to a single asset slot. The nested
 * records are declared non-nullable but nearly all the slots inside them are nullable, so the null
 * check belongs at the slot and not on the way to it.
 */
namespace Kestrine.Model.App;

[Record]
public partial class UIConfig : TesselItem
{
    /// <summary>
    /// The three nested records are the members flagged Created, and their types are non-nullable.
    /// Code can write Screens.ShopScreen without a null check on Screens, but the asset it gets may
    /// still be null.
    /// </summary>
    [F(2, Created)] public UIConfigScreens Screens;
    [F(3, Created)] public UIConfigMiscUI MiscUI;
    [F(4)] public partial VantorAsset? GameCanvas { get; set; }
    [F(5)] public partial VantorAsset? EventSystem { get; set; }
    /// <summary>
    /// A physical length, so the matching pixel distance depends on the density of the display:
    /// pixels = cm x dpi / 2.54. For example, 0.5 cm is 50 pixels at 254 dpi and 100 pixels at 508
    /// dpi. A value given in pixels would be far too large here.
    /// </summary>
    [F(6)] public float dragThresholdInCM;
    [F(7, Created)] public LoadingScreens LoadingScreens;
}

[Record]
public partial class UIConfigMiscUI : TesselItem
{
    [F(3)] public partial VantorAsset? CurrencyHUD { get; set; }
    /// <summary>
    /// A PopupText and not a bare asset like its neighbours, so the prefab is one step further in,
    /// in PrefabAsset, and can be null even when ErrorPopup is set. ErrorToPopupMappingTemplate
    /// uses the same type for the popups of single error codes.
    /// </summary>
    [F(12)] public partial PopupText? ErrorPopup { get; set; }
    [F(14)] public partial VantorAsset? Zendesk { get; set; }
}

[Record]
public partial class UIConfigScreens : TesselItem
{
    /// <summary>
    /// The slots all have the same type, so the compiler can't notice when the asset of one screen
    /// is assigned to another. The numbers in F are unique within this class and have many gaps, so
    /// look through the whole class before choosing one for a new slot.
    /// </summary>
    [F(1)] public partial VantorAsset? CreateProfileScreen { get; set; }
    [F(7)] public partial VantorAsset? ShopScreen { get; set; }
    [F(13)] public partial VantorAsset? PopupConfirmScreen { get; set; }
    [F(14)] public partial VantorAsset? PopupScreen { get; set; }
    [F(17)] public partial VantorAsset? CheatCurrenciesScreen { get; set; }
    [F(30)] public partial VantorAsset? PerformanceRunnerIntroScreen { get; set; }
    [F(31)] public partial VantorAsset? PerformanceRunnerCompleteScreen { get; set; }
    [F(44), Unread] public partial VantorAsset? DevLoginScreen { get; set; }
    [F(46)] public partial VantorAsset? SelectABTestScreen { get; set; }
    [F(50)] public partial VantorAsset? TutorialBlackoutBackground { get; set; }
    /// <summary>
    /// The only slot here that is flagged Always. The type is nullable all the same, so the flag
    /// doesn't free a reader from the null check.
    /// </summary>
    [F(54, Always)] public partial VantorAsset? PerfMon { get; set; }
    [F(60)] public partial VantorAsset? WarningPopup { get; set; }
    [F(67), Unread] public partial VantorAsset? UpgradeRequiredScreen { get; set; }
    [F(70)] public partial VantorAsset? RhythmGameResultsScreen { get; set; }
    [F(71)] public partial VantorAsset? RhythmGameContinueScreen { get; set; }
    [F(79), Unread] public partial VantorAsset? RhythmGameMetaHUD { get; set; }
    /// <summary>
    /// The in-game display is divided over several slots, with separate assets for the intro,
    /// missed notes, accuracy feedback and the confirmation screen. Replacing this asset leaves
    /// those as they are.
    /// </summary>
    [F(82)] public partial VantorAsset? RhythmGameHUD { get; set; }
    [F(84)] public partial VantorAsset? RhythmGameMissedUI { get; set; }
    [F(85)] public partial VantorAsset? RhythmGameAccuracyFeedbackUI { get; set; }
    [F(93)] public partial VantorAsset? LeagueScreen { get; set; }
    [F(95)] public partial VantorAsset? SongUnlockedDialog { get; set; }
    [F(97)] public partial VantorAsset? FrontendBackgroundScreen { get; set; }
    [F(103)] public partial VantorAsset? PlaySongScreen { get; set; }
    [F(105), Unread] public partial VantorAsset? QuestsScreen { get; set; }
    [F(106)] public partial VantorAsset? OpenRecordBoxDialog { get; set; }
    [F(108)] public partial VantorAsset? SocialScreen { get; set; }
    [F(109)] public partial VantorAsset? InfoPopupDialog { get; set; }
    [F(110), Unread] public partial VantorAsset? SongInfoDialog { get; set; }
    [F(111), Unread] public partial VantorAsset? EventsComingSoonScreen { get; set; }
    [F(113)] public partial VantorAsset? RhythmGameHUDConfirmationScreen { get; set; }
    [F(114)] public partial VantorAsset? RhythmGameIntroHUD { get; set; }
    [F(115)] public partial VantorAsset? ProfileDialog { get; set; }
    [F(117), Unread] public partial VantorAsset? LumoraHubScreen { get; set; }
    [F(120)] public partial VantorAsset? ProfileElement { get; set; }
    [F(121)] public partial VantorAsset? EmojiSelectorDialog { get; set; }
    [F(125)] public partial VantorAsset? CompanyLogoScreen { get; set; }
    [F(126)] public partial VantorAsset? DebugSongListScreen { get; set; }
    [F(127)] public partial VantorAsset? GenericRewardScreen { get; set; }
    [F(128)] public partial VantorAsset? CurrencyRewardScreen { get; set; }
    [F(130)] public partial VantorAsset? MedalCountAchievedScreen { get; set; }
    /// <summary>
    /// Set independently of FeatureFlagsConfig.FacebookProfilePicturesEnabled. A device can be in
    /// that flag's group while this slot is null, so a reader needs both checks.
    /// </summary>
    [F(131)] public partial VantorAsset? UseFacebookProfilePictureDialog { get; set; }
    [F(133)] public partial VantorAsset? BeatmapLeaderboardScreen { get; set; }
    [F(134)] public partial VantorAsset? FriendBragResultsFlowScreen { get; set; }
    [F(136)] public partial VantorAsset? FriendShareScoreDialog { get; set; }
    [F(138)] public partial VantorAsset? MainMenu { get; set; }
    [F(139)] public partial VantorAsset? SettingsDialog { get; set; }
    [F(140)] public partial VantorAsset? OptionsDialog { get; set; }
    [F(142)] public partial VantorAsset? PlayerLoginScreen { get; set; }
    [F(143)] public partial VantorAsset? SupportDialog { get; set; }
    [F(144)] public partial VantorAsset? PopupBoxScreen { get; set; }
    [F(145)] public partial VantorAsset? PopupIAPRestoreScreen { get; set; }
    [F(146), Unread] public partial VantorAsset? FtueMedalCountAchievedScreen { get; set; }
    [F(147)] public partial VantorAsset? ManualCalibrationNumericScreen { get; set; }
    [F(148)] public partial VantorAsset? GDPRPrivacyScreen { get; set; }
    [F(149)] public partial VantorAsset? LoadingScreenTitle { get; set; }
    [F(150)] public partial VantorAsset? SongRemovalDialog { get; set; }
    [F(151)] public partial VantorAsset? FtueSelectSongScreen { get; set; }
    [F(152)] public partial VantorAsset? RhythmGameTutorialOverlay { get; set; }
    /// <summary>
    /// Opening, skipping, and being unable to skip but able to open fully each have their own
    /// confirmation dialog. A change meant for all gacha box confirmations has to be made in each
    /// of these slots.
    /// </summary>
    [F(154)] public partial VantorAsset? OpenCampaignGachaBoxConfirmationDialog { get; set; }
    [F(155)] public partial VantorAsset? SkipGachaBoxConfirmationDialog { get; set; }
    [F(156)] public partial VantorAsset? NoProgressWarningConfirmationDialog { get; set; }
    [F(157)] public partial VantorAsset? CampaignGachaBoxSlotRewardScreen { get; set; }
    [F(158)] public partial VantorAsset? CantSkipButCanFullyOpenGachaBoxConfirmationDialog { get; set; }
    [F(159)] public partial VantorAsset? NotEnoughLikesForWishlistBoxDialog { get; set; }
    [F(162)] public partial VantorAsset? StarMilestonesScreen { get; set; }
    [F(164)] public partial VantorAsset? StarMilestoneVenueInfoDialog { get; set; }
    [F(166)] public partial VantorAsset? OpenCaseFlow { get; set; }
    [F(167)] public partial VantorAsset? CaseInventoryDialog { get; set; }
    [F(168)] public partial VantorAsset? CaseSongInfoDialog { get; set; }
    [F(169)] public partial VantorAsset? DropRateInfoDialog { get; set; }
    [F(171)] public partial VantorAsset? ShopBundleFullscreenDialog { get; set; }
    [F(172)] public partial VantorAsset? ShopBundleMenuTabBubble { get; set; }
    [F(173)] public partial VantorAsset? FacebookATTPopupScreen { get; set; }
    /// <summary>
    /// This name and the next start with a lower-case letter, unlike the others in this class. C#
    /// names are case-sensitive, so code that finds members by name has to use this exact spelling.
    /// </summary>
    [F(174), Unread] public partial VantorAsset? leaderboardMedalInfoDialog { get; set; }
    [F(175)] public partial VantorAsset? scoreToMedalThresholdsDialog { get; set; }
    [F(176)] public partial VantorAsset? VideoAdsATTPopupScreen { get; set; }
    [F(177)] public partial VantorAsset? AdChooseRewardDialog { get; set; }
    [F(178)] public partial VantorAsset? LanguageSelectDialog { get; set; }
    /// <summary>
    /// The numbers jump from 178 to 200 here, and no member of this class has a number from 179 to
    /// 199.
    /// </summary>
    [F(200)] public partial VantorAsset? MusicKitDebugScreen { get; set; }
    [F(201)] public partial VantorAsset? NativeFontFinderDialog { get; set; }
    [F(202)] public partial VantorAsset? AppleMusicInfoPopup { get; set; }
    [F(203)] public partial VantorAsset? AppleMusicSyncDialog { get; set; }
    [F(204)] public partial VantorAsset? DeeplinkGenericRewardDialog { get; set; }
    [F(205)] public partial VantorAsset? GenericToasterScreen { get; set; }
    [F(206)] public partial VantorAsset? PlaySongProfileElement { get; set; }
    [F(207)] public partial VantorAsset? ViewProfileDialog { get; set; }
    [F(208)] public partial VantorAsset? QAOverlayDialog { get; set; }
    /// <summary>
    /// The season dialogs are separate slots, for the pass, the premium purchase, the level skip,
    /// the box details and the season end. One being set says nothing about the others, so check
    /// each one before it is opened.
    /// </summary>
    [F(209)] public partial VantorAsset? SeasonPassDialog { get; set; }
    [F(210)] public partial VantorAsset? MarketingLanguageSelectDialog { get; set; }
    [F(211)] public partial VantorAsset? MarketingGachaSelectDialog { get; set; }
    /// <summary>
    /// The popup has a second slot, BuyGemsPopupFrontend, with an asset of its own. Neither falls
    /// back to the other in these declarations, so an asset set only here leaves the other null.
    /// </summary>
    [F(212)] public partial VantorAsset? BuyGemsPopup { get; set; }
    [F(213)] public partial VantorAsset? BuyGemsPopupFrontend { get; set; }
    [F(214)] public partial VantorAsset? SeasonEndedDialog { get; set; }
    [F(215)] public partial VantorAsset? CallingCardUnlockedDialog { get; set; }
    [F(216)] public partial VantorAsset? EmoteUnlockedDialog { get; set; }
    [F(217)] public partial VantorAsset? SeasonPassPurchasePremiumDialog { get; set; }
    [F(218)] public partial VantorAsset? SkipSeasonPassLevelConfirmationDialog { get; set; }
    [F(219)] public partial VantorAsset? SeasonBoxDetailsDialog { get; set; }
    /// <summary>
    /// The flag DeleteAccountEnabled and this asset are separate settings. Widening the flag's
    /// group doesn't fill the slot, so set the asset first.
    /// </summary>
    [F(220)] public partial VantorAsset? DeleteAccountDialog { get; set; }
    [F(221)] public partial VantorAsset? TouchDebuggingScreen { get; set; }
    [F(222), Unread] public partial VantorAsset? DebugOverlayScreen { get; set; }
    [F(223)] public partial VantorAsset? ChangeMusicPreferencesDialog { get; set; }
    [F(224)] public partial VantorAsset? AdTotaliserDialog { get; set; }
    [F(225)] public partial VantorAsset? HowToGetDeluxeBeatmapsDialog { get; set; }
    [F(226)] public partial VantorAsset? PlaySongScreenSongTypeSelect { get; set; }
    [F(227)] public partial VantorAsset? DeluxeUnlockedStandaloneDialog { get; set; }
    /// <summary>
    /// Numbers 228 and 229 are skipped before this slot and 233 a little further on, so don't work
    /// out a number by counting from a neighbour.
    /// </summary>
    [F(230)] public partial VantorAsset? TrackSkinSelectionDialog { get; set; }
    [F(231)] public partial VantorAsset? CustomisationsScreen { get; set; }
    /// <summary>
    /// Stands beside separate reward dialogs for track skins, avatars, emojis and calling cards. A
    /// new kind of reward gets no dialog of its own until a slot is added and the code that picks
    /// the dialog knows about it.
    /// </summary>
    [F(232)] public partial VantorAsset? CosmeticRewardDialog { get; set; }
    [F(234)] public partial VantorAsset? TrackSkinRewardDialog { get; set; }
    [F(235)] public partial VantorAsset? AvatarRewardDialog { get; set; }
    [F(236)] public partial VantorAsset? TotaliserEventEndedDlg { get; set; }
    [F(237)] public partial VantorAsset? TotaliserRefreshSongsConfirmationDlg { get; set; }
    [F(238)] public partial VantorAsset? CosmeticRemovalDialog { get; set; }
    [F(239)] public partial VantorAsset? SongsDisabledDialog { get; set; }
    [F(240)] public partial VantorAsset? SongsEnabledDialog { get; set; }
    [F(241)] public partial VantorAsset? ReactivationDlg { get; set; }
    [F(242)] public partial VantorAsset? HardGateRhythmGameDlg { get; set; }
    /// <summary>
    /// The name change uses three slots: this screen, the success screen and the gift dialog.
    /// Price, cooldown and requirement are not here but in PlayerNameChangeSettings, and the flag
    /// is PlayerNameChangesAllowed.
    /// </summary>
    [F(243)] public partial VantorAsset? PlayerNameChangeScreen { get; set; }
    [F(244)] public partial VantorAsset? PlayerNameChangeSuccessScreen { get; set; }
    [F(245)] public partial VantorAsset? PlayerNameChangeGiftDialog { get; set; }
    [F(246)] public partial VantorAsset? EmojiRewardDialog { get; set; }
    /// <summary>
    /// Has the highest number in this class, 247, so 248 is the first number above all those taken.
    /// </summary>
    [F(247)] public partial VantorAsset? CallingCardRewardDialog { get; set; }
}
