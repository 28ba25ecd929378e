namespace Kestrine.Rules.Player;

/// <summary>What the player has chosen for the track to wear: one skin for all songs, or one for each genre.</summary>
public sealed class UserTrackSkins(MyProfileTO profileTO, FeatureFlags featureFlags) : BaseSubProfile<PlayerTrackSkinsTO>(profileTO)
{
    protected override PlayerTrackSkinsTO CreateInitialData(TesselRoot root) => new(root);

    /// <summary>None where players don't have skins yet.</summary>
    public LiveOpsTrackSkinTemplate? GetSelectedTrackSkinForGenre(SongGenreTemplate? genre) =>
        featureFlags.TrackSkinsEnabled ? GetSelectedTrackSkinForGenre(genre, fallbackToGlobalSkin: true) : null;

    /// <summary>A genre whose skin is gone from the game has none, whatever all others have.</summary>
    public LiveOpsTrackSkinTemplate? GetSelectedTrackSkinForGenre(SongGenreTemplate? genre, bool fallbackToGlobalSkin)
    {
        if (genre != null && Data.skinsSetToGenres.Find(set => set.genre?.id == genre.id) is { } chosen) return chosen.skin;
        return fallbackToGlobalSkin ? Data.globalSkin : null;
    }
}
