namespace Kestrine.Game.Play.TrackView;

/// <summary>Which skin the track of this play wears.</summary>
public sealed class RhythmGameTrackSkinProvider(GameSetup gameSetup)
{
    /// <summary>Without a choice everything keeps its own looks, and the song's cover is shown.</summary>
    public LiveOpsTrackSkinTemplate? Skin { get; } =
        gameSetup.BeatMap == null ? null : gameSetup.TrackSkinOverride ?? new LiveOpsTrackSkinTemplate { showSongAlbumArt = true };
}
