namespace Kestrine.Rules.Cosmetics;

/// <summary>The track skins that the player owns, and those that they have selected: one for all songs, or one for each genre.</summary>
public sealed class UserTrackSkins(MyProfileTO profileTO, FeatureFlags featureFlags) : BaseSubProfile<PlayerTrackSkinsTO>(profileTO)
{
    [Inject] readonly LiveOpsTrackSkinConfig config = null!;
    [Inject] readonly LiveOpsTrackSkinSettings settings = null!;
    [Inject] readonly UserRoosters roosters = null!;
    [Inject] readonly CosmeticRemovalSystem removals = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    protected override PlayerTrackSkinsTO CreateInitialData(TesselRoot root) => new(root);

    public static RoosterQuery GetNewRoosterQueryFor(LiveOpsTrackSkinTemplate template) =>
        new(UserRoosters.TrackSkins_Prefix + template.id, false);
    public static RoosterQuery GetAnyNewRoosterWildcardQuery() => new(UserRoosters.TrackSkins_Prefix, true);

    public int GetTotalOwnedCount() => Data.owned_id.Count;
    public bool IsTrackSkinUnlocked(LiveOpsTrackSkinTemplate? template) => template != null && Data.owned_id.Contains(template.id);
    public bool DoesTrackSkinExist(uint id) => config.GetLiveOpsTrackSkinById(id) != null;
    public LiveOpsTrackSkinTemplate? GetDefaultTrackSkinTemplate() => settings.defaultSkin;
    public LiveOpsTrackSkinTemplate? GetDefaultForPreviewingTrackSkinTemplate() => settings.defaultPreviewSkin;

    public List<LiveOpsTrackSkinTemplate> GetOwnedTrackSkinsForGenre(SongGenreTemplate genre) => Select(Data.owned, genre);
    public List<LiveOpsTrackSkinTemplate> GetOwnedTrackSkinsWithNoGenre() => Select(Data.owned, null);
    public List<LiveOpsTrackSkinTemplate> GetAllTrackSkinsForGenre(SongGenreTemplate genre) => Select(config.LiveOpsTrackSkins, genre);
    public List<LiveOpsTrackSkinTemplate> GetAllTrackSkinsWithNoGenre() => Select(config.LiveOpsTrackSkins, null);

    /// <summary>Null while track skins are disabled.</summary>
    public LiveOpsTrackSkinTemplate? GetSelectedTrackSkinForGenre(SongGenreTemplate? genre) =>
        featureFlags.TrackSkinsEnabled ? GetSelectedTrackSkinForGenre(genre, fallbackToGlobalSkin: true) : null;

    /// <summary>Null for a genre whose skin has left the game, even if there is a skin for all songs.</summary>
    public LiveOpsTrackSkinTemplate? GetSelectedTrackSkinForGenre(SongGenreTemplate? genre, bool fallbackToGlobalSkin)
    {
        if (genre != null && FindEntry(genre) is { } chosen) return chosen.skin;
        return fallbackToGlobalSkin ? Data.globalSkin : null;
    }

    public int HashCode()
    {
        HashBuilder hash = new();
        hash.AddUintList(Data.owned_id);
        hash.AddUintNullable(Data.globalSkin_id);
        return hash.AddUintNullableList(Data.skinsSetToGenres.SelectMany(set => new[] { set.genre_id, set.skin_id }));
    }

    public void Cmd_AddUnlockedTrackSkin(LiveOpsTrackSkinTemplate? template)
    {
        if (template == null || IsTrackSkinUnlocked(template)) return;
        Data.owned.Add(template);
        Data.owned_id.Add(template.id);
    }

    public void Cmd_SetTrackSkinForGenre(SongGenreTemplate genre, LiveOpsTrackSkinTemplate? skin)
    {
        var entry = FindEntry(genre);
        if (entry == null) Data.skinsSetToGenres.Add(entry = new(Data.Root) { genre = genre });
        entry.skin = skin;
        if (skin != null) roosters.Cmd_MarkSeen(GetNewRoosterQueryFor(skin));
    }

    public void Cmd_SetGlobalTrackSkin(LiveOpsTrackSkinTemplate? skin) => Data.globalSkin = skin;

    public bool Cmd_RemoveTrackSkinForGenreAtIndex(int index)
    {
        if (index < 0 || index >= Data.skinsSetToGenres.Count) return false;
        Data.skinsSetToGenres.RemoveAt(index);
        return true;
    }

    /// <summary>For developers.</summary>
    public void ClearOwnedTrackSkins() => Data.owned = [.. config.LiveOpsTrackSkins.Where(skin => skin.id == settings.defaultSkin?.id)];

    /// <summary>Removes skins that have left the game, and puts the default skin in their place.</summary>
    public bool ResolveTrackSkinRemoval()
    {
        var removed = Data.owned_id.FindAll(id => !DoesTrackSkinExist(id));
        Data.owned = Data.owned.FindAll(skin => skin != null);
        foreach (var id in Enumerable.Reverse(removed))
        {
            events.Dispatch(new TrackSkinRemovedEvent(id));
            foreach (var set in Data.skinsSetToGenres)
                if (set.skin_id == id) set.skin = settings.defaultSkin;
            if (Data.globalSkin_id == id) Cmd_SetGlobalTrackSkin(settings.defaultSkin);
            removals.Cmd_NoteRemoval("Track skin", CosmeticType.TrackSkin, id);
        }
        return removed.Count > 0;
    }

    SkinSetToGenreTO? FindEntry(SongGenreTemplate genre) => Data.skinsSetToGenres.Find(set => set.genre_id == genre.id);

    /// <summary>
    /// Returns the skins that can be chosen for the genre: those made for it, and those for any genre. Without a genre, returns only those
    /// for any genre. The skin for previews can't be chosen.
    /// </summary>
    List<LiveOpsTrackSkinTemplate> Select(IEnumerable<LiveOpsTrackSkinTemplate?> skins, SongGenreTemplate? genre) =>
        [.. skins.OfType<LiveOpsTrackSkinTemplate>().Where(skin => skin.id != settings.defaultPreviewSkin?.id && Fits(skin, genre))];

    static bool Fits(LiveOpsTrackSkinTemplate skin, SongGenreTemplate? genre) =>
        skin.genreLimits.Length == 0 || genre != null && Array.Exists(skin.genreLimits, limit => limit?.id == genre.id);
}
