namespace Kestrine.Rules.Play;

/// <summary>The settings of a play that is about to start. They are never stored.</summary>
public sealed class GameSetup
{
    public enum GameBehaviour { Normal, StartAndAutoComplete, AutoStart }

    public struct RenderSettings
    {
        public bool RenderInteractions, RenderCharacters, RenderBackground;
    }

    public BeatmapTemplate? BeatMap { get; set; }
    public BeatmapOverrideTemplate? BeatmapOverrideTemplate { get; set; }
    /// <summary>The player's record of the song, when the caller has it.</summary>
    public BeatmapTO? BeatmapTO { get; set; }
    public string PlayId { get; private set; } = NewPlayId();
    public bool HideExitDuringIntro { get; set; }
    public BaseLiveOpsEventTemplate? AssociatedLiveOpsEvent { get; set; }
    public bool PreferExitToPlaySongScreen { get; set; }
    /// <summary>The flow that the game runs when the play is over.</summary>
    public Type? GameOverFlowType { get; set; }
    public GameBehaviour Behaviour { get; set; }
    /// <summary>
    /// Whether the chart is being written, and the play is only for listening: nothing waits for input, nothing fails, the song doesn't end
    /// with its notes, and there may be no notes yet.
    /// </summary>
    public bool IsBeingWritten { get; set; }
    public SongSelectSourceType SongSelectSource { get; set; }
    public List<GameMutatorTemplate> GameMutators { get; } = [];
    public List<RhythmTutorialTemplate> RhythmTutorials { get; } = [];
    public FriendBragTO? FriendBrag { get; set; }
    public bool IsProMode { get; set; }
    public LiveOpsTrackSkinTemplate? TrackSkinOverride { get; set; }
    public int ContinueScreenCountDownOverrideSec { get; set; }
    public RenderSettings ActiveRenderSettings { get; set; }

    public bool HasRhythmTutorial => RhythmTutorials.Count > 0;
    public bool TrackPerformanceAnalytics => true;
    public bool RequiresTransition => Behaviour != GameBehaviour.StartAndAutoComplete;
    public bool CanRetry => AssociatedLiveOpsEvent == null;

    public static GameSetup CreateSimple(
        BeatmapTemplate? beatmapTemplate, BeatmapOverrideTemplate? beatmapOverrideTemplate, FeatureFlags? featureFlags) => new()
    {
        BeatMap = beatmapTemplate,
        BeatmapOverrideTemplate = beatmapOverrideTemplate,
        IsProMode = beatmapTemplate.TestIsProMode(featureFlags),
        ActiveRenderSettings = new() { RenderInteractions = true, RenderCharacters = true, RenderBackground = true },
    };

    /// <summary>Creates the settings for the song that a new player plays in their first minutes.</summary>
    public static GameSetup CreateForTopOfFunnel(BeatmapTemplate? beatmap, FeatureFlags? featureFlags)
    {
        var setup = CreateSimple(beatmap, null, featureFlags);
        setup.IsProMode = true;
        return setup;
    }

    public void GenerateNewPlayId() => PlayId = NewPlayId();

    static string NewPlayId() => Guid.NewGuid().ToString();
}
