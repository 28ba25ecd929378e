/*
 * Changes the data of a beatmap in place. Availability belongs to the beatmap itself; the other
 * values belong to its variant, which Edit looks up and hands to the lambda of each setter. A call
 * that finds nothing to change ends without an error, so a caller who needs to know must check
 * beforehand.
 */
namespace Kestrine.Rules.Songs;

// For tools that create and check charts. If a beatmap has no variant, only its availability can be changed.
public static partial class BeatmapTemplateExtensions
{
    public static void SetAvailability(this BeatmapTemplate? beatmap, BeatmapAvailability availability)
    {
        if (beatmap != null) beatmap.availability = availability;
    }

    public static void SetDifficulty(this BeatmapTemplate? beatmap, SongDifficulty? difficulty) =>
        beatmap.Edit(variant => variant.Difficulty = difficulty);
    public static void SetVersion(this BeatmapTemplate? beatmap, int version) => beatmap.Edit(variant => variant.Version = version);
    public static void SetMaxScore(this BeatmapTemplate? beatmap, int maxScore) => beatmap.Edit(variant => variant.MaxScore = maxScore);
    public static void SetNumStars(this BeatmapTemplate? beatmap, int numStars) => beatmap.Edit(variant => variant.NumStars = numStars);
    public static void SetIsComplete(this BeatmapTemplate? beatmap, bool isComplete) =>
        beatmap.Edit(variant => variant.IsComplete = isComplete);
    public static void SetDescription(this BeatmapTemplate? beatmap, string description) =>
        beatmap.Edit(variant => variant.Description = description);
    /// <summary>
    /// Null takes the chart away from the variant.
    /// </summary>
    public static void SetInteractionsReference(this BeatmapTemplate? beatmap, BeatmapInteractionsTemplate? chart) =>
        beatmap.Edit(variant => variant.InteractionsReference = chart);

    /// <summary>
    /// The setters for variant data all go through here, so the test for a missing variant is
    /// needed only once.
    /// </summary>
    static void Edit(this BeatmapTemplate? beatmap, Action<BeatmapVariant> edit)
    {
        if (beatmap.GetBeatmapVariant() is { } variant) edit(variant);
    }
}
