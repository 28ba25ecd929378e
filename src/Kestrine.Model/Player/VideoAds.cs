/*
 * Holds the player's state for video advertisements. VideoAdsTO is the main record: it has the
 * bonus cards state, the interval counters, the watch totals and, in VideoAdInProgress, the
 * advertisement that is being watched, if there is one. AdTotaliserTO and TotaliserTO track
 * progress towards rewards in two different ways, the first with a flag in each reward and the
 * second with a list of indexes. The enums are stored in these records, so changing the number of
 * a member changes the meaning of saved data.
 */
namespace Kestrine.Model.Player;

/// <summary>
/// The numbers follow from the order, from Active = 0 to Skipped = 5, so a new member belongs at
/// the end. A record whose state was never set reads as Active.
/// </summary>
public enum BonusCardsRewardState : byte { Active, Collectable, Cooldown, NoReward, Disabled, Skipped }

/// <summary>
/// NotDetermined comes first and is therefore 0, so an age that was never set reads as unknown and
/// not as one of the two age groups.
/// </summary>
public enum AgeProvidedStateType : byte { NotDetermined, UnderThirteen, ThirteenOrOver }

public enum VideoAdInProgressType : short
{
    None = 0,
    DailyFreeGems = 1,
    SpeedupBoxUnlock = 2,
    BonusCards = 3,
    HardGateUnblock = 4,
    SongLeaderboardEventAttempt = 5,
    Results = 6,
    PreGameInterstitial = 7,
    ContinueGameplay = 8,
    SongChoiceEvent = 9,
    StartSong = 10,
    SongLeaderboardEventBuyPrizeTokens = 11,
    AdTotaliser = 12,
    TotaliserEventSongReroll = 13,
    TotaliserEventSongPtsBoost = 14,
}

[Record]
public partial class VideoAdsTO : TesselItem
{
    [F(2)] public BonusCardsRewardState BonusCardsState;
    [F(3)] public partial DateTime TimeOfBonusCardsStateChange { get; set; }
    [F(4)] public int BonusCardsSongEndCount;
    [F(5)] public GachaBoxTO? BonusCardsGachaBoxInProgress;
    [F(6)] public bool AllowFreeAdGemsThisSession;
    /// <summary>
    /// Null stands for no advertisement in progress. Test this before WatchType, which has a value
    /// other than None even in a new record.
    /// </summary>
    [F(7)] public VideoAdInProgressTO? VideoAdInProgress;
    [F(8)] public partial DateTime FreeGemsSessionStartTime { get; set; }
    [F(9)] public int BonusCardsUseCount;
    [F(10)] public partial DateTime TimeOfLastBonusCardsStateUseCountReset { get; set; }
    [F(11)] public CounterIntervalStateTO? ResultsAdIntervalState;
    [F(12)] public partial VideoAdsProfileTemplate? ActiveVideoAdsProfile { get; set; }
    [F(13)] public CounterIntervalStateTO? ContinueGameplayAdIntervalState;
    [F(14)] public bool continueGameplayForFreeAvailable;
    [F(15)] public CounterIntervalStateTO? CampaignBoxSpeedupAdIntervalState;
    [F(16)] public CounterIntervalStateTO? StartSongAdIntervalState;
    [F(18)] public List<WatchedAdsInfoTO> AdsWatchedAndOfferedOverPeriod;
    [F(19)] public partial DateTime LastAdOfferedTime { get; set; }
    [F(20)] public AgeProvidedStateType AgeProvidedState;
    [F(21)] public bool TotaliserEventBoosterVideoAdOffered;
    [F(22)] public int NumberOfInterstitialAdsWatchedTotal;
    [F(23)] public int NumberOfRewardedAdsWatchedTotal;
}

[Record]
public partial class VideoAdInProgressTO : TesselItem
{
    /// <summary>
    /// Starts as DailyFreeGems (1), not as None (0), so code that creates the record for another
    /// purpose has to set it. It tells which of the optional fields below matter, as they serve
    /// different purposes side by side.
    /// </summary>
    [F(1)] public VideoAdInProgressType WatchType = VideoAdInProgressType.DailyFreeGems;
    [F(2)] public partial CampaignGachaBoxSlotTemplate? FastBoxUnlockSlotTemplate { get; set; }
    [F(3)] public int BonusCardsSelectionIndex;
    [F(4)] public partial ShopItemTemplate? FreeGemsShopItemTemplate { get; set; }
    [F(5)] public partial DateTime Time { get; set; }
    [F(6)] public partial BaseLiveOpsEventTemplate? SongLeaderboardEvent { get; set; }
    [F(7)] public VideoAdType VideoAdType;
    [F(8)] public partial CampaignGachaBoxSlotTemplate? CampaignBoxSpeedupSlot { get; set; }
    [F(9)] public partial BaseLiveOpsEventTemplate? SongChoiceEvent { get; set; }
    [F(10)] public partial BaseLiveOpsEventTemplate? LiveOpEvent { get; set; }
    [F(11)] public partial BeatmapTemplate? Beatmap { get; set; }
}

[Record]
public partial class WatchedAdsInfoTO : TesselItem
{
    /// <summary>
    /// ZigZag doubles numbers from 0 up, so 5 is written as 10. Dropping the option from these
    /// counts would make stored values read wrongly.
    /// </summary>
    [F(1, ZigZag)] public int numberOfAdsOffered;
    [F(2, ZigZag)] public int numberOfAdsWatched;
    [F(3, ZigZag)] public int numberOfInterstitialAdsWatched;
    [F(4, ZigZag)] public int numberOfRewardedAdsWatched;
}

[Record]
public partial class AdTotaliserTO : TesselItem
{
    [F(2)] public partial DateTime totaliserStartTime { get; set; }
    [F(3)] public partial DateTime totaliserEndTime { get; set; }
    [F(5)] public int numberOfAdsWatchedInCurrentTotaliser;
    [F(6)] public string activeVideoAdsProfileId;
    [F(7)] public int profileTotaliserIndex;
    [F(8)] public List<TotaliserRewardTO> currentTotaliserRewards;
}

[Record]
public partial class TotaliserRewardTO : TesselItem
{
    [F(1)] public int countRequired;
    [F(2)] public BaseRewardTO? reward;
    /// <summary>
    /// Kept in the reward itself, so the mark moves with it if the list is reordered.
    /// </summary>
    [F(3)] public bool collected;
}

[Record]
public partial class TotaliserTO : TesselItem
{
    [F(1)] public int totalPointsCollected;
    /// <summary>
    /// Holds positions, not ids: with 0 and 2 in the list, the first and third rewards are
    /// collected. The marks are right only while the rewards keep their order.
    /// </summary>
    [F(2)] public List<uint> collectedRewardIndexes;
}
