/*
 * Collects beatmaps and, as each one is added, records the ids of its song and variant, so that a
 * caller can ask afterwards which rows to keep. PopulateWithAllBeatmapsInGame and
 * AddBeatmapUsageDetails both go through AddBeatmap, which updates these sets along with the base
 * class. Reasons are recorded only after EnableUsage, so it has to run before the beatmaps are
 * added.
 */
namespace Kestrine.Baker.Stripping;

/// <summary>The reason why a build keeps a beatmap.</summary>
public sealed record UsageDetails(BeatmapTemplate Beatmap, string Usage);

/// <summary>
/// The beatmaps that a build keeps, with the songs and charts that they need. Also lists the reasons for keeping them, if the caller wants
/// them.
/// </summary>
public sealed class ClientBeatmapUsageData : BeatmapUsageData
{
    readonly List<SongTemplate> songs = [];
    readonly HashSet<uint> songIds = [];
    readonly HashSet<uint> variants = [];
    /// <summary>
    /// Null means that no reasons are wanted, unlike an empty list.
    /// </summary>
    List<UsageDetails>? usage;

    public IReadOnlyList<SongTemplate> Songs => songs;
    public IReadOnlyList<UsageDetails>? BeatmapUsage => usage;
    public bool WantsUsage => usage != null;

    public static ClientBeatmapUsageData CreateWithUsage()
    {
        ClientBeatmapUsageData data = new();
        data.EnableUsage();
        return data;
    }

    public void EnableUsage() => usage ??= [];

    public override void AddBeatmap(BeatmapTemplate? beatmap)
    {
        base.AddBeatmap(beatmap);
        if (beatmap?.BeatmapVariantReference is { } variant)
            variants.Add(variant.id);
        // HashSet.Add returns false for a known id, so two charts of song 7 list it once.
        if (beatmap?.Song is { } song && songIds.Add(song.id))
            songs.Add(song);
    }

    /// <summary>
    /// Without a list of reasons this returns before AddBeatmap, so the beatmap isn't kept either.
    /// Callers test WantsUsage first, as PopulateWithAllBeatmapsInGame does.
    /// </summary>
    public void AddBeatmapUsageDetails(BeatmapTemplate beatmap, string details)
    {
        if (usage == null) return;
        AddBeatmap(beatmap);
        usage.Add(new(beatmap, details));
    }

    public ClientBeatmapUsageData PopulateWithAllBeatmapsInGame(GameConfig gameConfig, SongConfig songConfig)
    {
        foreach (var beatmap in TesselModelGameConfigExtensions.GetAllBeatmapsInGameEnumerable(gameConfig, songConfig))
            if (WantsUsage) AddBeatmapUsageDetails(beatmap, beatmap.availability.ToString());
            else AddBeatmap(beatmap);
        return this;
    }

    public bool HasSong(SongTemplate? song) => song != null && HasSongId(song.id);

    public bool HasSongId(uint id) => songIds.Contains(id);

    public bool HasBeatmapVariant(BeatmapVariant? variant) => variant != null && HasBeatmapVariantId(variant.id);

    public bool HasBeatmapVariantId(uint id) => variants.Contains(id);
}
