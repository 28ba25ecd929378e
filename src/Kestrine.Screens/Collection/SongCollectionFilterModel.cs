namespace Kestrine.Screens.Collection;

public enum SongSelectionSortCriteria { Score, MostPlayed, Alpha, AlphaArtist, DateUnlocked }

/// <summary>Which songs the collection shows, and in what order. <see cref="SongCollectionFilterController"/> changes it.</summary>
public sealed class SongCollectionFilterModel
{
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserRoosters userRoosters = null!;
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;

    /// <summary>Never empty: without another one, the default filter is there.</summary>
    public List<SongCollectionFilter> ActiveFilters { get; } = [];
    /// <summary>The direction, whatever the songs are sorted by.</summary>
    public SongCollectionSortType ActiveSort { get; set; }
    public SongSelectionSortCriteria SortCriteria { get; set; }
    /// <summary>Without a value, the regular charts.</summary>
    public BeatmapVariantType? VariantTypeFilter { get; set; }

    public bool IsAscending => ActiveSort == SongCollectionSortType.ScoreAscending;

    public bool IsFilterActive(SongCollectionFilter? filter) => filter != null && ActiveFilters.Exists(active => active.id == filter.id);
    public bool IsFilterActive(SongCollectionFilterType type) => ActiveFilters.Exists(active => active.Type == type);
    public bool IsVariantTypeFilterActive(BeatmapVariantType variant) => (VariantTypeFilter ?? BeatmapVariantType.Regular) == variant;
    public bool FilterRequirementsPass(SongCollectionFilter filter) => requirements.IsRequirementsMet(filter.ShowRequirements);

    /// <summary>Filters of one kind widen the choice, and each other kind narrows it.</summary>
    /// <param name="isDisabledSong">Such songs have a filter of their own, which shows nothing else.</param>
    public bool DoesBeatmapMatchActiveFilters(BeatmapTemplate? beatmap, bool isDisabledSong)
    {
        if (beatmap?.Song is not { } song) return false;
        if (isDisabledSong || IsFilterActive(SongCollectionFilterType.DisabledSongs)) return isDisabledSong && IsFilterActive(SongCollectionFilterType.DisabledSongs);
        if (IsFilterActive(SongCollectionFilterType.LikedSongs) && !likedBeatmapsSystem.IsLikedBeatmap(beatmap)) return false;
        if (IsFilterActive(SongCollectionFilterType.UnownedSongs) && userBeatmaps.IsOwned(beatmap)) return false;
        if (IsFilterActive(SongCollectionFilterType.SongDifficulty) && !ActiveFilters.Exists(filter => filter.songDifficulty != null && filter.songDifficulty == beatmap.GetDifficulty())) return false;
        if (ActiveFilters.Exists(static filter => filter.songTag != null) && !song.GenreTags.Any(tag => ActiveFilters.Exists(filter => filter.songTag == tag))) return false;
        if (IsFilterActive(SongCollectionFilterType.DeluxeSongs) && beatmap.GetBeatmapType() != BeatmapVariantType.Promode) return false;
        if (IsFilterActive(SongCollectionFilterType.SongsWithDeluxeBeatmapsNotUnlockedYet)
            && !(userBeatmaps.IsOwned(beatmap) && deluxeBeatmaps.IsUnlockableInFuture(deluxeBeatmaps.GetDeluxeVersion(beatmap)))) return false;
        return !IsFilterActive(SongCollectionFilterType.EventSong_Totaliser) || userLiveOpsEvents.FindEventAutoAssociatedToBeatmap<LiveOpsTotaliserEvent>(beatmap) != null;
    }

    /// <summary>Songs that the player doesn't own have no results to be sorted by, and go by their names.</summary>
    public int SortBeatmaps(BeatmapTemplate a, BeatmapTemplate b)
    {
        var (ownedA, ownedB) = (userBeatmaps.GetOwnedBeatmap(a), userBeatmaps.GetOwnedBeatmap(b));
        var areOwned = ownedA != null && ownedB != null;
        var order = SortCriteria switch
        {
            SongSelectionSortCriteria.Score => !areOwned ? 0 : (ownedA!.HighestScore?.normalizedScore ?? 0).CompareTo(ownedB!.HighestScore?.normalizedScore ?? 0),
            SongSelectionSortCriteria.MostPlayed => !areOwned ? 0 : ownedA!.PlayedCount.CompareTo(ownedB!.PlayedCount),
            SongSelectionSortCriteria.DateUnlocked => !areOwned ? 0 : userBeatmaps.Songs.IndexOf(ownedA!).CompareTo(userBeatmaps.Songs.IndexOf(ownedB!)),
            SongSelectionSortCriteria.AlphaArtist => Compare(a.Song?.SongArtistLoc, b.Song?.SongArtistLoc),
            _ => CompareTitles(a, b),
        };
        if (order != 0) return IsAscending ? order : -order;
        var (isNewA, isNewB) = (IsNew(a), IsNew(b));
        return isNewA != isNewB ? isNewA ? -1 : 1 : CompareTitles(a, b);
    }

    /// <summary>Of one song, the easiest comes first.</summary>
    static int CompareTitles(BeatmapTemplate a, BeatmapTemplate b) =>
        Compare(a.Song?.SongTitleLoc, b.Song?.SongTitleLoc) is var order and not 0 ? order : (a.GetDifficulty()?.id ?? 0).CompareTo(b.GetDifficulty()?.id ?? 0);

    static int Compare(Translation? a, Translation? b) => string.Compare(Lang.Tran(a), Lang.Tran(b), StringComparison.OrdinalIgnoreCase);

    public bool IsNew(BeatmapTemplate beatmap) => userRoosters.Contains(UserBeatmaps.GetRoosterQueryFor(beatmap));
}
