namespace Kestrine.Play.Lanes;

/// <summary>Determines the track's skin for this play.</summary>
public sealed class RhythmGameTrackSkinProvider(
    GameSetup gameSetup, GameConfig gameConfig, [Inject(Optional = true)] UserTrackSkins? userTrackSkins)
{
    public LiveOpsTrackSkinTemplate? Skin { get; } = CalculateTrackSkin(gameSetup, gameConfig, userTrackSkins);

    /// <summary>
    /// Returns the play's own skin, or else the skin that the player has chosen. If there is neither, returns a skin with the default look
    /// and the song's cover.
    /// </summary>
    public static LiveOpsTrackSkinTemplate? CalculateTrackSkin(GameSetup gameSetup, GameConfig gameConfig, UserTrackSkins? userTrackSkins)
    {
        if (gameSetup.BeatMap == null) return null;
        var genre = gameSetup.BeatMap.Song?.GenreTags.FirstOrDefault().GetGenreTemplate(gameConfig);
        return gameSetup.TrackSkinOverride ?? userTrackSkins?.GetSelectedTrackSkinForGenre(genre) ?? new() { showSongAlbumArt = true };
    }
}
