namespace Kestrine.Rules.Cosmetics;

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

    // empty yet
    public void Cmd_AddUnlockedTrackSkin(LiveOpsTrackSkinTemplate? template) { }
    public void Cmd_SetTrackSkinForGenre(SongGenreTemplate genre, LiveOpsTrackSkinTemplate? skin) { }
    public void Cmd_SetGlobalTrackSkin(LiveOpsTrackSkinTemplate? skin) { }
    public bool Cmd_RemoveTrackSkinForGenreAtIndex(int index) => false;
    public void ClearOwnedTrackSkins() { }
    public bool IsTrackSkinUnlocked(LiveOpsTrackSkinTemplate? template) => false;
    public LiveOpsTrackSkinTemplate? GetDefaultTrackSkinTemplate() => null;
    public bool DoesTrackSkinExist(uint id) => true;
    public bool ResolveTrackSkinRemoval() => false;
    public int GetTotalOwnedCount() => Data.owned_id.Count;
    public int HashCode() => 0;
}
