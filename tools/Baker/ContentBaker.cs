using System.Globalization;
using Kestrine.Baker.Checks;
using Kestrine.Baker.Stripping;
using Kestrine.Rules.Authoring;

namespace Kestrine.Baker;

/// <summary>Reads and checks everything in content/, and writes the databases to content/baked/.</summary>
public static class ContentBaker
{
    /// <param name="note">Called with each line of information for authors, such as the events of the next weeks.</param>
    /// <param name="today">The date that counts as today. Null for the real one.</param>
    public static IReadOnlyList<Finding> Bake(string folder, bool ship = false, Action<string>? note = null, DateTime? today = null)
    {
        // Dates are compared and printed as they stand in the content. With the system's own calendar, it could be the year 2570, as in
        // Thailand.
        var own = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        try
        {
            folder = Path.GetFullPath(folder);
            var content = Load(folder);

            RowIds.Check(content);
            ChartVersions.Check(content);
            if (!content.LacksFiles) new ShippedDates(content, today ?? DateTime.UtcNow).Check();
            ContentCheck.RunAll(content);

            if (!content.Findings.Any(finding => finding.IsError))
            {
                new KestrineContentStripper().Process(content.Game);
                Write(content, Path.Combine(folder, "baked"));
                SoundFiles.Write(content, Path.Combine(folder, "baked"));
                PictureFiles.Write(content, Path.Combine(folder, "baked"));
                FileList.Write(folder);
            }
            if (ship && !content.Findings.Any(static finding => finding.IsError))
                content.Shipping.ForEach(static write => write());

            content.Notes.ForEach(line => note?.Invoke(line));
            return content.Findings;
        }
        // A file couldn't be written: the disk is full, for example. This is reported as a finding, since a build would show only the exit
        // code of a crash. Sounds are written in parallel, so their errors are wrapped in an AggregateException.
        catch (Exception e) when ((e is AggregateException ? e.InnerException : e) is { } cause
            and (IOException or UnauthorizedAccessException))
        {
            return [new(folder, 1, 1, cause.Message)];
        }
        finally
        {
            CultureInfo.CurrentCulture = own;
        }
    }

    /// <summary>
    /// Reads all content into records. Mistakes in the notation are added to the findings, and everything that could be read is returned.
    /// </summary>
    public static ContentSet Load(string folder)
    {
        var content = new ContentSet(folder);
        foreach (var type in RecordSchema.Databases)
        {
            var database = (TesselDatabase)Activator.CreateInstance(type, content.Root)!;
            database.SetVersion("baked-" + AppRelease.Version);
            database.AddMissing();
        }

        var reader = new RecordReader(content);
        AssetFiles.Read(content, reader);
        TextFiles.Read(content, reader);
        SoundFiles.Read(content, reader);
        ReadConfig(content, reader);
        SongFiles.Read(content, reader);
        reader.Resolve();
        GenreCards.Add(content, reader);
        ShowRoadInReach(content);

        foreach (var variant in content.Songs.BeatmapVariants)
            if (variant is { InteractionsReference: { } chart, Difficulty: { } difficulty }
                && content.Game.TopOfFunnelConfig.StreakMilestones.Length > 0)
                variant.MaxScore = PerfectScore.Of(chart, difficulty, content.Game.TopOfFunnelConfig);

        SoundFiles.Connect(content);
        AssetFiles.Connect(content);
        return content;
    }

    /// <summary>
    /// Ends the star road at the last milestone that the library's stars can reach, given that no player gets the best grade in every song.
    /// </summary>
    static void ShowRoadInReach(ContentSet content)
    {
        const int starsPerSong = 4;
        // Deluxe charts aren't part of the campaign, but bring as many stars.
        var stars = starsPerSong * content.Songs.Beatmaps.Count(static beatmap => beatmap.availability == BeatmapAvailability.InCampaign
            || beatmap.BeatmapVariantReference?.BeatmapType == BeatmapVariantType.Promode);
        content.Game.StarMilestoneConfig.maxVisibleRank =
            content.Game.StarMilestones.Where(
                milestone => milestone.starsRequired <= stars).MaxBy(static milestone => milestone.starsRequired);
    }

    /// <summary>
    /// Reads a table from each file: config/GameConfig/Grades.xml has the table Grades of the database GameConfig. A file with the name of
    /// its database has the settings outside of tables.
    /// </summary>
    static void ReadConfig(ContentSet content, RecordReader reader)
    {
        var config = Path.Combine(content.Folder, "config");
        if (!Directory.Exists(config)) return;

        foreach (var file in Directory.EnumerateFiles(config, "*.xml", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            if (AuthoredXml.Load(content, file) is not { } root) continue;
            var name = Path.GetFileName(Path.GetDirectoryName(file))!;
            var database = content.Root.GetDbs().FirstOrDefault(database => database.GetType().Name == name);
            if (database is null)
                content.Add(Finding.At(root, $"{name} is no database"));
            else if (root.Name.LocalName != Path.GetFileNameWithoutExtension(file))
                content.Add(Finding.At(root, $"The file should be called after its element: {root.Name.LocalName}.xml"));
            else if (root.Name.LocalName == name)
                reader.ReadSettings(database, root);
            else if (!RecordSchema.Of(database.GetType()).TryGetValue(root.Name.LocalName, out var field))
                content.Add(Finding.At(root, $"{name} has no table or settings called {root.Name.LocalName}"));
            else
                reader.ReadDatabase(database, field, root);
        }
    }

    static void Write(ContentSet content, string folder)
    {
        foreach (var database in content.Root.GetDbs())
        {
            // Writes all fields: the game leaves some out of the files that it writes, but these files are the original.
            var output = new ProtoOutput { WriteAll = true };
            database.Write(output);
            BakedFile.Write(Path.Combine(folder, database.GetType().Name + ".bytes"), output.Written);
        }
    }
}
