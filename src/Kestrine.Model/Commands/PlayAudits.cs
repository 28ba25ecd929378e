/*
 * Commands that follow a song from its selection through the intro, start and continues to its
 * end, and records with the statistics of the play. The end command carries most of these: counts
 * by score type and interaction type, leaderboard ranks, and figures on deluxe notes and touch
 * input. Two further commands change the liked songs and choose a song offered by a transaction.
 */
namespace Kestrine.Model.Commands;

/// <summary>
/// Unknown is 0, so a command whose source was never set doesn't pass for one of the real sources.
/// </summary>
public enum SongSelectSourceType { Unknown, SongCollection, RandomShuffle, AutoShuffle, BragRevenge, LiveEvent }

/// <summary>
/// None is 0 and means that no result was set, which keeps it apart from Quit and Fail.
/// </summary>
public enum SongResultType { None, Quit, Fail, TotallyComplete }

[Kind(8)]
public partial class SetSelectedSong_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BeatmapTemplate? song { get; set; }
    [F(2)] public bool medalChaseMode;
    [F(3)] public SongSelectSourceType songSelectionSourceType;
}

[Kind(11)]
public partial class RhythmGameStarted_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BeatmapTemplate? song { get; set; }
    /// <summary>
    /// The end command has the song but not this id, and ContinueRhythmGame_MorvicAudit has
    /// neither. Linking them to their start therefore relies on the order of the commands.
    /// </summary>
    [F(2)] public string uniqueId;
    [F(3)] public AudioOutputType audioOutputType;
    [F(4)] public float audioVolume;
    [F(5)] public bool vibration;
    [F(7)] public float calibrationOffset;
    [F(8)] public int numFriends;
    [F(9)] public int currentBeatmapLeaderboardRank;
    [F(10)] public int currentBeatmapLeaderboardNumEntries;
    [F(11)] public string bluetoothOutputName;
    [F(12)] public int currentOverallLeaderboardScore;
    [F(15)] public partial BaseLiveOpsEventTemplate? associatedLiveOpsEvent { get; set; }
    [F(16)] public SongSelectSourceType songSelectSource;
    /// <summary>
    /// Steps forward and backward are counted separately, so 5 forward and 2 back can be told from
    /// 3 forward, though the net movement is the same.
    /// </summary>
    [F(17)] public int songSelectShuffleForwardCount;
    [F(18)] public int songSelectShuffleBackwardCount;
}

[Kind(12)]
public partial class RhythmGameEnded_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BeatmapTemplate? song { get; set; }
    [F(3)] public int maxStreak;
    [F(4)] public int numContinues;
    /// <summary>
    /// Counts for the whole song. The entries of interactionTypeAndCountPerStreakMultiplier have
    /// such counts for a single interaction type.
    /// </summary>
    [F(5)] public ScoreTypeAndCount[] scoreTypeCounts;
    [F(6)] public int checkpointReached;
    [F(8)] public SongResultType resultType;
    [F(9)] public InteractionTypeAndCountsPerStreakMultiplier[] interactionTypeAndCountPerStreakMultiplier;
    [F(10)] public float maxStreakMultiplier;
    /// <summary>
    /// Together with currentBeatmapLeaderboardRank, this shows the change without the start
    /// command: from 12 to 9 is a gain of three places.
    /// </summary>
    [F(11)] public int previousBeatmapLeaderboardRank;
    [F(12)] public int currentBeatmapLeaderboardRank;
    [F(13)] public BeatmapScore? score;
    [F(14)] public int numOfLateOkScoreTypes;
    [F(15)] public int currentBeatmapLeaderboardNumEntries;
    [F(16)] public int numOfTooEarlyScores;
    [F(17)] public int numOfMissTaps;
    [F(19)] public int showdownSongRank;
    [F(20)] public int showdownOverallRank;
    [F(21)] public bool videoAdSystemActive;
    [F(22)] public TouchBugsAnalyticsData? touchBugAnalyticsData;
    [F(23)] public partial BaseLiveOpsEventTemplate? associatedLiveOpsEvent { get; set; }
    [F(24)] public DeluxeInteractionScoringAnalytics? deluxeInteractionScores;
    [F(25)] public int eventPoints;
}

[Kind(21)]
public partial class RhythmGameIntro_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BeatmapTemplate? song { get; set; }
}

[Kind(22)]
public partial class ContinueRhythmGame_MorvicAudit : MorvicCmdAudit
{
    /// <summary>
    /// The command doesn't name a song, so it only makes sense while a game is in progress.
    /// </summary>
    [F(1)] public int starIndex;
    [F(2)] public int retryCount;
}

[Kind(46)]
public partial class UpdateLikedBeatmaps_MorvicAudit : MorvicCmdAudit
{
    /// <summary>
    /// Likes are sent as changes and not as the full list. The result depends on the likes already
    /// stored, so a command that is lost or run out of order leaves a different list.
    /// </summary>
    [F(1, Repeated)] public partial BeatmapTemplate[] toAdd { get; set; }
    [F(2, Repeated)] public partial BeatmapTemplate[] toRemove { get; set; }
}

[Kind(104)]
public partial class ChooseBeatmapOption_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public int transactionId;
    /// <summary>
    /// A bare id, where the other commands here have a BeatmapTemplate, so the handler has to look
    /// the song up and deal with an id that isn't found.
    /// </summary>
    [F(3)] public uint beatmapId;
}

[Record]
public partial class ScoreTypeAndCount : TesselItem
{
    [F(1)] public ScoreType scoreType;
    [F(2)] public int count;
}

[Record]
public partial class InteractionTypeAndCountsPerStreakMultiplier : TesselItem
{
    [F(1, Always)] public GameInteractionType InteractionType;
    /// <summary>
    /// One count per streak multiplier, identified only by its position. The order of the array
    /// carries the meaning, and entries must not be left out or sorted.
    /// </summary>
    [F(2)] public int[] CountsPerStreakMultiplier;
    [F(3)] public ScoreTypeAndCount[] ScoreTypeCounts;
    [F(4)] public int NumOfLateOkScoreTypes;
}

[Record]
public partial class DeluxeInteractionScoringAnalytics : TesselItem
{
    /// <summary>
    /// Each score is paired with the highest possible one, so that a share can be derived: 30 of 40
    /// is 75 percent. Both are ints, so convert before dividing, or 30 / 40 gives 0, and rule out a
    /// possible score of 0.
    /// </summary>
    [F(1)] public int diagonalSwipesScore;
    [F(2)] public int diagonalSwipesPossibleScore;
    [F(3)] public int switchHoldsStartScore;
    [F(4)] public int switchHoldsPossibleStartScore;
    [F(5)] public int switchHoldsIntermediateBeatsScore;
    [F(6)] public int switchHoldsPossibleIntermediateBeatsScore;
    [F(7)] public int switchHoldSwipesFlickScore;
    [F(8)] public int switchHoldSwipesPossibleFlickScore;
}

[Record]
public partial class TouchBugsAnalyticsData : TesselItem
{
    [F(1)] public int tap_below_misses_count;
    [F(2)] public int tap_below_misses_that_caused_fail_count;
    [F(3)] public int single_tap_would_have_consumed_adjacent_tile_count;
    /// <summary>
    /// Only the average and the maximum are kept, not the number of samples, so the averages of
    /// several songs can't be merged into an exact overall one.
    /// </summary>
    [F(4)] public double average_touch_start_timestamp_offset;
    [F(5)] public double max_touch_start_timestamp_offset;
    [F(6)] public double average_touch_timestamp_offset;
    [F(7)] public double max_touch_timestamp_offset;
    [F(8)] public double touch_offset_delta_from_perfect;
}
