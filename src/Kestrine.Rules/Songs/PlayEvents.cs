namespace Kestrine.Rules.Songs;

/// <param name="EventTemplate">The event that the play belongs to.</param>
/// <param name="Boosted">Whether a booster increases the points for that event.</param>
public readonly record struct RhythmGameStartedEvent(
    BeatmapTemplate BeatmapTemplate, BaseLiveOpsEventTemplate? EventTemplate, bool Boosted);
/// <param name="FinishedSong">False when the player failed or gave up.</param>
public readonly record struct RhythmGameEndedEvent(
    SongCompletedData SongCompletedData, BeatmapTemplate BeatmapTemplate, int Score, CurrencyAmountTO[] RewardedCurrencies,
    BaseLiveOpsEventTemplate? EventTemplate, int SeasonPointsGained, bool FinishedSong, bool Boosted);
public readonly record struct ContinueRhythmGameEvent(
    Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges, BeatmapTemplate? BeatmapTemplate, int BeatmapId);
public readonly record struct NewGradeAchievedEvent(BeatmapTemplate BeatmapTemplate, Grade NewGrade);
/// <param name="Song">Null if the score is that of all songs together.</param>
public readonly record struct HighScoreChangedEvent(
    BeatmapTemplate? Song, string LeaderboardName, string FriendLeaderboardName, BeatmapScore NewHighScore);
public readonly record struct GradeCountsChangedEvent;
