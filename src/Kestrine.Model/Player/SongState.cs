/*
 * Records what a player has done with songs: best results, play counts, grades, likes and the game
 * in progress. BeatmapTO is the record for one song, and BeatmapsTO sorts those records into
 * lists. The remaining records cover song choices, brags, gates and leaderboards, and are held by
 * the profile or by other records. Totals are stored beside the details they sum up, so code that
 * changes one has to update the other.
 */
namespace Kestrine.Model.Player;

[Record]
public partial class BeatmapTO : TesselItem
{
    [F(1)] public partial BeatmapTemplate? template { get; set; }
    [F(6)] public partial Grade? HighestGrade { get; set; }
    [F(7)] public int HighestCheckpoint;
    /// <summary>
    /// The best streak, score, grade and checkpoint are separate members, so they can come from
    /// different plays.
    /// </summary>
    [F(15, Always)] public int HighestStreak;
    [F(17)] public BeatmapBragStateTO? BragState;
    [F(18)] public BeatmapScore? HighestScore;
    [F(19)] public int PlayedCount;
    [F(20)] public BeatmapRewardSource RewardedSource;
    [F(21)] public int Version;
    [F(22)] public double NormalizedLifetimeScore;
    /// <summary>
    /// A long, because a lifetime sum can outgrow an int: at 1,000,000 points a play, an int would
    /// overflow on play 2,148.
    /// </summary>
    [F(23)] public long AbsoluteLifetimeScore;
    [F(25)] public int UnfinishedPlayCount;
}

[Record]
public partial class BeatmapsTO : TesselItem
{
    [F(1)] public List<BeatmapTO> beatmaps;
    /// <summary>
    /// The same record type as in beatmaps, so a song can move between the lists with its scores
    /// and play counts intact.
    /// </summary>
    [F(2)] public List<BeatmapTO> removedBeatmaps;
    [F(6)] public partial BeatmapTemplate? selectedFtueBeatmap { get; set; }
    [F(7)] public int totalPlayedCount;
    [F(8)] public int totalStartedCount;
    [F(9)] public partial List<BeatmapTemplate> recentlyChosenBeatmaps { get; set; }
    [F(10)] public List<BeatmapTO> disabledBeatmaps;
}

[Record]
public partial class BeatmapSelectionTO : TesselItem
{
    [F(1)] public partial List<BeatmapTemplate> beatmaps { get; set; }
    /// <summary>
    /// Kept with the pool, so the same draw can be repeated from the same songs.
    /// </summary>
    [F(4)] public int seed;
    [F(7)] public partial List<BeatmapTemplate> beatmapPool { get; set; }
    [F(8)] public bool beatmapsAreOptions;
}

[Record]
public partial class BeatmapBragStateTO : TesselItem
{
    [F(2)] public partial DateTime expireTime { get; set; }
    [F(3)] public int previousRank;
    [F(4)] public List<string> braggedToPlayers;
    [F(5)] public int bragScoreThresholdMin;
}

[Record]
public partial class ActiveRhythmGameTO : TesselItem
{
    [F(1)] public partial BeatmapTemplate? song { get; set; }
    [F(2)] public partial DateTime startedTime { get; set; }
    [F(3)] public string uniqueId;
    /// <summary>
    /// Null is allowed, for a game that belongs to no event.
    /// </summary>
    [F(5)] public partial BaseLiveOpsEventTemplate? associatedLiveOpsEvent { get; set; }
}

[Record]
public partial class LikedBeatmapsTO : TesselItem
{
    [F(1)] public partial List<BeatmapTemplate> likedBeatmaps { get; set; }
}

[Record]
public partial class PlayerGradesTO : TesselItem
{
    /// <summary>
    /// A list here but an array in PlayerTO, so copying the counts to a public player takes a
    /// conversion.
    /// </summary>
    [F(1)] public List<GradeCountTO> highestGrades;
    [F(2)] public int totalMedalPoints;
    [F(3)] public int totalStars;
}

[Record]
public partial class GradeCountTO : TesselItem
{
    [F(1)] public partial Grade? grade { get; set; }
    [F(2)] public int count;
}

[Record]
public partial class PlayerHardGates : TesselItem
{
    [F(6, Always)] public partial DateTime hardGatePassExpiry { get; set; }
    /// <summary>
    /// Raw numbers and not DateTime values, so they need converting before they are compared with
    /// hardGatePassExpiry.
    /// </summary>
    [F(7)] public List<long> hardGateAdWatchTimes;
    [F(8)] public bool hardGateUnblockedByAd;
}

[Record]
public partial class PlayerFreeSongChoicePromosData : TesselItem
{
    [F(1)] public partial List<FreeSongChoicePromoTemplate> claimedPromos { get; set; }
}

[Record]
public partial class BeatmapAndInt : TesselItem
{
    /// <summary>
    /// Used for the played songs of a totaliser event, where the order of the list doesn't have to
    /// match any other.
    /// </summary>
    [F(1)] public partial BeatmapTemplate? beatmap { get; set; }
    [F(2)] public int value;
}

[Record]
public partial class SkillRatingTO : TesselItem
{
    [F(2)] public int Streak;
    [F(4)] public BeatmapScore? Score;
}

[Record]
public partial class SongBeatmapDataTO : TesselItem
{
    [F(1)] public int TotalScore;
    [F(2)] public int HighestScore;
    [F(3)] public int StarRating;
    [F(4)] public bool PlayedByChoice;
}

[Record]
public partial class BeatmapLeaderboardTO : TesselItem
{
    [F(2)] public string BeatmapId;
    [F(3)] public BeatmapLeaderboardProfileTO[] Entries;
}

[Record]
public partial class BeatmapLeaderboardProfileTO : TesselItem
{
    [F(1)] public string onlineProfileId;
    [F(5)] public int score;
}
