using Kestrine.Game.Commands;
using Kestrine.Game.Tutorials;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Home;
using Quillon.UI.Lists;

namespace Kestrine.Screens.Collection;

/// <summary>A row that shows which song is playing.</summary>
public interface ISongCollection_SongPlayingListener
{
    void CurrentPlayingSongChanged(BeatmapTemplate? beatmap);
}

public sealed class SongCollection_SongList_SingleSongItem
    : BaseListItem<SongCollection_SongListItemData>, ISongCollection_SongPlayingListener
{
    [Inject] readonly Signal<LikedBeatmapsUpdatedEvent> likedBeatmapsUpdated = null!;

    [Authored] SongListSongElement? songElement = null;
    [Authored] FtueUiElement? ftueElement = null;

    // A row loses its listeners when it returns to the pool, so they are added each time it is used.
    protected override void AddListeners() => likedBeatmapsUpdated.Add(ShowLike);
    protected override void RemoveListeners()
    {
        likedBeatmapsUpdated.Remove(ShowLike);
        if (songElement) songElement.Clear();
    }

    void ShowLike(LikedBeatmapsUpdatedEvent _)
    {
        if (songElement) songElement.RefreshLikedUI(instant: true);
    }

    public override void Refresh()
    {
        if (ftueElement) ftueElement.SetElementId(Config?.FtueElementId ?? "");
        if (!songElement || Config is not { Song: { } beatmap } data) return;
        var list = data.Provider;
        songElement.Setup(beatmap, list.SongItemSelected, list.SongItemToggleLiked, list.SongItemPreview, list.FindBuyableBundle);
        CurrentPlayingSongChanged(list.CurrentPreviewingBeatmap);
    }

    public void CurrentPlayingSongChanged(BeatmapTemplate? beatmap)
    {
        if (songElement) songElement.SetCurrentPlayingBeatmap(beatmap);
    }
}

/// <summary>A venue that the player hasn't reached yet.</summary>
public sealed class SongCollection_SongList_RecordBoxItem : BaseListItem<SongCollection_SongListItemData>
{
    [Authored] VenueElement? venue = null;
    [Authored] CaseUnlockDetailsElement unlocksAt = null!;

    public override void Refresh()
    {
        if (Config?.VenueUnlockInfo is not { } unlock) return;
        if (venue) venue.Setup(unlock.Venue);
        unlocksAt.Setup(unlock);
    }
}

/// <summary>A row whose content is defined by its template alone.</summary>
public class SongCollection_SongList_PrefabItem : BaseListItem<SongCollection_SongListItemData>
{
    public override void Refresh() { }
}

/// <summary>The filters' button as a row that scrolls with the songs.</summary>
public sealed class SongCollection_SongList_FilterItem : SongCollection_SongList_PrefabItem
{
    [Authored] SongCollection_FilterButton? filterButton = null;

    public override void Refresh()
    {
        if (filterButton) filterButton.Refresh();
    }
}

/// <summary>How many of the listed songs the player has, and the filter that chose them.</summary>
public sealed class SongCollection_SongList_YourSongsCountItem : SongCollection_SongList_PrefabItem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SongCollectionFilterModel filterModel = null!;

    [Authored] TamberText? filterTitleLabel = null, countLabel = null;
    [Authored] bool showOutOfTotal = false;

    public override void Refresh()
    {
        if (Config?.Provider is not { } list) return;
        SongCollectionScreen.ShowSongCount(countLabel, list.OwnedSongsInListCount, showOutOfTotal ? list.TotalSongsInListCount : null);
        if (filterTitleLabel) filterTitleLabel.SetLoc(filterModel.ActiveFilters.FirstOrDefault()?.GetName(gameConfig));
    }
}

/// <summary>The header above a section of songs.</summary>
public sealed class SongCollection_SongList_HeaderItem : SongCollection_SongList_PrefabItem
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] TamberText title = null!;
    [Authored] TamberText? explanation = null;

    public override void Refresh()
    {
        if (Config is not { } data) return;
        title.SetLoc(data.TitleId);
        if (!explanation) return;
        // The names of these filters would only repeat the title above.
        var isSaid = data.OnlyFilter?.Type is SongCollectionFilterType.UnownedSongs or SongCollectionFilterType.DisabledSongs;
        if (data is { NumSongs: { } count, OnlyFilter: { } filter } && !isSaid)
            explanation.SetLoc(TamberLang.GetTranslator("collection-filtered")
                .Bind("filter", filter.GetName(gameConfig)).Bind("num", count));
        else if (data.NumSongs is { } found) explanation.SetLoc(found);
        else if (data.ExplanationId.Length > 0) explanation.SetLoc(data.ExplanationId);
        else explanation.ClearLoc();
    }
}

/// <summary>Shows the progress of all downloads. The elements in its prefab update themselves.</summary>
public sealed class SongCollection_SongList_TotalDownloadItem : SongCollection_SongList_PrefabItem;

/// <summary>Says how the deluxe songs below it are won. A button opens a longer explanation.</summary>
public sealed class SongCollection_SongList_DeluxeUnlockItem : BaseListItem<SongCollection_SongListItemData>
{
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly DeluxeBeatmapsClient deluxeBeatmapsClient = null!;
    [Inject] readonly ScreenManager screenManager = null!;

    [Authored] UIButton deluxeInfoButton = null!;
    [Authored] TamberText? unlocksDescription = null;
    [Authored] GradeElement? unlocksAtGrade = null;

    [Inject]
    void Listen() => deluxeInfoButton.AddListener(() =>
        screenManager.RequestDialog<DeluxeUnlockedStandaloneDialog>(static dialog => dialog.Setup(showExplained: true)));

    public override void Refresh()
    {
        var grade = deluxeBeatmaps.GradeToAddSongToBox;
        if (unlocksAtGrade) unlocksAtGrade.Setup(grade);
        if (unlocksDescription && grade != null) unlocksDescription.SetLoc(deluxeBeatmapsClient.GetUnlockText());
    }
}
