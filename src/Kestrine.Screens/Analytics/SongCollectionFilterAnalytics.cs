using Kestrine.Screens.Collection;

namespace Kestrine.Screens.Analytics;

/// <summary>Reports which filters of the song collection the player uses, each as if it were a screen.</summary>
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
