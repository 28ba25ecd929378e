namespace Kestrine.Screens.Collection;

/// <summary>Changes the collection's filters and order, and notifies listeners. Every change of a filter ends the search.</summary>
public sealed class SongCollectionFilterController
{
    [Inject] readonly SongCollectionFilterModel model = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Signal<SongCollectionFilterChangedSignal> filterChanged = null!;
    [Inject] readonly Signal<SongCollection_ClearSearchEvent> clearSearch = null!;
    [Inject] readonly Signal<SongCollection_BeatmapVariantEvent> variantChanged = null!;
    [Inject] readonly Signal<SongCollectionSongListChangedSignal> songListChanged = null!;

    /// <summary>
    /// A temporary filter that leads the player to certain songs. Null if there is none, or after the player has tapped it.
    /// </summary>
    SongCollectionFilter? temporaryFilter;

    SongCollectionSettings Settings => gameConfig.SongCollectionSettings;

    [Inject]
    void Listen()
    {
        ToggleFilter(Settings.DefaultFilter, enableMultiFilters: false);
        model.ActiveSort = Settings.DefaultSort;
    }

    /// <summary>Switches a filter on or off. If the settings allow only one, it replaces the active filter.</summary>
    /// <param name="enableMultiFilters">Whether the other filters stay on even if the settings allow only one.</param>
    public void ToggleFilter(SongCollectionFilter? filter, bool enableMultiFilters)
    {
        if (filter == null) return;
        if (filter == temporaryFilter) temporaryFilter = null;
        if (model.ActiveFilters.RemoveAll(active => active.id == filter.id) == 0)
        {
            if (filter == Settings.DefaultFilter || !Settings.EnableMultiFilters && !enableMultiFilters) model.ActiveFilters.Clear();
            model.ActiveFilters.Add(filter);
        }
        if (model.ActiveFilters.Count > 1) model.ActiveFilters.RemoveAll(active => active == Settings.DefaultFilter);
        if (model.ActiveFilters.Count == 0 && Settings.DefaultFilter is { } all) model.ActiveFilters.Add(all);
        TellChange();
    }

    public void EnableFilter(SongCollectionFilter filter, bool enableMultiFilters)
    {
        if (!model.IsFilterActive(filter)) ToggleFilter(filter, enableMultiFilters);
    }

    /// <param name="isTemporary">
    /// Whether the filter only lasts until <see cref="EndTemporaryFilter"/>. A filter that the player has chosen stays.
    /// </param>
    public void EnableFilter(SongCollectionFilterType type, bool isTemporary)
    {
        if (Settings.Filters.Find(filter => filter.Type == type) is not { } found) return;
        if (!model.IsFilterActive(found))
        {
            ToggleFilter(found, enableMultiFilters: false);
            temporaryFilter = found;
        }
        if (!isTemporary) temporaryFilter = null;
    }

    public void EndTemporaryFilter()
    {
        if (model.IsFilterActive(temporaryFilter)) ToggleFilter(temporaryFilter, enableMultiFilters: false);
    }

    /// <returns>Whether there was a filter to clear.</returns>
    public bool ClearFilters()
    {
        var chosen = model.ActiveFilters.FindAll(filter => filter != Settings.DefaultFilter);
        foreach (var filter in chosen) ToggleFilter(filter, enableMultiFilters: false);
        return chosen.Count > 0;
    }

    public void SetVariantTypeFilter(BeatmapVariantType? variant)
    {
        if (model.VariantTypeFilter == variant) return;
        model.VariantTypeFilter = variant;
        TellChange();
        variantChanged.Dispatch(default);
    }

    public void ClearVariantTypeFilter() => SetVariantTypeFilter(null);

    public void SongCollectionSongListRebuilt(int numOwnedSongs, int totalNumSongs) =>
        songListChanged.Dispatch(new(numOwnedSongs, totalNumSongs));

    public void SetActiveSort(SongCollectionSortType sort)
    {
        model.ActiveSort = sort;
        filterChanged.Dispatch(default);
    }

    /// <summary>
    /// Sorts by another criterion: names alphabetically, everything else with the highest or newest value first. The player can then
    /// reverse the order.
    /// </summary>
    public void SetSortCriteria(SongSelectionSortCriteria criteria)
    {
        model.SortCriteria = criteria;
        model.ActiveSort = SongCollectionFilterModel.IsByName(criteria)
            ? SongCollectionSortType.ScoreAscending : SongCollectionSortType.ScoreDescending;
        filterChanged.Dispatch(default);
    }

    void TellChange()
    {
        filterChanged.Dispatch(default);
        clearSearch.Dispatch(default);
    }
}

public readonly record struct SongCollectionFilterChangedSignal;

/// <summary>Raised when the list shows other songs.</summary>
public readonly record struct SongCollectionSongListChangedSignal(int NumSongsOwned, int MaxNumSongs);

public readonly record struct SongCollection_BeatmapVariantEvent;

public readonly record struct SongCollection_ClearSearchEvent;
