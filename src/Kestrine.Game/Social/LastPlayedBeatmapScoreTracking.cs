namespace Kestrine.Game.Social;

/// <summary>The song in which the player has just set a new high score, until a screen has shown the change in the ranking.</summary>
public sealed class LastPlayedBeatmapScoreTracking(FrontendStateData frontendState, UserBeatmaps userBeatmaps)
{
    int scoreAtStart;

    public BeatmapTemplate? LastPlayedBeatmap { get; private set; }
    public int LastPlayedScore { get; private set; }
    /// <summary>The player's best score before the last play.</summary>
    public int PreviousScore { get; private set; }

    [Inject]
    void Listen(Signal<RhythmGameStartedEvent> started, Signal<HighScoreChangedEvent> highScoreChanged)
    {
        started.Add(play => scoreAtStart = userBeatmaps.GetOwnedBeatmap(play.BeatmapTemplate)?.HighestScore?.absoluteScore ?? 0);
        highScoreChanged.Add(change =>
        {
            if (change is not { Song: { } beatmap, NewHighScore: { } score } || beatmap != frontendState.SelectedBeatmap) return;
            LastPlayedBeatmap = beatmap;
            LastPlayedScore = score.absoluteScore;
            PreviousScore = scoreAtStart;
        });
    }

    public void Reset()
    {
        LastPlayedBeatmap = null;
        LastPlayedScore = 0;
        PreviousScore = 0;
    }
}
