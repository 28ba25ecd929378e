namespace Kestrine.Screens.Collection;

public enum SongSelectionSortCriteria { Score, MostPlayed, Alpha, AlphaArtist, DateUnlocked }

/// <summary>Which songs the collection shows, and in what order. <see cref="SongCollectionFilterController"/> changes it.</summary>
public sealed class SongCollectionFilterModel
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserRoosters userRoosters = null!;
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;

    /// <summary>The active filters. Never empty: contains the default filter if no other filter is active.</summary>
    public List<SongCollectionFilter> ActiveFilters { get; } = [];
    /// <summary>The direction of the order, ascending or descending.</summary>
    public SongCollectionSortType ActiveSort { get; set; }
    public SongSelectionSortCriteria SortCriteria { get; set; }
    /// <summary>The kind of charts that is shown. Null for the regular ones.</summary>
    public BeatmapVariantType? VariantTypeFilter { get; set; }

    public static bool IsByName(SongSelectionSortCriteria criteria) =>
        criteria is SongSelectionSortCriteria.Alpha or SongSelectionSortCriteria.AlphaArtist;

    public bool IsAscending => IsSortActive(SongCollectionSortType.ScoreAscending);

    public bool IsSortActive(SongCollectionSortType sort) => ActiveSort == sort;

    public bool IsFilterActive(SongCollectionFilter? filter) => filter != null && ActiveFilters.Exists(active => active.id == filter.id);
    public bool IsFilterActive(SongCollectionFilterType type) => ActiveFilters.Exists(active => active.Type == type);
    public bool IsFilterActive(SongTag tag) => ActiveFilters.Exists(active => active.songTag == tag);
    public bool IsFilterActive(IEnumerable<SongTag> tags) => tags.Any(IsFilterActive);
    public bool IsFilterActive(SongDifficulty difficulty) => ActiveFilters.Exists(active => active.songDifficulty == difficulty);
    IEnumerable<SongCollectionFilter> ChosenFilters =>
        ActiveFilters.Where(filter => filter != gameConfig.SongCollectionSettings.DefaultFilter);
    /// <summary>Whether any filter other than the default one is active.</summary>
    public bool HasFilters => ChosenFilters.Any();
    /// <summary>The active filter. Null if only the default filter is active, or if several filters are active.</summary>
    public SongCollectionFilter? OnlyFilter => ChosenFilters.Take(2).ToList() is [var only] ? only : null;
    public bool HasActiveGenreFilter => ActiveFilters.Exists(static active => active.songTag != null);
    public bool IsVariantTypeFilterActive(BeatmapVariantType variant) => (VariantTypeFilter ?? BeatmapVariantType.Regular) == variant;
    public bool FilterRequirementsPass(SongCollectionFilter filter) => requirements.IsRequirementsMet(filter.ShowRequirements);

    /// <summary>
    /// Whether a song passes all kinds of filters. Of several filters of one kind, such as genres, it only needs to match one.
    /// </summary>
    /// <param name="isDisabledSong">
    /// Whether the song is disabled. Disabled songs have a filter of their own, which shows no other songs.
    /// </param>
    public bool DoesBeatmapMatchActiveFilters(BeatmapTemplate? beatmap, bool isDisabledSong)
    {
        if (beatmap?.Song is not { } song) return false;
        if (isDisabledSong || IsFilterActive(SongCollectionFilterType.DisabledSongs))
            return isDisabledSong && IsFilterActive(SongCollectionFilterType.DisabledSongs);
        if (IsFilterActive(SongCollectionFilterType.LikedSongs) && !likedBeatmapsSystem.IsLikedBeatmap(beatmap)) return false;
        if (IsFilterActive(SongCollectionFilterType.UnownedSongs) && userBeatmaps.IsOwned(beatmap)) return false;
        if (IsFilterActive(SongCollectionFilterType.SongDifficulty)
            && !(beatmap.GetDifficulty() is { } difficulty && IsFilterActive(difficulty))) return false;
        if (HasActiveGenreFilter && !IsFilterActive(song.GenreTags)) return false;
        if (IsFilterActive(SongCollectionFilterType.DeluxeSongs) && beatmap.GetBeatmapType() != BeatmapVariantType.Promode) return false;
        if (IsFilterActive(SongCollectionFilterType.SongsWithDeluxeBeatmapsNotUnlockedYet)
            && !deluxeBeatmaps.CanEarnDeluxeVersionOf(beatmap)) return false;
        return !IsFilterActive(SongCollectionFilterType.EventSong_Totaliser)
            || userLiveOpsEvents.FindEventAutoAssociatedToBeatmap<LiveOpsTotaliserEvent>(beatmap) != null;
    }

    public void Sort(List<BeatmapTemplate> beatmaps)
    {
        var keys = beatmaps.ConvertAll(GetSortKey);
        keys.Sort(Compare);
        for (var i = 0; i < keys.Count; i++) beatmaps[i] = keys[i].Beatmap;
    }

    public int SortBeatmaps(BeatmapTemplate a, BeatmapTemplate b) => Compare(GetSortKey(a), GetSortKey(b));

    /// <summary>What a song is sorted by. Looked up once per song, since each is compared many times.</summary>
    readonly record struct SortKey(
        BeatmapTemplate Beatmap, TitleOrder ByTitle, string Artist, BeatmapTO? Owned, int Place, bool IsNew);

    SortKey GetSortKey(BeatmapTemplate beatmap)
    {
        var place = userBeatmaps.Songs.FindIndex(ownedBeatmap => ownedBeatmap.template_id == beatmap.id);
        var owned = place < 0 ? null : userBeatmaps.Songs[place];
        return new(beatmap, TitleOrder.Of(beatmap), Lang.Tran(beatmap.Song?.SongArtistLoc) ?? "",
            owned, place, owned != null && IsNew(owned));
    }

    /// <summary>
    /// Compares songs by the chosen criterion. Songs that the player doesn't own have no results, so they are sorted by name.
    /// </summary>
    int Compare(SortKey a, SortKey b)
    {
        var order = SortCriteria switch
        {
            SongSelectionSortCriteria.Alpha => TitleOrder.CompareNames(a.ByTitle.Title, b.ByTitle.Title),
            SongSelectionSortCriteria.AlphaArtist => TitleOrder.CompareNames(a.Artist, b.Artist),
            SongSelectionSortCriteria.Score or SongSelectionSortCriteria.MostPlayed when a.Owned == null && b.Owned == null =>
                TitleOrder.CompareNames(b.ByTitle.Title, a.ByTitle.Title),
            _ when a.Owned == null || b.Owned == null => 0,
            SongSelectionSortCriteria.Score => GetResult(a.Owned).CompareTo(GetResult(b.Owned)),
            SongSelectionSortCriteria.MostPlayed => a.Owned.PlayedCount.CompareTo(b.Owned.PlayedCount),
            _ => a.Place.CompareTo(b.Place),
        };
        if (order != 0) return IsAscending ? order : -order;
        var byNewness = IsByName(SortCriteria) ? 0 : b.IsNew.CompareTo(a.IsNew);
        return byNewness != 0 ? byNewness : a.ByTitle.CompareTo(b.ByTitle);
    }

    /// <summary>
    /// Returns the two values by which results are compared: first the share of the perfect score, so that songs with few points aren't at
    /// a disadvantage, then the points. The share is rounded, so that tiny differences don't count.
    /// </summary>
    static (double Share, int Points) GetResult(BeatmapTO owned) =>
        owned.HighestScore is { } score ? (Math.Round(score.normalizedScore, 5), score.absoluteScore) : default;

    /// <summary>Whether a song is marked as new and hasn't been played yet.</summary>
    public bool IsNew(BeatmapTO owned) =>
        owned is { PlayedCount: 0, template: { } beatmap } && userRoosters.Contains(UserBeatmaps.GetRoosterQueryFor(beatmap));
}
