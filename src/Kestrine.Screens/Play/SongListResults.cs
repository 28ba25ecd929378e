namespace Kestrine.Screens.Play;

/// <summary>What the player has reached in the song list's plays. Nobody else records them, so this device does.</summary>
public sealed class SongListResults
{
    readonly GameConfig gameConfig;
    readonly FeatureFlags featureFlags;
    readonly GradingSystem gradingSystem;
    readonly DeviceSettings deviceSettings;
    readonly BeatmapsTO played;

    public SongListResults(GameConfig gameConfig, FeatureFlags featureFlags, GradingSystem gradingSystem, DeviceSettings deviceSettings)
    {
        (this.gameConfig, this.featureFlags, this.gradingSystem, this.deviceSettings) = (gameConfig, featureFlags, gradingSystem, deviceSettings);
        played = Read() ?? new(gameConfig.Root);
        played.beatmaps ??= [];
    }

    BeatmapsTO? Read()
    {
        var saved = deviceSettings.SongListResults.Value;
        if (saved.Length == 0) return null;
        try
        {
            return ProtoItem.FromBytes<BeatmapsTO>(Convert.FromBase64String(saved), gameConfig.Root);
        }
        catch (Exception broken)
        {
            Logger.Warn("The best results can't be read and begin anew: " + broken.Message);
            // Whoever can mend them finds them there.
            Prefs.SetString("SongListResults.unreadable", saved);
            return null;
        }
    }

    /// <summary>A play that ends on the results screen and leads back to the list.</summary>
    public GameSetup CreateGameSetup(BeatmapTemplate beatmap)
    {
        var setup = GameSetup.CreateSimple(beatmap, null, featureFlags);
        setup.GameOverFlowType = typeof(DebugRhythmGameFlowListener);
        setup.BeatmapTO = GetOrAdd(beatmap);
        return setup;
    }

    /// <summary>What was reached in a chart so far.</summary>
    public BeatmapTO? Find(BeatmapVariant variant) => played.beatmaps.Find(known => known.template.GetBeatmapVariant()?.id == variant.id);

    BeatmapTO GetOrAdd(BeatmapTemplate beatmap)
    {
        if (played.beatmaps.Find(known => known.template?.id == beatmap.id) is { } found) return found;
        BeatmapTO added = new(gameConfig.Root) { template = beatmap };
        played.beatmaps.Add(added);
        return added;
    }

    /// <summary>Keeps what is better than before, and returns the play beside that.</summary>
    public GameResultPlayerData Record(RhythmGameResult result)
    {
        var score = gradingSystem.CalculateBeatmapScore(
            result.ScoreForInteractions, result.ScoreForStages, result.AbsoluteMaxScoreForStages, result.Beatmap);
        if (result.Beatmap == null) return new(result) { Score = score };
        var best = GetOrAdd(result.Beatmap);
        (var previousScore, var previousGrade) = (best.HighestScore, best.HighestGrade);
        if (previousScore == null || score.IsGreaterThan(previousScore))
        {
            best.HighestScore = score;
            best.HighestGrade = gradingSystem.CalculateGradeFromScore(score, result.Beatmap);
        }
        best.HighestCheckpoint = Math.Max(best.HighestCheckpoint, result.CheckpointReached);
        best.HighestStreak = Math.Max(best.HighestStreak, result.MaxStreak);
        best.PlayedCount++;
        deviceSettings.SongListResults.Value = Convert.ToBase64String(played.ToBytes());
        return new(result) { Score = score, PreviousScore = previousScore, PreviousGrade = previousGrade, IsUnsaved = !deviceSettings.ForceSave() };
    }
}
