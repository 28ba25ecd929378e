/*
 * Sorts the game's beatmaps by how the ban group of their song applies to one location. The public
 * enumerables each pass a condition to Where, which works out the ban for each beatmap and tests
 * it, and ToUsage collects the same sequences into a BeatmapUsageData. In those conditions null
 * means that no ban applies.
 */
namespace Kestrine.Rules.Songs;

// Determines which songs can be played in which country. A banned song is either removed for good or only disabled.
public sealed partial class BeatmapWeightingProcessor
{
    public static IEnumerable<BeatmapTemplate> GetAllPlayableBeatmapsEnumerable(
        GameConfig gameConfig, SongConfig songConfig, string baseLocation) =>
        Where(gameConfig, songConfig, baseLocation, ban => ban == null);
    /// <summary>
    /// Null differs from FullRemoval too, so this keeps songs without a ban as well as disabled
    /// ones.
    /// </summary>
    public static IEnumerable<BeatmapTemplate> GetAllPlayableOrDisabledBeatmapsEnumerable(
        GameConfig gameConfig, SongConfig songConfig, string baseLocation) =>
        Where(gameConfig, songConfig, baseLocation, ban => ban != SongRemovalType.FullRemoval);
    public static IEnumerable<BeatmapTemplate> GetAllRemovedBeatmapsEnumerable(
        GameConfig gameConfig, SongConfig songConfig, string baseLocation) =>
        Where(gameConfig, songConfig, baseLocation, ban => ban == SongRemovalType.FullRemoval);
    public static IEnumerable<BeatmapTemplate> GetAllDisabledBeatmapsEnumerable(
        GameConfig gameConfig, SongConfig songConfig, string baseLocation) =>
        Where(gameConfig, songConfig, baseLocation, ban => ban == SongRemovalType.Disable);

    public static BeatmapUsageData GetAllPlayableBeatmaps(GameConfig gameConfig, SongConfig songConfig, string baseLocation) =>
        ToUsage(GetAllPlayableBeatmapsEnumerable(gameConfig, songConfig, baseLocation));
    public static BeatmapUsageData GetAllPlayableOrDisabledBeatmaps(GameConfig gameConfig, SongConfig songConfig, string baseLocation) =>
        ToUsage(GetAllPlayableOrDisabledBeatmapsEnumerable(gameConfig, songConfig, baseLocation));
    public static BeatmapUsageData GetAllRemovedBeatmaps(GameConfig gameConfig, SongConfig songConfig, string baseLocation) =>
        ToUsage(GetAllRemovedBeatmapsEnumerable(gameConfig, songConfig, baseLocation));
    public static BeatmapUsageData GetAllDisabledBeatmaps(GameConfig gameConfig, SongConfig songConfig, string baseLocation) =>
        ToUsage(GetAllDisabledBeatmapsEnumerable(gameConfig, songConfig, baseLocation));

    /// <summary>
    /// A blanket ban applies at every location, whatever the country list holds. A song without a
    /// group isn't banned.
    /// </summary>
    public static bool IsBanned(SongBanGroup? group, string baseLocation) =>
        group != null && (group.blanketBanned || group.bannedCountries_id.Contains(baseLocation));

    /// <summary>
    /// The group's removal type counts only if the group bans this location. A song in a group that
    /// bans other countries is therefore passed on as null, like a song without a group. The filter
    /// runs when the result is enumerated, and again for each enumeration.
    /// </summary>
    static IEnumerable<BeatmapTemplate> Where(
        GameConfig gameConfig, SongConfig songConfig, string baseLocation, Func<SongRemovalType?, bool> isWanted) =>
        TesselModelGameConfigExtensions.GetAllBeatmapsInGameEnumerable(gameConfig, songConfig)
            .Where(beatmap => isWanted(beatmap.Song?.banGroup is { } group && IsBanned(group, baseLocation) ? group.removalType : null));

    /// <summary>
    /// Enumerates the sequence once, so the result is a snapshot that can be kept.
    /// </summary>
    static BeatmapUsageData ToUsage(IEnumerable<BeatmapTemplate> beatmaps)
    {
        BeatmapUsageData usage = new();
        foreach (var beatmap in beatmaps) usage.AddBeatmap(beatmap);
        return usage;
    }
}
