namespace Kestrine.Model.Songs;

/// <summary>Selects the songs and beatmaps that this build of the game contains.</summary>
public static class TesselModelGameConfigExtensions
{
    public static bool IsApproved(SongTemplate? song) => song?.LegalState == LegalState.Approved;

    /// <summary>Whether an item belongs to the given edition of the game. If the edition is null, true for every item.</summary>
    public static bool Matches(GameSKU? gameSku, uint? skuIdOfItem) => gameSku is null || skuIdOfItem == gameSku.id;

    public static IEnumerable<BeatmapTemplate> GetAllBeatmapsInGameEnumerable(GameConfig gameConfig, SongConfig songConfig) =>
        Approved(
            gameConfig, songConfig,
            beatmap => beatmap.availability is not (BeatmapAvailability.NotAvailable or BeatmapAvailability.Calibration));

    /// <summary>Returns the beatmaps with which players calibrate the sound delay of their device.</summary>
    public static IEnumerable<BeatmapTemplate> GetAllCalibrationBeatmaps(GameConfig gameConfig, SongConfig songConfig) =>
        Approved(gameConfig, songConfig, beatmap => beatmap.availability == BeatmapAvailability.Calibration);

    public static BeatmapUsageData GetAllBeatmapsInGame(GameConfig gameConfig, SongConfig songConfig)
    {
        var usage = new BeatmapUsageData();
        foreach (var beatmap in GetAllBeatmapsInGameEnumerable(gameConfig, songConfig))
            usage.AddBeatmap(beatmap);
        return usage;
    }

    static IEnumerable<BeatmapTemplate> Approved(GameConfig gameConfig, SongConfig songConfig, Func<BeatmapTemplate, bool> isWanted)
    {
        var edition = gameConfig.SongConfigSettings.gameSku;
        return songConfig.Beatmaps.Where(beatmap =>
            isWanted(beatmap) && beatmap.Song is { } song && IsApproved(song) && Matches(edition, song.sku_id));
    }
}
