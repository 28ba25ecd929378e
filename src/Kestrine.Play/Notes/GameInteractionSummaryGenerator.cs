/*
 * Collects values for each note in one shared instance and writes them as a comma-separated file.
 * The expected order is RefreshGenerator to start afresh, Setup to name the beatmap,
 * RecordInteractionData for the notes, then OutputData.
 */
using System.Globalization;

namespace Kestrine.Play.Notes;

/// <summary>
/// Writes a table of the times at which each note of a chart can be hit, for authors who tune charts. Does nothing unless a developer sets
/// GenerateSummary.
/// </summary>
public sealed class GameInteractionSummaryGenerator
{
    const string Channel = "Game";

    /// <summary>The heading of each column, and the key of the values in this column.</summary>
    static readonly (string Heading, string Key)[] columns =
    [
        ("InteractionId", "Interaction ID"), ("Time Between Appear And Perfect", "Time Between Appear And Perfect"),
        ("Tap Windows after MaxHitTimeOffsetMultipliers", "Time For Scoring Area After MaxHitTimeOffsetMultiplier"),
        ("Perfect+ Tap Time", "Perfect+ Tap Time"), ("Perfect Tap Time", "Perfect Tap Time"), ("Great Tap Time", "Great Tap Time"),
        ("Good Tap Time", "Good Tap Time"),
    ];

    static GameInteractionSummaryGenerator instance = new();

    readonly Dictionary<string, string> data = [];
    /// <summary>
    /// The outer key is the note's id, the inner key is the Key of a column.
    /// </summary>
    readonly Dictionary<int, Dictionary<string, string>> dataOfInteractions = [];
    BeatmapTemplate? beatmap;
    BeatmapOverrideTemplate? beatmapOverride;

    public static bool GenerateSummary { get; set; }
    /// <summary>
    /// A sibling of the data folder. The trailing separator has to go first, since GetDirectoryName
    /// would otherwise only strip it and return the data folder itself.
    /// </summary>
    static string Folder =>
        Path.Combine(Path.GetDirectoryName(Path.TrimEndingDirectorySeparator(Engine.Platform.DataFolder))!, "InteractionData");

    public static void RefreshGenerator()
    {
        // Replacing the instance drops the beatmap and all recorded values. Otherwise the values
        // of an earlier run would stay, because TryAdd doesn't overwrite.
        if (GenerateSummary) instance = new();
    }

    public static void Setup(BeatmapTemplate? beatmap, BeatmapOverrideTemplate? beatmapOverride)
    {
        if (!GenerateSummary) return;
        RecordData("Beatmap Id", beatmap?.id.ToString(CultureInfo.InvariantCulture) ?? "");
        instance.beatmap = beatmap;
        instance.beatmapOverride = beatmapOverride;
    }

    public static void RecordInteractionData(InteractionInfo info, string key, double value)
    {
        if (!GenerateSummary) return;
        if (!instance.dataOfInteractions.TryGetValue(info.Id, out var entries)) instance.dataOfInteractions[info.Id] = entries = [];
        // The first value for a key is kept, and a second one only causes a warning. The invariant
        // culture writes 1.5 rather than 1,5, which would split into two columns.
        if (!entries.TryAdd(key, value.ToString(CultureInfo.InvariantCulture)))
            Logger.WarnCh(Channel, "GameInteraction", info.Id, "already contains Data for key", key);
    }

    public static void RecordData(string key, string value)
    {
        if (GenerateSummary && !instance.data.TryAdd(key, value)) Logger.WarnCh(Channel, "Data already contains Data for key", key);
    }

    public static void OutputData()
    {
        // FileName relies on this check, as it uses the beatmap without testing for null.
        if (!GenerateSummary || instance.beatmap == null) return;
        Directory.CreateDirectory(Folder);
        var path = Path.Combine(Folder, instance.FileName);
        File.WriteAllText(path, instance.CreateTable());
        Logger.LogCh(Channel, "Written beatmap info to", path);
    }

    string FileName
    {
        get
        {
            // For example 12_Song_Hard_NULL-OVERRIDE.csv. Without a difficulty its part is empty,
            // but the underscores remain.
            var name = $"{beatmap!.id}_{beatmap.idLabel}_{beatmap.GetDifficulty()?.idLabel}_{beatmapOverride?.id ?? "NULL-OVERRIDE"}.csv";
            // A beatmap's label may contain characters that aren't allowed in file names.
            return string.Join('-', name.Split(Path.GetInvalidFileNameChars()));
        }
    }

    string CreateTable()
    {
        List<string> lines = [string.Join(',', columns.Select(static column => column.Heading))];
        // Rows run from id 0 up to the first id without data, so ids must be consecutive: with 0,
        // 1 and 3, only 0 and 1 are written. A value that wasn't recorded leaves an empty cell.
        for (var id = 0; dataOfInteractions.TryGetValue(id, out var entries); id++)
            lines.Add(string.Join(',', columns.Select(column => entries.GetValueOrDefault(column.Key))));
        return string.Join('\n', lines) + '\n';
    }
}
