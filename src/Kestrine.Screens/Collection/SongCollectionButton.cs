using Kestrine.Game.Widgets;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Boxes;

namespace Kestrine.Screens.Collection;

/// <summary>The way into the collection, with one of its covers after the other, and a count of the new songs.</summary>
public sealed class SongCollectionButton : UIElement
{
    [Inject] readonly SongCollectionController controller = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserRoosters userRoosters = null!;

    [Authored] UIButton button = null!;
    [Authored] Rooster? songCollectionRooster = null;
    [Authored] AlbumArtworkFader? buttonArtworkFader = null;

    [Inject]
    void Listen(Signal<SongCollectionDataChanged> dataChanged, EventBus eventBus)
    {
        button.AddListener(controller.Show);
        dataChanged.Add(_ => Refresh(), this);
        eventBus.AddListener<BeatmapPurchasedSequenceEnded>(_ => Refresh(), Object);
        eventBus.AddListener<SongCollectionScreen.SongCollectionShown>(_ => Refresh(), Object);
    }

    protected override void OnEnabled() => Refresh();

    void Refresh()
    {
        var count = userRoosters.SearchCount(UserBeatmaps.GetRoosterQueryForAllSongs());
        if (songCollectionRooster) songCollectionRooster.SetNewRooster(count > 0, count);
        if (buttonArtworkFader) buttonArtworkFader.Setup(userBeatmaps.Songs.Select(static song => song.template));
    }
}
