/*
 * Computes the colours of each streak milestone once per beatmap and keeps them by milestone
 * index. A change of the game's data reaches RhythmGameDataChanged, which calls SetupStreakColors
 * to empty the cache and fill it for the new beatmap. GetStreakColorData serves later requests
 * from the cache and creates an entry that is missing. The listener is registered in the
 * constructor and removed in OnDiDestroyed.
 */
namespace Kestrine.Play.Drawing;

/// <summary>The colours for each streak milestone on the current beatmap. They are cached.</summary>
public sealed class GameSongStreakColorData : IRhythmGameDataChangeListener, IDiDestroyedHandler
{
    readonly RhythmGameDataChangeNotifier rhythmGameDataChangeNotifier;
    readonly RhythmGameTrackSkinProvider trackSkinProvider;
    readonly GameScoringUtils gameScoringUtils;
    readonly GameConfig gameConfig;
    readonly Dictionary<int, StreakColorData> streakColorByStreakMilestoneIndex = [];
    /// <summary>
    /// Create reads this field, so it must change together with clearing the cache. Otherwise the
    /// cache would mix the colours of two beatmaps.
    /// </summary>
    BeatmapTemplate? beatmapTemplate;

    public GameSongStreakColorData(RhythmGameDataChangeNotifier rhythmGameDataChangeNotifier, RhythmGameTrackSkinProvider trackSkinProvider,
        GameScoringUtils gameScoringUtils, GameConfig gameConfig, IDiDestroyer destroyer)
    {
        this.rhythmGameDataChangeNotifier = rhythmGameDataChangeNotifier;
        this.trackSkinProvider = trackSkinProvider;
        this.gameScoringUtils = gameScoringUtils;
        this.gameConfig = gameConfig;
        destroyer.AddDestroyable(this);
        // This comes last because the immediate notification can run RhythmGameDataChanged inside
        // the constructor, and that needs the fields above.
        rhythmGameDataChangeNotifier.AddChangeListener(this, notifyImmediately: true);
    }

    public void OnDiDestroyed() => rhythmGameDataChangeNotifier.RemoveChangeListener(this);

    public void RhythmGameDataChanged(
        TrackSplineData? trackSplineData, TrackSplineBeatmapData? trackSplineBeatmapData, BeatmapInstance? beatmapInstance)
    {
        // Without a beatmap instance, the previous colours stay.
        if (beatmapInstance != null) SetupStreakColors(beatmapInstance.BeatmapTemplate);
    }

    public void SetupStreakColors(BeatmapTemplate? beatmap)
    {
        beatmapTemplate = beatmap;
        streakColorByStreakMilestoneIndex.Clear();
        // The range goes one step beyond the milestones at both ends: three milestones fill the
        // indices -1, 0, 1, 2 and 3. Filling them here spares the work when they are requested
        // later.
        if (gameScoringUtils.GetStreakDataForBeatmapDifficulty(beatmap) is { } milestones)
            for (var i = -1; i <= milestones.Length; i++) GetStreakColorData(i);
        else Logger.ErrorCh(
            "Game", 1602, "No difficulty streak data for difficulty:", beatmap.GetDifficulty()?.idLabel, ", beatmap:", beatmap?.idLabel);
    }

    public StreakColorData GetStreakColorData(int streakMilestoneIndex)
    {
        if (!streakColorByStreakMilestoneIndex.TryGetValue(streakMilestoneIndex, out var data))
            streakColorByStreakMilestoneIndex[streakMilestoneIndex] = data = Create(streakMilestoneIndex);
        return data;
    }

    /// <summary>
    /// The skin is read at this moment, so a cached entry keeps it until SetupStreakColors clears
    /// the cache.
    /// </summary>
    StreakColorData Create(int index)
    {
        var visuals = gameConfig.Gameplay.rhythmGameVisuals;
        return new(index, beatmapTemplate, trackSkinProvider.Skin, beatmapTemplate.GetRhythmGameVisualStreakTemplate(visuals),
            visuals?.defaultRhythmGameVisualStreakTemplate, gameScoringUtils.GetStreakDataForBeatmapDifficulty(beatmapTemplate),
            gameConfig.TopOfFunnelConfig);
    }
}
