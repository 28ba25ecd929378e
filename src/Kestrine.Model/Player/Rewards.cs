/*
 * Represents rewards given to a player. The class of a reward says what is given, such as
 * currency, a card or a song, and its Source says why. BaseRewardCollectionTO gathers rewards of
 * different kinds in one list, and the purchase and shop records use it to store rewards worked
 * out in advance. Code that grants rewards therefore has to handle each kind by its class.
 */
namespace Kestrine.Model.Player;

/// <summary>
/// These numbers are saved with rewards, so a value has to keep its number: a stored 13 is read as
/// IAP. 2 and 6 have no name here. They are unrelated to the Kind numbers below, where 5 is an
/// emoji reward and not ShopPremiumSongBox.
/// </summary>
public enum RewardSource : short
{
    Unknown = 0,
    ProfileStart = 1,
    GoldDiscBox = 3,
    ShopFeaturedSong = 4,
    ShopPremiumSongBox = 5,
    SongUnlock = 7,
    Medals = 8,
    Quest = 9,
    SongEnd = 10,
    Cheat = 11,
    RhythmGameContinue = 12,
    IAP = 13,
    ShopItemList = 14,
    ClaimableReward = 15,
    SongRemoval = 16,
    CampaignGachaBox = 17,
    ShowdownResult = 18,
    StarMilestone = 19,
    CardOption = 20,
    CaseCards = 21,
    VideoAdBonusCardsReward = 22,
    VideoAdBoxSpeedup = 23,
    VideoAdFreeGems = 24,
    DeeplinkReward = 25,
    AppleMusicSyncReward = 26,
    FreeSongChoicePromoReward = 27,
    SeasonChangeReward = 28,
    SeasonLevelFreeReward = 29,
    SeasonLevelPremiumReward = 30,
    SeasonBuyLevel = 31,
    LiveOpsBundle = 32,
    ShopThemedBox = 33,
    BeatmapReplacement = 34,
    SongLeaderboardEvent = 35,
    SongLeaderboardEventWheelPrize = 36,
    VideoAdReduceChestTimer = 37,
    SongLeaderboardEventBuySong = 38,
    SongLeaderboardEventBuyAttempt = 39,
    SongLeaderboardEventBuyTicket = 40,
    SongLeaderboardEventAdRewardTicket = 41,
    AdTotaliserReward = 42,
    ShopSongLeaderboardEvent = 43,
    LeaderboardEventBundleBox = 44,
    TotaliserEventBoosterShop = 45,
    TotaliserEventSongPtsBoost = 46,
    TotaliserEventReward = 47,
    TotaliserEventRefreshSongs = 48,
    TotaliserEventSongPoints = 49,
    TotaliserEventVideoAdSongSwap = 50,
    CosmeticRemoval = 51,
    TotaliserProgress = 52,
    TotaliserDifficultyBonus = 53,
    TotaliserBoostBonus = 54,
    ReactivationBundle = 55,
    PlayerNameChange = 56,
}

[Family]
public partial class BaseRewardTO : TesselItem
{
    /// <summary>
    /// Unknown is 0 and so the default, which a reward has until its source is set.
    /// </summary>
    [F(3)] public RewardSource Source;
}

[Kind(2)]
public partial class CurrencyRewardTO : BaseRewardTO
{
    [F(1)] public CurrencyAmountTO? Currency;
}

[Kind(3)]
public partial class UnlimitedPlayRewardTO : BaseRewardTO
{
    [F(1, Always)] public partial TimeSpan unlimitedPlayTime { get; set; }
}

[Kind(4)]
public partial class GradeAchievedRewardTO : BaseRewardTO
{
    [F(1)] public partial Grade? Grade { get; set; }
}

[Kind(5)]
public partial class EmojiRewardTO : BaseRewardTO
{
    [F(1)] public partial EmojiTemplate? emojiTemplate { get; set; }
}

[Kind(6)]
public partial class BeatmapRewardTO : BaseRewardTO
{
    [F(1)] public partial BeatmapTemplate? Beatmap { get; set; }
    /// <summary>
    /// A different enum from the Source in the base class, so a song reward carries both. BeatmapTO
    /// has a member of this same type.
    /// </summary>
    [F(2)] public BeatmapRewardSource RewardedSource;
}

[Kind(7)]
public partial class GachaBoxRewardTO : BaseRewardTO
{
    [F(1)] public GachaBoxTO? GachaBox;
}

[Kind(8)]
public partial class FeaturedSongRewardTO : BaseRewardTO
{
    [F(1)] public BeatmapSelectionTO? BeatmapSelection;
    [F(2)] public BeatmapPickerTemplate? BeatmapPicker;
}

[Kind(9)]
public partial class ProfileIconRewardTO : BaseRewardTO
{
    [F(1)] public partial LiveOpsProfileIconTemplate? profileIconTemplate { get; set; }
}

[Kind(10)]
public partial class BasicTemplateRewardTO : BaseRewardTO
{
    /// <summary>
    /// Carries a reward as its template, where the other kinds have members for the particular
    /// thing given.
    /// </summary>
    [F(1)] public BaseRewardTemplate? rewardTemplate;
}

[Kind(11)]
public partial class LiveOpsBundleRewardTO : BaseRewardTO
{
    [F(1)] public BoxOpeningVisual? boxOpeningVisuals;
    /// <summary>
    /// Rewards inside a reward, each with a Source of its own. Code that counts or grants rewards
    /// has to go into this list, and a bundle could in turn contain another bundle.
    /// </summary>
    [F(2)] public List<BaseRewardTO> rewards;
    [F(3)] public partial BaseLiveOpsBundleTemplate? liveOpsBundle { get; set; }
}

[Kind(12)]
public partial class CardRewardTO : BaseRewardTO
{
    [F(1)] public partial CardTemplate? Card { get; set; }
    /// <summary>
    /// Written even when it is 0, as is the amount of a currency.
    /// </summary>
    [F(2, Always)] public int amount;
}

[Kind(13)]
public partial class CallingCardRewardTO : BaseRewardTO
{
    [F(1)] public partial CallingCardTemplate? callingCardTemplate { get; set; }
}

[Kind(14)]
public partial class TrackSkinRewardTO : BaseRewardTO
{
    [F(1)] public partial LiveOpsTrackSkinTemplate? trackSkinTemplate { get; set; }
}

[Kind(15)]
public partial class CosmeticGachaBoxRewardTO : BaseRewardTO
{
    [F(1)] public CosmeticGachaBoxRewardTemplate? cosmeticGachaBoxTemplate;
}

[Record]
public partial class BaseRewardCollectionTO : TesselItem
{
    /// <summary>
    /// The base type lets one collection mix kinds, for example currency, two cards and a gacha
    /// box.
    /// </summary>
    [F(1)] public List<BaseRewardTO> Rewards;
}
