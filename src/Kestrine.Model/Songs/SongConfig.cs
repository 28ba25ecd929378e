/*
 * Gathers the song tables in one database, which TesselModelGameConfigExtensions reads to find the
 * beatmaps in the game.
 */
namespace Kestrine.Model.Songs;

/// <summary>All songs with their beatmaps.</summary>
[Database]
public partial class SongConfig : TesselDatabase
{
    [F(1)] public string version;
    [Table(3)] public GameSKU[] GameSKUs;
    /// <summary>
    /// Approval and edition are checked on the beatmap's Song, so a beatmap whose Song is null is
    /// left out of those lists.
    /// </summary>
    [Table(4, Repeated)] public BeatmapTemplate[] Beatmaps;
    [Table(5, Repeated)] public BeatmapVariant[] BeatmapVariants;
    [Table(6, Repeated)] public SongTemplate[] Songs;
    [Table(7)] public SongDifficulty[] SongDifficulties;
    [Table(8)] public SongTag[] SongTags;
    [Table(10)] public SongWeightingTag[] SongWeightingTags;
    [Table(11)] public SongBanGroup[] BanGroups;
    [Table(12)] public SongGroup[] SongGroups;
    [Table(13)] public SongMetaTemplate[] SongMetas;
    [Table(14)] public SongArtistTemplate[] SongArtists;
    [Table(15)] public SongSelectionWeighting[] SongSelectionWeightings;
}
