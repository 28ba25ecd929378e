using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Collection;

/// <summary>The button that opens the collection. Shows its covers one after another, and the number of new songs.</summary>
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
        dataChanged.Add(_ => UpdateRooster(), this);
        eventBus.AddListener<BeatmapPurchasedSequenceEnded>(OnBeatmapPurchased, Object);
        eventBus.AddListener<SongCollectionScreen.SongCollectionShown>(_ => UpdateRooster(), Object);
    }

    protected override void OnEnabled()
    {
        UpdateRooster();
        if (buttonArtworkFader) buttonArtworkFader.Setup(userBeatmaps.Songs.Select(static owned => owned.template));
    }

    /// <summary>Adds the new song's cover. The other covers keep their order.</summary>
    void OnBeatmapPurchased(BeatmapPurchasedSequenceEnded purchase)
    {
        UpdateRooster();
        if (buttonArtworkFader) buttonArtworkFader.AddBeatmap(purchase.Beatmap);
    }

    void UpdateRooster()
    {
        var count = userRoosters.SearchCount(UserBeatmaps.GetRoosterQueryForAllSongs());
        if (songCollectionRooster) songCollectionRooster.SetNewRooster(count > 0, count);
    }
}
