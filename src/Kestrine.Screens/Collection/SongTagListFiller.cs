using Kestrine.Game.Widgets.Songs;
using Quillon.UI.Lists;

namespace Kestrine.Screens.Collection;

/// <summary>The genres that songs can be picked out by, side by side.</summary>
public sealed class SongTagListFiller : TamberListFiller<SongTagListItem, SongGenreTemplate>
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] bool AutoFillWithAllTags = true;

    protected override void PostInject()
    {
        if (!AutoFillWithAllTags) return;
        Setup([.. gameConfig.SongGenres.Where(static genre => genre.showInSongCollectionList)]);
        SetDirty();
    }
}

/// <summary>A genre, lit while its songs are picked out.</summary>
public sealed class SongTagListItem : BaseListItem<SongGenreTemplate>
{
    [Inject] readonly SongCollectionFilterModel filterModel = null!;
    [Inject] readonly Signal<SongCollectionFilterChangedSignal> filterChanged = null!;

    [Authored] SongTagElement? element = null;
    [Authored] FlowMultiToggle? state = null;

    protected override void AddListeners() => filterChanged.Add(ShowState);
    protected override void RemoveListeners() => filterChanged.Remove(ShowState);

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
