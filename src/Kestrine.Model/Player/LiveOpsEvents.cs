/*
 * Stores a player's progress in timed events. The base record holds the event's template and its
 * start and end, and the derived records add what a song shuffle, a leaderboard or a totaliser
 * needs. PlayerLiveOpsEventsTO lists them by their base type, so the Kind number tells which
 * record a saved entry is.
 */
namespace Kestrine.Model.Player;

[Family]
public partial class BaseLiveOpsEventTO : TesselItem
{
    [F(3)] public partial BaseLiveOpsEventTemplate? game { get; set; }
    [F(4)] public partial DateTime startTime { get; set; }
    [F(5)] public partial DateTime endTime { get; set; }
}

[Kind(2)]
public partial class LiveOpsSongShuffleEventTO : BaseLiveOpsEventTO
{
    /// <summary>
    /// Field numbers count separately in base and derived classes: 3 is completedBeatmaps here and
    /// game in the base.
    /// </summary>
    [F(2)] public partial List<BeatmapTemplate> pickedBeatmaps { get; set; }
    [F(3)] public partial List<BeatmapTemplate> completedBeatmaps { get; set; }
    [F(4)] public partial List<BeatmapTemplate> incompleteBeatmaps { get; set; }
    [F(6)] public int pointsEarned;
    [F(7)] public int videoAdsExtraTries;
}

[Kind(3)]
public partial class LiveOpsLeaderboardEventTO : BaseLiveOpsEventTO
{
    [F(1)] public int incompleteAttempts;
    [F(2)] public BeatmapScore? bestScore;
    /// <summary>
    /// Signed encoding, so a negative value such as -1 stays as short as a small positive one.
    /// </summary>
    [F(3, ZigZag)] public int attemptsLeft;
    [F(4)] public string leaderboardId;
    [F(5)] public partial DateTime leaderboardEndTime { get; set; }
    [F(6)] public int endedPosition;
    [F(7)] public partial BeatmapTemplate? leaderboardBeatmap { get; set; }
    [F(8)] public bool leaderboardEnded;
    [F(13, ZigZag)] public int leaderboardSegmentIndex;
    [F(14)] public TieredGachaDataTO? gachaData;
    [F(15)] public ShowdownPlayerStatus? playerStatus;
    [F(16)] public CounterIntervalStateTO? extraTurnVideoAdCounterState;
    [F(17)] public CounterIntervalStateTO? videoAdForTokenCounterState;
    [F(18)] public int numShopPurchases;
    // How the player joined the room. The other players and their results are calculated from these values.
    [F(30)] public partial LiveOpsLeaderboardEventMatchMakingBucket? leaderboardBucket { get; set; }
    /// <summary>
    /// The bucket, this value and the joined time have to stay as they were on joining, since a
    /// change to one of them could give the player different opponents.
    /// </summary>
    [F(31)] public int leaderboardSkillPercent3dp;
    [F(32)] public partial DateTime leaderboardJoinedTime { get; set; }
    /// <summary>
    /// How many songs the player owned when the event's songs were chosen. Stored here, since the template is created anew in each session.
    /// </summary>
    [F(33)] public int songsAtStart;
}

[Kind(4)]
public partial class LiveOpsTotaliserEventTO : BaseLiveOpsEventTO
{
    [F(1)] public TotaliserTO? totaliserTO;
    [F(2)] public partial List<BeatmapTemplate> playableBeatmaps { get; set; }
    /// <summary>
    /// Pairs a beatmap with a number, which the plain list of playable beatmaps has no room for.
    /// </summary>
    [F(4)] public List<BeatmapAndInt> playedBeatmaps;
    [F(5)] public partial DateTime nextRefreshTime { get; set; }
    [F(6)] public int numBoosterShopPurchases;
    [F(7)] public int totalPlayedBeatmapsCount;
    [F(8)] public int totalUnfinishedBeatmapsCount;
    [F(9)] public int bonusPointAdsViewedSinceSongRefresh;
    [F(10)] public int songSwapAdsViewedSinceSongRefresh;
    [F(11)] public partial DateTime firstSongPlayedTime { get; set; }
}
