using System.Collections;

namespace Kestrine.Play.Flow;

/// <summary>
/// Handles the beginning and the end of a play for the rest of the game. The <see cref="GameSetup"/> determines which listener is used.
/// </summary>
public interface IRhythmGameFlowListener
{
    void HandleGameIntro();
    void HandleGameStart();
    /// <summary>
    /// Called when the play is over. To retry, call <paramref name="onAboutToRetry"/>, then run the routine that <paramref name="onRetry"/>
    /// returns.
    /// </summary>
    void HandleGameOver(RhythmGameResult results, Func<IEnumerator> onRetry, Action onEnd, Action onAboutToRetry);
    void ShowGameFailed(Action onResumeGame, Action onEndGame, int numStars);
    void QuitGameImmediately();
}

/// <summary>The result of a play. The dictionaries with counts aren't copies: they change when the song is played again.</summary>
public sealed class RhythmGameResult
{
    public required GameSetup GameSetup { get; init; }
    public required BeatmapTemplate? Beatmap { get; init; }
    public required SongResultType ResultType { get; init; }
    public required ScoreTypeDictionary<int> ScoreTypeCounts { get; init; }
    public required GameInteractionTypeDictionary<TrackedInteractionData> InteractionTypeCounts { get; init; }
    public required int ScoreForInteractions { get; init; }
    public required int ScoreForStages { get; init; }
    public required int AbsoluteMaxScoreForStages { get; init; }
    public required int CheckpointReached { get; init; }
    /// <summary>The number of checkpoints that are rewarded: 0 if no note was hit.</summary>
    public required int CheckpointsEarned { get; init; }
    public required int MaxStreak { get; init; }
    public required float MaxStreakMultiplier { get; init; }
    public Dictionary<string, object?>? FullDebugOutput { get; init; }
}
