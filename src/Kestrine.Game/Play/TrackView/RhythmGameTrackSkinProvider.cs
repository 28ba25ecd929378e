namespace Kestrine.Game.Play.TrackView;

/// <summary>Which skin the track of this play wears.</summary>
public sealed class RhythmGameTrackSkinProvider(GameSetup gameSetup)
{
    public LiveOpsTrackSkinTemplate? Skin { get; } = CalculateTrackSkin(gameSetup);

    /// <summary>Without a choice everything keeps its own looks, and the song's cover is shown.</summary>
    public static LiveOpsTrackSkinTemplate? CalculateTrackSkin(GameSetup gameSetup) =>
        gameSetup.BeatMap == null ? null : gameSetup.TrackSkinOverride ?? new LiveOpsTrackSkinTemplate { showSongAlbumArt = true };
}
