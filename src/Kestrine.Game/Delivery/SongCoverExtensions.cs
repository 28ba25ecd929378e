namespace Kestrine.Game.Delivery;

public static class SongCoverExtensions
{
    /// <summary>Some songs may be played, but their covers not shown.</summary>
    public static VantorAsset? GetCover(this SongTemplate? song) =>
        song?.banGroup is { hideCoverArt: true } ? Config.GameConfig.SongDisableSettings.disabledCoverArt : song?.CoverArtAsset;
}
