/*
 * Gives null-tolerant access to beatmap data, so callers can chain reads without checking for a
 * beatmap or a variant first. Variant values go through GetBeatmapVariant, and the array getters
 * pass its result on to the extensions of BeatmapVariant, which turn null into empty arrays. The
 * availability checks read the beatmap itself and don't need a variant. The remaining methods look
 * up configuration rows by the id of a difficulty or tag, or collect rewards in a caller's list.
 */
namespace Kestrine.Rules.Songs;

/// <summary>Reads the data of a beatmap's current variant. Without a variant, default values are returned.</summary>
public static partial class BeatmapTemplateExtensions
{
    public static BeatmapVariant? GetBeatmapVariant(this BeatmapTemplate? beatmap) => beatmap?.BeatmapVariantReference;
    public static SongDifficulty? GetDifficulty(this BeatmapTemplate? beatmap) => beatmap.GetBeatmapVariant()?.Difficulty;
    public static int GetVersion(this BeatmapTemplate? beatmap) => beatmap.GetBeatmapVariant()?.Version ?? 0;
    public static int GetMaxScore(this BeatmapTemplate? beatmap) => beatmap.GetBeatmapVariant()?.MaxScore ?? 0;
    public static int GetNumStars(this BeatmapTemplate? beatmap) => beatmap.GetBeatmapVariant()?.NumStars ?? 0;
    public static int GetMaxNumLanes(this BeatmapTemplate? beatmap) => beatmap.GetBeatmapVariant()?.MaxNumLanes ?? 0;
    /// <summary>
    /// A missing beatmap or variant counts as Regular, so a Regular result doesn't prove that a
    /// variant exists. Test GetBeatmapVariant as well where that matters.
    /// </summary>
    public static BeatmapVariantType GetBeatmapType(this BeatmapTemplate? beatmap) =>
        beatmap.GetBeatmapVariant()?.BeatmapType ?? BeatmapVariantType.Regular;
    public static BeatmapInteractionsTemplate? GetInteractionsReference(this BeatmapTemplate? beatmap) =>
        beatmap.GetBeatmapVariant()?.InteractionsReference;

    public static bool GetIsComplete(this BeatmapTemplate? beatmap) => beatmap.GetBeatmapVariant()?.IsComplete ?? false;
    public static VantorAsset? GetInteractionsAsset(this BeatmapTemplate? beatmap) => beatmap.GetBeatmapVariant()?.InteractionsAsset;
    public static string GetDescription(this BeatmapTemplate? beatmap) => beatmap.GetBeatmapVariant()?.Description ?? "";

    /// <summary>
    /// Calling this on a null variant is fine, because an extension method receives the null as its
    /// argument and returns an empty array.
    /// </summary>
    public static InteractionData[] GetInteractionData(this BeatmapTemplate? beatmap) => beatmap.GetBeatmapVariant().GetInteractionData();
    public static BeatmapStar[] GetStars(this BeatmapTemplate? beatmap) => beatmap.GetBeatmapVariant().GetStars();
    public static BeatmapMaxHitTimeOffsetMultiplier[] GetMaxHitTimeOffsetMultipliers(this BeatmapTemplate? beatmap) =>
        beatmap.GetBeatmapVariant().GetMaxHitTimeOffsetMultipliers();
    public static BeatmapNumBeatsInHeightMultiplier[] GetNumBeatsInHeightModifiers(this BeatmapTemplate? beatmap) =>
        beatmap.GetBeatmapVariant().GetNumBeatsInHeightModifiers();
    public static BeatmapVisualImpactBeatTemplate[] GetVisualImpacts(this BeatmapTemplate? beatmap) =>
        beatmap.GetBeatmapVariant().GetVisualImpacts();

    public static bool IsNotAvailable(this BeatmapTemplate? beatmap) => beatmap?.availability == BeatmapAvailability.NotAvailable;
    public static bool IsInCampaign(this BeatmapTemplate? beatmap) => beatmap?.availability == BeatmapAvailability.InCampaign;
    /// <summary>
    /// ComingSoon counts as outside the campaign too, so such a beatmap passes both this check and
    /// IsComingSoon. A null beatmap passes neither, since its availability compares as null.
    /// </summary>
    public static bool IsOutsideCampaign(this BeatmapTemplate? beatmap) =>
        beatmap?.availability is BeatmapAvailability.OutsideCampaign or BeatmapAvailability.ComingSoon;
    public static bool IsTutorial(this BeatmapTemplate? beatmap) => beatmap?.availability == BeatmapAvailability.Tutorial;
    public static bool IsCalibration(this BeatmapTemplate? beatmap) => beatmap?.availability == BeatmapAvailability.Calibration;
    public static bool IsComingSoon(this BeatmapTemplate? beatmap) => beatmap?.availability == BeatmapAvailability.ComingSoon;
    public static bool IsApproved(this BeatmapTemplate? beatmap) => TesselModelGameConfigExtensions.IsApproved(beatmap?.Song);

    /// <summary>
    /// Missing feature flags count as enabled. Only flags that are present and have
    /// DeluxeModeEnabled off turn a Promode beatmap down.
    /// </summary>
    public static bool TestIsProMode(this BeatmapTemplate? beatmap, FeatureFlags? featureFlags) =>
        beatmap.GetBeatmapType() == BeatmapVariantType.Promode && (featureFlags == null || featureFlags.DeluxeModeEnabled);

    public static SongDifficultyGameTemplate? GetGameDifficultyTemplate(this BeatmapTemplate? beatmap) =>
        beatmap.GetDifficulty().GetGameDifficultyTemplate();

    /// <summary>
    /// The configuration is reached through the difficulty's own database, so no GameConfig has to
    /// be passed in. The result is null if no row has the difficulty's id.
    /// </summary>
    public static SongDifficultyGameTemplate? GetGameDifficultyTemplate(this SongDifficulty? difficulty) =>
        difficulty == null ? null : Array.Find(difficulty.GetDb<GameConfig>().SongDifficulty, row => row.difficultyTag_id == difficulty.id);

    /// <summary>The genre that the tag names. Null for other tags.</summary>
    public static SongGenreTemplate? GetGenreTemplate(this SongTag? songTag, GameConfig gameConfig) =>
        songTag == null ? null : Array.Find(gameConfig.SongGenres, genre => genre.GenreTag?.id == songTag.id);

    /// <summary>
    /// Takes the first row that lists the difficulty. The result is null without a difficulty,
    /// without visuals or without a matching row, so callers need a default of their own.
    /// </summary>
    public static RhythmGameVisualStreakTemplate[]? GetRhythmGameVisualStreakTemplate(
        this BeatmapTemplate? beatmap, RhythmGameVisualTemplate? visuals) =>
        beatmap.GetDifficulty() is not { } difficulty ? null
        : visuals?.streakDataForDifficulties.FirstOrDefault(row => row.difficulties_id.Contains(difficulty.id))?.streakData;

    /// <summary>The milestones for the beatmap's difficulty. If it isn't configured, those of the first difficulty are used.</summary>
    public static ScoringStarMilestone[]? GetStarMilestonesForDifficulty(this BeatmapTemplate? beatmap, GameConfig gameConfig)
    {
        var rows = gameConfig.TopOfFunnelConfig.StarMilestones;
        // The fallback below reads the first row, so an empty table has to end here.
        if (beatmap == null || rows.Length == 0) return null;
        // This stays null for a beatmap without a difficulty. It then matches a row that has no
        // difficulty either, or else falls back to the first row.
        var difficulty = beatmap.GetDifficulty()?.id;
        return (rows.FirstOrDefault(row => row.Difficulty?.id == difficulty) ?? rows[0]).ScoringStarMilestones;
    }

    /// <param name="collate">Whether to combine similar rewards into one entry.</param>
    public static void AddToWrappers(this BaseRewardTemplate reward, List<RewardTemplateWrapper> wrappers, bool collate)
    {
        // TryAddToCount changes the wrapper that accepts the reward, and Exists stops at that one,
        // so a reward is counted once. Without collate no wrapper is asked, and the reward gets an
        // entry of its own.
        if (!collate || !wrappers.Exists(wrapper => wrapper.TryAddToCount(reward))) wrappers.Add(RewardTemplateWrapper.Create(reward));
    }
}
