/*
 * Gathers a player's state under one root record, so that a single object can be saved, loaded or
 * copied. Small values sit in the root itself, while larger areas such as songs, purchases and
 * seasons have records of their own, which can be null. The numbers in F identify members in saved
 * data, so a member can be renamed or moved but has to keep its number. A second record holds a
 * profile together with configs for integration tests.
 */
namespace Kestrine.Model.Player;

/// <summary>A player's profile, which contains their whole state.</summary>
[Record]
public partial class MyProfileTO : TesselItem
{
    [F(4)] public string name;
    [F(5)] public PlayerBasicInfoTO? basicInfo;
    [F(11)] public BeatmapsTO? beatmaps;
    [F(14)] public SwitchTO? switches;
    /// <summary>
    /// Each entry names its own currency, so a new currency needs no new field here. To find a
    /// balance, search the list for the currency's definition.
    /// </summary>
    [F(25)] public List<CurrencyAmountTO> currencies;
    [F(26)] public int boughtPremiumBalance;
    [F(36)] public FrontendStateTO? frontendState;
    [F(48)] public int numGoldDiscBoxesOpened;
    [F(52)] public ScoreTrackerTO? scoreTracker;
    [F(55)] public int version;
    [F(58)] public PlayerSessionTO? session;
    [F(59)] public PlayerRoostersTO? roosters;
    [F(60)] public PlayerRandomsTO? randoms;
    [F(61)] public PlayerMorvicDataTO? morvicData;
    [F(62)] public ActiveRhythmGameTO? activeRhythmGame;
    [F(63)] public GachaBoxesTO? recordBoxOpening;
    [F(64)] public PlayerTransactionsTO? transactions;
    [F(65)] public int nameUid;
    [F(66)] public FriendBragsTO? friendBrags;
    [F(67)] public List<PurchasedProductTO> recentIAPs;
    [F(68)] public ShopItemsTO? shopItems;
    [F(69)] public FtueFlagsTO? ftueFlags;
    [F(70)] public FtueCountersTO? ftueCounters;
    [F(72)] public CampaignGachaBoxSlotsTO? campaignGachaBoxSlots;
    [F(73)] public DebugDataTO? debugData;
    [F(74)] public LikedBeatmapsTO? likedBeatmaps;
    [F(75)] public StarMilestonesTO? starMilestoneData;
    [F(76)] public StarMilestoneGachaBoxesTO? starMilestoneGachaBoxesData;
    [F(77)] public CasesTO? cases;
    [F(78)] public ShopIAPStateTO? iapState;
    [F(79)] public PlayerGradesTO? grades;
    [F(80)] public VideoAdsTO? videoAds;
    [F(82)] public ProfileLocationDataTO? location;
    [F(83)] public AppleMusicTO? musicKit;
    [F(84)] public DeeplinkRewardsTO? deepLinkRewards;
    [F(85)] public PlayerFreeSongChoicePromosData? freeSongChoicePromos;
    [F(86)] public PlayerHardGates? hardGates;
    [F(87)] public string zendeskUserToken;
    [F(88)] public string friendRequestingToken;
    [F(89)] public PlayerSeasonsTO? seasons;
    [F(90)] public EmojisTO? emojis;
    [F(91)] public CallingCardsTO? callingCards;
    [F(92)] public PlayerVisualsTO? playerVisuals;
    /// <summary>
    /// A list of the base type, in which the Kind number tells the records apart. A new area of the
    /// profile can be added as a new kind, without another field here.
    /// </summary>
    [F(95)] public List<BaseSubProfileTO> subProfileTOs;
    [F(96)] public PlayerCustomisationsTO? playerCustomisations;
    [F(97)] public AdTotaliserTO? adTotaliser;
    [F(98)] public PlayerNameChangeTO? playerNameChangeInfo;
    /// <summary>
    /// Saved with the profile, so that a sync that is still due is known in the next session too.
    /// </summary>
    [F(99)] public bool nameUidNeedsSync;
}

[Record]
public partial class KestrineIntegrationTestState : TesselItem
{
    /// <summary>
    /// The profile refers to templates in many places, so the configs are kept beside it to give a
    /// test both halves of the state.
    /// </summary>
    [F(1)] public MyProfileTO? profile;
    [F(2)] public GameConfig? gameConfig;
    [F(4)] public int metaVersion;
    [F(5)] public BeatmapsConfig? beatmapsConfig;
    [F(6)] public LiveOpsBundleConfig? liveOpsBundleConfig;
    [F(7)] public LiveOpsEventConfig? liveOpsEventConfig;
    [F(8)] public LiveOpsDeeplinkRewardConfig? liveOpsDeeplinkRewardConfig;
    [F(9)] public SongConfig? songConfig;
    [F(10)] public LiveOpsSeasonConfig? seasonConfig;
    [F(11)] public LiveOpsCallingCardsConfig? liveOpsCallingCardsConfig;
    [F(12)] public LiveOpsProfileIconConfig? liveOpsProfileIconConfig;
    [F(13)] public LiveOpsTrackSkinConfig? liveOpsTrackSkinConfig;
    [F(14)] public LiveOpsEmojiConfig? liveOpsEmojiConfig;
}
