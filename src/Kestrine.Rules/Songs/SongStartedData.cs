namespace Kestrine.Rules.Songs;

/// <summary>
/// The data of a started play, for running events. An event may add attributes to the analytics event that reports the play.
/// </summary>
public sealed record SongStartedData(RhythmGameStarted_MorvicAudit StartAudit, MorvicAnalyticEvent BeatmapStartAnalyticEvent)
{
    public BeatmapTemplate BeatmapTemplate => StartAudit.song!;
}

/// <summary>The result of a play, for running events and the season.</summary>
/// <param name="Beatmap">The player's record of the song. Null if they don't own it.</param>
public sealed record SongCompletedData(
    string SongUid, RhythmGameEnded_MorvicAudit Data, BeatmapTO? Beatmap, Transaction Transaction,
    MorvicAnalyticEvent BeatmapEndAnalyticEvent)
{
    /// <summary>The grade of this play alone, without earlier results.</summary>
    public Grade? GradeAchieved { get; set; }
    /// <summary>Whether the play gives season points. An event may give its own points instead.</summary>
    public bool CanRewardSeasonPoints { get; set; } = true;

    public BeatmapTemplate BeatmapTemplate => Data.song!;
    public BeatmapScore BeatmapScore => Data.score!;
    public int MaxStreak => Data.maxStreak;
    public int NumContinues => Data.numContinues;
    public int CheckpointReached => Data.checkpointReached;
    public ScoreTypeAndCount[] ScoreTypeCounts => Data.scoreTypeCounts;
}
