namespace Kestrine.Baker;

/// <summary>
/// A chart's new version takes away every player's results on it, with their stars. So the version is raised only when the chart's notes
/// have changed, and never lowered. Each line of charts.txt has a shipped chart, its version and a checksum of its notes.
/// </summary>
static class ChartVersions
{
    public static void Check(ContentSet content)
    {
        ShippedLines list = new(content, "charts.txt", words: 3);
        var shipped = list.IndexBy(
            static line => line.Words[0],
            line => Array.Exists(
                content.Songs.BeatmapVariants, chart => $"{chart.idLabel} {chart.Version}" == $"{line.Words[0]} {line.Words[1]}"))
            .ToDictionary(static line => line.Key, static line => (Version: int.Parse(line.Value.Words[1]), Notes: line.Value.Words[2]));

        // A chart's name begins with the name of its song's folder, so a wrong name is reported for the song.
        list.CheckNames(content.Songs.BeatmapVariants.Select(static chart => ((TesselItem)chart.Song!, chart.idLabel)));

        var isNew = false;
        foreach (var chart in content.Songs.BeatmapVariants)
        {
            if (chart.InteractionsReference is not { } interactions) continue;
            var version = chart.Version;
            var notes = Convert.ToHexString(System.IO.Hashing.Crc32.Hash(interactions.ToBytes()));
            if (!shipped.TryGetValue(chart.idLabel, out var before) || version > before.Version && notes != before.Notes)
            {
                shipped[chart.idLabel] = (version, notes);
                isNew = true;
            }
            else if (version > before.Version)
                content.Error(
                    chart, $"{chart.idLabel} has the notes of version {before.Version} still:"
                        + " another version would only take away what players have reached");
            else if (version < before.Version)
                content.Error(chart, $"{chart.idLabel} was shipped as version {before.Version}, so it can't be {version}");
        }

        if (isNew)
            list.Replace(shipped.OrderBy(chart => chart.Key, StringComparer.Ordinal)
                .Select(chart => $"{chart.Key} {chart.Value.Version} {chart.Value.Notes}"));
    }
}
