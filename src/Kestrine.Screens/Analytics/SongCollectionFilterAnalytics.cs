using Kestrine.Screens.Collection;

namespace Kestrine.Screens.Analytics;

/// <summary>Reports by which filters the player looks at their songs, each like a screen of its own.</summary>
public sealed class SongCollectionFilterAnalytics(
    GameConfig gameConfig, SongCollectionFilterModel model, Signal<TrackAppViewSessionEvent> appView,
    Signal<SongCollectionFilterChangedSignal> filterChanged) : IDiDestroyedHandler
{
    [Inject]
    void Init() => filterChanged.Add(FilterSelected);

    public void OnDiDestroyed() => filterChanged.Remove(FilterSelected);

    void FilterSelected(SongCollectionFilterChangedSignal _)
    {
        foreach (var filter in model.ActiveFilters)
            if (filter != gameConfig.SongCollectionSettings.DefaultFilter)
                appView.Dispatch(new("song_collection_filter_" + filter.idLabel));
    }
}
