namespace Kestrine.Play.Lanes;

/// <summary>Which skin the track of this play wears.</summary>
public sealed class RhythmGameTrackSkinProvider(
    GameSetup gameSetup, GameConfig gameConfig, [Inject(Optional = true)] UserTrackSkins? userTrackSkins)
{
    public LiveOpsTrackSkinTemplate? Skin { get; } = CalculateTrackSkin(gameSetup, gameConfig, userTrackSkins);

    /// <summary>
    /// Returns the play's own skin, or the player's choice. Without either, everything keeps its default look, and the song's cover is
    /// shown.
    /// </summary>
    public static LiveOpsTrackSkinTemplate? CalculateTrackSkin(GameSetup gameSetup, GameConfig gameConfig, UserTrackSkins? userTrackSkins)
    {
        if (gameSetup.BeatMap == null) return null;
        var genre = gameSetup.BeatMap.Song?.GenreTags.FirstOrDefault().GetGenreTemplate(gameConfig);
        return gameSetup.TrackSkinOverride ?? userTrackSkins?.GetSelectedTrackSkinForGenre(genre) ?? new() { showSongAlbumArt = true };
    }
}
