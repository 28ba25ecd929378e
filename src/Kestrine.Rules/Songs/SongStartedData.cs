namespace Kestrine.Rules.Songs;

/// <summary>A play that begins, as running events see it. They may add to what is reported about it.</summary>
public sealed record SongStartedData(RhythmGameStarted_MorvicAudit StartAudit, MorvicAnalyticEvent BeatmapStartAnalyticEvent)
{
    public BeatmapTemplate BeatmapTemplate => StartAudit.song!;
}

/// <summary>A play that is over, as running events and the season see it.</summary>
/// <param name="Beatmap">The player's record of the song; none when they don't own it.</param>
public sealed record SongCompletedData(
    string SongUid, RhythmGameEnded_MorvicAudit Data, BeatmapTO? Beatmap, Transaction Transaction,
    MorvicAnalyticEvent BeatmapEndAnalyticEvent)
{
    /// <summary>By this play, whatever the player had before.</summary>
    public Grade? GradeAchieved { get; set; }
    /// <summary>An event may give its own points in place of the season's.</summary>
    public bool CanRewardSeasonPoints { get; set; } = true;

    public BeatmapTemplate BeatmapTemplate => Data.song!;
    public BeatmapScore BeatmapScore => Data.score!;
    public int MaxStreak => Data.maxStreak;
    public int NumContinues => Data.numContinues;
    public int CheckpointReached => Data.checkpointReached;
    public ScoreTypeAndCount[] ScoreTypeCounts => Data.scoreTypeCounts;
}
