using Kestrine.Screens.Collection;
using Kestrine.Screens.Home;

[assembly: Feature<CollectionFeature>]

namespace Kestrine.Screens.Collection;

/// <summary>The player's songs, and those that they may win.</summary>
public sealed class CollectionFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        container.BindSignal<SongCollectionFilterChangedSignal>();
        container.BindSignal<SongCollectionSongListChangedSignal>();
        container.BindSignal<SongCollection_ClearSearchEvent>();
        container.BindSignal<SongCollection_SearchEvent>();
        container.BindSignal<SongCollection_BeatmapVariantEvent>();
        container.BindSignal<SongCollectionController.ShowSongCollectionEvent>();
        container.Bind<SongCollectionFilterModel>();
        container.Bind<SongCollectionFilterController>();
        container.Bind<ClientSongListSearch>();
        container.Bind<SongCollectionController>();
        container.Bind<SongLikes>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.AddDialog<SongCollectionScreen>("screens/collection/song_collection_screen");
        screens.AddDialog<SongCollection_FilterPopup>("screens/collection/filter_popup");
    }
}
