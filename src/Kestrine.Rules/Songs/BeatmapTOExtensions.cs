/*
 * Reads results, picker settings and campaign data, with a fixed answer where something is
 * missing. The result readers accept null and fall back to 0 or null, so callers needn't test for
 * a record first. The three classes don't depend on each other.
 */
namespace Kestrine.Rules.Songs;

/// <summary>The player's results on a song. For a song that they don't own, the results are empty.</summary>
public static class BeatmapTOExtensions
{
    public static int GetGradeRank(this BeatmapTO? owned) => owned?.HighestGrade?.rank ?? 0;
    /// <summary>
    /// Without a grade the rank is 0, so only grades with a rank above 0 count as not achieved.
    /// </summary>
    public static bool HasAlreadyAchievedGrade(this BeatmapTO? owned, Grade grade) => owned.GetGradeRank() >= grade.rank;
    public static int GetTotalStarsAchieved(this BeatmapTO? owned) => owned?.HighestGrade?.starsForAchievingGrade ?? 0;
    public static BeatmapScore? GetHighestScoreOrDefault(this BeatmapTO? owned) => owned?.HighestScore;

    public static int GetGradeCount(this IEnumerable<GradeCountTO>? gradeCounts, Grade? grade) =>
        grade == null ? 0 : gradeCounts?.FirstOrDefault(entry => entry.grade_id == grade.id)?.count ?? 0;
}

public static class BeatmapPickerTemplateExtensions
{
    /// <summary>
    /// A group without modes accepts every difficulty, but a picker without groups accepts none.
    /// </summary>
    public static bool CanDifficultyBeSelected(this BeatmapPickerTemplate picker, SongDifficulty difficulty) =>
        picker.SelectionGroups.Exists(group => group.DifficultyModes.Length == 0 || group.DifficultyModes_id.Contains(difficulty.id));
}

public static class LocalisedCampaignDataTOExtensions
{
    public static string DebugString(this LocalisedCampaignDataTO? data)
    {
        if (data == null) return "[NULL]";
        // An id followed by (NULL) means that an id is stored but its campaign wasn't found.
        var campaign = data.localisedCampaign?.id
            ?? (string.IsNullOrEmpty(data.localisedCampaign_id) ? "NULL" : data.localisedCampaign_id + " (NULL)");
        return $"[BaseLocation:{Name(data.baseLocation)} ActiveLocation:{Name(data.activeLocation)} Campaign:{campaign}]";

        static string Name(string location) => location == "" ? "EMPTY" : location;
    }
}
