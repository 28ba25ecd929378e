/*
 * Replaces the row arrays of the databases under one root with shorter ones. Process starts Strip
 * when the GameConfig arrives and the environment variable parses as true. Strip first collects
 * the beatmaps to keep in a ClientBeatmapUsageData, then cuts the songs, and only then the metas,
 * artists and music kit data, since those filters read the songs that are left. StripTexts follows
 * these cuts because it looks for references in what remains.
 */
using System.Text.RegularExpressions;

namespace Kestrine.Baker.Stripping;

/// <summary>
/// Cuts the databases down to what a build may show: songs of its edition that are approved for release, and the texts that they need.
/// Runs only where the environment asks for it.
/// </summary>
public sealed partial class KestrineContentStripper : ITesselDatabaseProcessor
{
    const string Switch = "STRIPPING_ENABLED";

    /// <summary>Ids of texts that are generated in large numbers. They are removed when nothing refers to them any more.</summary>
    static readonly Regex[] generatedTexts = [LoadingTips(), TriviaTips(), Ostrel()];

    /// <summary>
    /// An unset variable or a value such as "1" doesn't parse and counts as off, while "true" works
    /// in upper or lower case.
    /// </summary>
    public static bool HasStrippingEnabledEnvironmentVariable() =>
        bool.TryParse(Environment.GetEnvironmentVariable(Switch), out var enabled) && enabled;

    /// <summary>Does nothing until it gets the <see cref="GameConfig"/>. Then it strips all databases with the same root.</summary>
    public void Process(TesselDatabase? database)
    {
        if (database is not GameConfig) return;
        if (HasStrippingEnabledEnvironmentVariable()) Strip(database.Root);
        else Log($"Skipped stripping because Environment variable {Switch} says '{Environment.GetEnvironmentVariable(Switch)}'.");
    }

    /// <summary>
    /// Needs a GameConfig and a SongConfig under the root. MusicKitConfig and LangConfig may be
    /// missing, and their steps are then skipped.
    /// </summary>
    public static void Strip(TesselRoot root)
    {
        Log("Performing content strip...");
        var game = root.GetDb<GameConfig>()!;
        var songs = root.GetDb<SongConfig>()!;
        var edition = game.SongConfigSettings.gameSku;

        var usage = ClientBeatmapUsageData.CreateWithUsage().PopulateWithAllBeatmapsInGame(game, songs);
        // Without a maxVisibleRank all milestones stay. The limit is inclusive: if that rank needs
        // 50 stars, a milestone at 50 stays and one at 51 goes.
        if (game.StarMilestoneConfig.maxVisibleRank is { } last)
            game.StarMilestones = Keep(
                game.StarMilestones, milestone => milestone.starsRequired <= last.starsRequired,
                milestone => $"StarMilestone [{milestone.id}]");
        // These have to be added before the cuts below, which ask usage what to keep.
        foreach (var beatmap in TesselModelGameConfigExtensions.GetAllCalibrationBeatmaps(game, songs))
            usage.AddBeatmap(beatmap);

        // Keep returns a new array, so this still holds the full list when StripTexts compares it
        // with the songs that are left.
        var before = songs.Songs;
        songs.GameSKUs = Keep(
            songs.GameSKUs, sku => TesselModelGameConfigExtensions.Matches(edition, sku.id), sku => $"Sku [{sku.id}] {sku.idLabel}");
        songs.SongTags = Keep(
            songs.SongTags, tag => TesselModelGameConfigExtensions.Matches(edition, tag.sku_id),
            tag => $"SongTag [{tag.id}] {tag.idLabel}");
        songs.Songs = Keep(songs.Songs, usage.HasSong, song => $"Song [{song.id}] {song.idLabel}");
        songs.Beatmaps = Keep(songs.Beatmaps, usage.HasBeatmap, beatmap => $"Beatmap [{beatmap.id}] {beatmap.idLabel}");
        songs.BeatmapVariants = Keep(
            songs.BeatmapVariants, usage.HasBeatmapVariant, variant => $"BeatmapVariant [{variant.id}] {variant.idLabel}");
        songs.SongMetas = Keep(
            songs.SongMetas, meta => songs.Songs.Any(song => song.SongMeta == meta), meta => $"SongMeta [{meta.id}] {meta.idLabel}");
        songs.SongArtists = Keep(
            songs.SongArtists, artist => songs.Songs.Any(song => song.artist == artist), artist => $"SongArtist [{artist.id}]");
        if (root.GetDb<MusicKitConfig>() is { } catalogue)
            catalogue.SongData = Keep(
                catalogue.SongData, data => songs.Songs.Any(song => song.MusicKitData == data), data => $"MusicKitData [{data.id}]");
        StripTexts(root, before, songs);

        foreach (var song in songs.Songs)
            song.LegalAttribution = "";
        foreach (var group in songs.BanGroups)
            group.comment = "";
    }

    static void StripTexts(TesselRoot root, SongTemplate[] songsBefore, SongConfig songs)
    {
        if (root.GetDb<LangConfig>() is not { } texts)
        {
            Log("Lang config not loaded. skipping lang stripping.");
            return;
        }
        static IEnumerable<string> Titles(SongTemplate song) => [song.SongTitleLoc_id, song.SongArtistLoc_id];
        // Titles and artists that a remaining song has, too, must stay.
        var gone = songsBefore.Except(songs.Songs).SelectMany(Titles).Except(songs.Songs.SelectMany(Titles)).ToHashSet();

        // LangConfig is left out of the walk because it holds the texts themselves, so each would
        // count as used. References from BeatmapsConfig don't count either.
        var used = new HashSet<string>();
        foreach (var database in root.GetDbs().Where(database => database is not (LangConfig or BeatmapsConfig)))
            TesselVisitor.VisitAllObjects(database, record =>
            {
                if (record is Translation translation)
                    used.Add(translation.id);
            });
        // Being unused isn't enough: the id must also match a generated pattern, so other unused
        // texts stay.
        foreach (var text in texts.translations)
            if (!used.Contains(text.id) && generatedTexts.Any(pattern => pattern.IsMatch(text.id)))
                gone.Add(text.id);
        texts.translations = Keep(
            texts.translations, text => !gone.Contains(text.id), text => $"Lang [{text.id}]: {text.translations.FirstOrDefault()?.value}");
    }

    /// <summary>
    /// Returns the matching rows in their old order and leaves the input array untouched, so the
    /// caller has to assign the result.
    /// </summary>
    static T[] Keep<T>(T[] rows, Func<T, bool> shouldKeep, Func<T, string> name)
    {
        var kept = Array.FindAll(rows, row => shouldKeep(row));
        // Except works on sets, so equal rows are logged once, while the total below compares
        // lengths.
        foreach (var row in rows.Except(kept))
            Log($"Removed {typeof(T).Name}: {name(row)}");
        Log($"Removed {rows.Length - kept.Length} {typeof(T).FullName}");
        return kept;
    }

    static void Log(string text) => Console.WriteLine(text);

    /// <summary>
    /// Has no anchors, so it also matches inside a longer id. "LoadingTip-easy-12" matches, but
    /// "LoadingTip-easy" has no number and doesn't.
    /// </summary>
    [GeneratedRegex(@"(\w+-)?LoadingTip(-\w+)*-\d+")]
    private static partial Regex LoadingTips();

    [GeneratedRegex(@"(\w+-)?songArtist(-\w+)*-trivia-\d+")]
    private static partial Regex TriviaTips();

    /// <summary>
    /// Anchored at the start and blind to case: "Ostrel-4" matches, "my-ostrel-4" doesn't.
    /// </summary>
    [GeneratedRegex("(?i)^ostrel-.+")]
    private static partial Regex Ostrel();
}
