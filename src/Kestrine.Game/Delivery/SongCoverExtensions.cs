namespace Kestrine.Game.Delivery;

public static class SongCoverExtensions
{
    /// <summary>Returns the song's cover, or a neutral picture for songs whose cover mustn't be shown.</summary>
    public static VantorAsset? GetCover(this SongTemplate? song) =>
        song?.banGroup is { hideCoverArt: true } ? Config.GameConfig.SongDisableSettings.disabledCoverArt : song?.CoverArtAsset;
}
