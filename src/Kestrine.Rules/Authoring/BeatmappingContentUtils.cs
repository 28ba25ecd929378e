namespace Kestrine.Rules.Authoring;

/// <summary>Picks out the songs and charts that are still being worked on, and those that their author has finished.</summary>
public static class BeatmappingContentUtils
{
    public static bool IsSongNameForBeatmapping(string? name) =>
        name != null
        && (name.StartsWith("TST", StringComparison.InvariantCultureIgnoreCase)
            || name.StartsWith("MST", StringComparison.InvariantCultureIgnoreCase));

    public static bool IsSongWIP(SongTemplate? song) => song?.audioAsset != null && IsSongNameForBeatmapping(song.BibleId);

    public static List<SongTemplate> GetAllWIPSongs(SongConfig songConfig) => [.. songConfig.Songs.Where(IsSongWIP)];

    public static List<BeatmapTemplate> GetAllWIPBeatmaps(SongConfig songConfig) =>
        [.. songConfig.Beatmaps.Where(static beatmap => IsSongWIP(beatmap.Song))];

    /// <summary>Returns the configured debug list if there is one, and otherwise the variants of all unfinished songs.</summary>
    public static List<BeatmapVariant> GetAllWIPBeatmapVariants(SongConfig songConfig, GameConfig gameConfig) =>
        gameConfig.BeatmapConfig.BeatmapDebugList is { Count: > 0 } chosen ? [.. chosen]
        : [.. songConfig.BeatmapVariants.Where(variant => IsSongWIP(variant.Song))];

    public static List<BeatmapVariant> GetAllBeatmapperCompletedVariants(SongConfig songConfig) =>
        [.. songConfig.BeatmapVariants.Where(variant => variant.IsComplete)];

    public static List<BeatmapTemplate> GetAllBeatmapperCompletedBeatmaps(SongConfig songConfig) =>
        [.. songConfig.Beatmaps.Where(static beatmap => beatmap.GetIsComplete())];

    /// <summary>Returns the song of each finished chart. A song with several finished charts appears several times.</summary>
    public static List<SongTemplate> GetAllBeatmapperCompletedBeatmapSongs(SongConfig songConfig) =>
        [.. GetAllBeatmapperCompletedBeatmaps(songConfig).Select(static beatmap => beatmap.Song).OfType<SongTemplate>()];
}
