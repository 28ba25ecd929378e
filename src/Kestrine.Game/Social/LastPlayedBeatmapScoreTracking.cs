namespace Kestrine.Game.Social;

/// <summary>The song in which the player has just been better than ever, until somebody has shown what that brought.</summary>
public sealed class LastPlayedBeatmapScoreTracking(FrontendStateData frontendState)
{
    public BeatmapTemplate? LastPlayedBeatmap { get; private set; }
    public int LastPlayedScore { get; private set; }

    [Inject]
    void Listen(Signal<HighScoreChangedEvent> highScoreChanged) => highScoreChanged.Add(change =>
    {
        if (change is { Song: { } song, NewHighScore: { } score } && song == frontendState.SelectedBeatmap)
            (LastPlayedBeatmap, LastPlayedScore) = (song, score.absoluteScore);
    });

    public void Reset() => (LastPlayedBeatmap, LastPlayedScore) = (null, 0);
}
