namespace Kestrine.Rules.Songs;

/// <summary>Calculates the player's skill from their best results. Events use it to find equal opponents.</summary>
public sealed class SkillRatingCalculator
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SongConfig songConfig = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserDebugData userDebugData = null!;

    LiveOpsLeaderboardEventSettings Settings => gameConfig.LiveOpsLeaderboardEventSettings;

    public SkillRatingTO CalculateSkillRatingForPlayerBeatmaps(SongDifficulty? forSongDifficulty) =>
        CalculateSkillRatingWithBeatmaps(userBeatmaps.Songs, forSongDifficulty, proMode: null);

    /// <summary>Returns the average result of the songs that the player has played.</summary>
    /// <param name="proMode">True for only deluxe songs, false for only others, null for all.</param>
    public SkillRatingTO CalculateSkillRatingWithBeatmaps(
        IEnumerable<BeatmapTO> beatmaps, SongDifficulty? forSongDifficulty, bool? proMode = null)
    {
        var played = beatmaps.Where(owned => owned.PlayedCount > 0 && HasDifficulty(owned, forSongDifficulty)
            && (proMode == null || proMode == (owned.template.GetBeatmapType() == BeatmapVariantType.Promode))).ToList();
        BeatmapScore score = new(gameConfig.Root);
        if (played.Count == 0) return new(gameConfig.Root) { Score = score };
        score.normalizedScore = played.Sum(owned => owned.HighestScore?.normalizedScore ?? 0) / played.Count;
        score.absoluteScore = (int)(played.Sum(owned => (long)(owned.HighestScore?.absoluteScore ?? 0)) / played.Count);
        return new(gameConfig.Root) { Score = score, Streak = (int)(played.Sum(owned => (long)owned.HighestStreak) / played.Count) };
    }

    /// <summary>Returns the score below which the fraction <paramref name="skillQuartile"/> of the player's best results lies.</summary>
    public double CalculateSkillRatingQuartile(float skillQuartile, SongDifficulty? difficulty, double fallbackValue)
    {
        var scores = userBeatmaps.Songs
            .Where(owned => owned.PlayedCount > 0 && owned.template.IsApproved() && HasDifficulty(owned, difficulty))
            .Select(owned => owned.HighestScore?.normalizedScore ?? 0).Where(score => score > 0).Order().ToList();
        if (scores.Count == 0) return fallbackValue;
        var position = MorvicMath.Clamp01(skillQuartile) * scores.Count;
        return (At(MorvicMath.FloorToInt(position)) + At(MorvicMath.CeilToInt(position))) * 0.5;

        double At(int index) => scores[Math.Min(index, scores.Count - 1)];
    }

    /// <summary>
    /// The rating in thousandths. Without results on this difficulty, it is calculated from all results, and multiplied by a configured
    /// factor.
    /// </summary>
    public int CalculateSkillRatingQuartileForSongLeaderboardEvent3dp(BeatmapTemplate? beatmapTemplate, SongDifficulty? orSongDifficulty)
    {
        var difficulty = orSongDifficulty ?? beatmapTemplate.GetDifficulty();
        if (FindOverride(difficulty) is { } cheat) return (int)(cheat.Value * 1000);
        var quartile = CalculateSkillRatingQuartile(Settings.skillRatingQuartile, difficulty, -1);
        if (quartile <= 0)
        {
            quartile = CalculateSkillRatingQuartile(Settings.skillRatingQuartile, null, 0.5);
            if (Settings.skillRatingUnknownDifficultyMultiplier > 0) quartile *= Settings.skillRatingUnknownDifficultyMultiplier;
        }
        else if (beatmapTemplate != null && Settings.skillRatingUnplayedSongMultiplier > 0
            && userBeatmaps.GetOwnedBeatmap(beatmapTemplate) is not { PlayedCount: > 0, HighestScore: not null })
            quartile *= Settings.skillRatingUnplayedSongMultiplier;
        return (int)(quartile * 1000);
    }

    /// <summary>Sets a skill rating for tests. A value that isn't between 0 and 1 removes it.</summary>
    public void Cmd_Cheat_SetSongLeaderboardEventSkillRatingOverride(int songDifficultyInt, int skill3dp)
    {
        if (songConfig.GetSongDifficultyById((uint)songDifficultyInt) is not { } difficulty) return;
        var cheats = userDebugData.Data.leaderboardSkillRatingCheats;
        if (skill3dp is < 0 or > 1000) cheats.RemoveAll(cheat => cheat.Difficulty_id == difficulty.id);
        else if (FindOverride(difficulty) is { } cheat) cheat.Value = skill3dp / 1000f;
        else cheats.Add(new(userDebugData.Data.Root) { Difficulty = difficulty, Value = skill3dp / 1000f });
    }

    DifficultyAndFloat? FindOverride(SongDifficulty? difficulty) =>
        difficulty == null ? null : userDebugData.Data.leaderboardSkillRatingCheats.Find(cheat => cheat.Difficulty_id == difficulty.id);

    static bool HasDifficulty(BeatmapTO owned, SongDifficulty? difficulty) =>
        difficulty == null || owned.template.GetDifficulty()?.id == difficulty.id;
}
