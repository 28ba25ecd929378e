using static Kestrine.Rules.Boxes.SongSelectionWeightingUtils;

namespace Kestrine.Screens.Shuffle;

/// <summary>
/// Chooses the player's next song at random. There are several configured pickers, and each has its own conditions for songs.
/// </summary>
public sealed class ShufflePlayPickers
{
    /// <summary>The player's average scores in each difficulty.</summary>
    readonly record struct PlayerData(int AverageNormalScore, int AverageHardScore, int AverageExtremeScore);

    [Inject] readonly ShufflePlayModel model = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;
    [Inject] readonly UserFriendBrags userFriendBrags = null!;
    [Inject] readonly SkillRatingCalculator skillRatingCalculator = null!;

    /// <summary>
    /// Chooses a picker by its weight, and then one of the songs that fulfil its conditions. If there is no such song, tries the other
    /// pickers.
    /// </summary>
    public BeatmapTO? Pick(MorvicRandom random)
    {
        var active = gameConfig.ShufflePlaySettings.BeatmapPickers.FindAll(picker => requirements.IsRequirementsMet(picker.Requirement));
        if (active.Count == 0) Logger.WarnCh("ShufflePlay", "No valid shuffle play beatmap pickers!");

        var comparesScores = active.Exists(static picker => picker.AverageScoreRequirementComparer != ComparisonOperator.None);
        var player = comparesScores ? GetPlayerData() : default;
        var before = model.NextBeatmaps.LastOrDefault() ?? model.CurrentBeatmap;

        // Pickers with a weight of 0 are tried last.
        while ((WeightedRandoms.ChooseFromWeight(active, static picker => picker.Weight, random) ?? active.FirstOrDefault()) is { } picker)
        {
            var candidates = userBeatmaps.Songs.FindAll(owned => Passes(picker, owned, player));
            // Other charts of the previous song are avoided if possible, since it would seem as if the same song came again.
            if (candidates.FindAll(owned => !AreEditionsOfOneSong(owned.template, before?.template)) is { Count: > 0 } others)
                candidates = others;
            if (ChooseWeightedTemplate(candidates, WeightedSelectionType.easyQueue, random) is { } chosen) return chosen;
            active.Remove(picker);
        }
        return null;
    }

    public static bool AreEditionsOfOneSong(BeatmapTemplate? a, BeatmapTemplate? b) =>
        a?.Song?.SongMeta is { } meta && meta == b?.Song?.SongMeta;

    PlayerData GetPlayerData()
    {
        var difficulties = gameConfig.CommonDefines;
        return new(GetAverage(difficulties.NormalDifficulty), GetAverage(difficulties.HardDifficulty),
            GetAverage(difficulties.ExtremeDifficulty));
    }

    int GetAverage(SongDifficulty? difficulty) =>
        skillRatingCalculator.CalculateSkillRatingWithBeatmaps(userBeatmaps.Songs, difficulty).Score?.absoluteScore ?? 0;

    bool Passes(ShufflePlayBeatmapPickerDefinition picker, BeatmapTO owned, PlayerData player)
    {
        var beatmap = owned.template;
        // The current song has to be checked separately: if the player has only few songs, it may not be among the recently seen ones.
        if (beatmap.IsTutorial() || owned == model.CurrentBeatmap || model.RecentlySeenBeatmaps.Contains(owned)) return false;
        if (picker.PickDeluxeIfAvailable && userBeatmaps.IsOwned(deluxeBeatmaps.GetDeluxeVersion(beatmap))) return false;
        if (picker.MustBeLiked && !likedBeatmapsSystem.IsLikedBeatmap(beatmap)) return false;
        if (picker.MustHaveUnbeatenBrag && userFriendBrags.GetForSong(beatmap).Count == 0) return false;
        return Passes(picker.StarRequirementComparer, owned.GetTotalStarsAchieved(), picker.StarRequirementValue)
            && Passes(picker.GradeRankRequirementComparer, owned.GetGradeRank(), picker.GradeRankRequirementValue?.rank ?? 0)
            && Passes(picker.AverageScoreRequirementComparer, owned.HighestScore?.absoluteScore ?? 0,
                (int)(picker.AverageScoreRequirementPercentage * GetAverage(beatmap, player)));
    }

    static bool Passes(ComparisonOperator comparer, int value, int required) =>
        comparer == ComparisonOperator.None || ComparisonUtils.Compare(comparer, value, required);

    int GetAverage(BeatmapTemplate? beatmap, PlayerData player)
    {
        var difficulty = beatmap.GetDifficulty();
        return difficulty == gameConfig.CommonDefines.HardDifficulty ? player.AverageHardScore
            : difficulty == gameConfig.CommonDefines.ExtremeDifficulty ? player.AverageExtremeScore
            : player.AverageNormalScore;
    }
}
