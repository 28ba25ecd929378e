using Kestrine.Game.Widgets.Songs;
using Quillon.UI.Lists;

namespace Kestrine.Screens.Collection;

/// <summary>A horizontal list of the genres that songs can be filtered by.</summary>
public sealed class SongTagListFiller : TamberListFiller<SongTagListItem, SongGenreTemplate>
{
    const float ScrollTime = 0.2f;

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SongCollectionFilterModel filterModel = null!;

    [Authored] bool AutoFillWithAllTags = true;

    [Inject]
    void Listen(Signal<SongCollectionFilterChangedSignal> filterChanged) => filterChanged.Add(_ => ShowActive(ScrollTime), this);

    protected override void PostInject()
    {
        if (!AutoFillWithAllTags) return;
        Setup([.. gameConfig.SongGenres.Where(static genre => genre.showInSongCollectionList)]);
        SetDirty();
    }

    protected override void OnStarted()
    {
        GetFlowList().Initialize();
        ShowActive(seconds: 0);
    }

    /// <summary>Scrolls to the genre that was chosen last, which may have been tapped on a song.</summary>
    void ShowActive(float seconds)
    {
        var tag = filterModel.ActiveFilters.FindLast(static filter => filter.songTag != null)?.songTag;
        var index = tag?.GetGenreTemplate(gameConfig) is { } genre ? GetConfigIndex(genre) : -1;
        if (index < 0 || ActiveElements.Exists(chip => chip.Index == index && IsInSight(chip))) return;
        GetFlowList().ScrollToListItem(
            index, FlowBaseScroll.ListAnchor.Middle, FlowBaseScroll.ItemAnchor.Middle, scrollDelta: seconds * 1000);
    }

    bool IsInSight(SongTagListItem chip)
    {
        var area = chip.Rect.ScreenArea;
        var window = GetFlowList().Window.ScreenArea;
        return area.Min.X >= window.Min.X && area.Max.X <= window.Max.X;
    }
}

/// <summary>A genre in the list. It is lit while the songs are filtered by it.</summary>
public sealed class SongTagListItem : BaseListItem<SongGenreTemplate>
{
    [Inject] readonly SongCollectionFilterModel filterModel = null!;
    [Inject] readonly Signal<SongCollectionFilterChangedSignal> filterChanged = null!;

    [Authored] SongTagElement? element = null;
    [Authored] FlowMultiToggle? state = null;

    protected override void AddListeners() => filterChanged.Add(ShowState);
    protected override void RemoveListeners() => filterChanged.Remove(ShowState);

    /// <summary>Updates the row, since the filters may have changed while it was disabled.</summary>
    protected override void OnEnabled()
    {
        base.OnEnabled();
        Refresh();
    }

    public override void Refresh()
    {
        if (Config == null) return;
        if (element) element.Setup(Config);
        if (state) state.Setup();
        ShowState(default);
    }

    void ShowState(SongCollectionFilterChangedSignal _)
    {
        if (state) state["Active"] = Config?.GenreTag is { } tag && filterModel.IsFilterActive(tag);
    }
}
