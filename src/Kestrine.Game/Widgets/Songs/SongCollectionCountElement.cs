namespace Kestrine.Game.Widgets.Songs;

/// <summary>How many songs the player has, whatever their difficulties.</summary>
public sealed class SongCollectionCountElement : UIElement
{
    [Inject] readonly UserBeatmaps beatmaps = null!;

    [Authored] TamberText? text = null;

    [Inject]
    void Listen(Signal<SongCollectionDataChanged> collectionChanged) => collectionChanged.Add(_ => Refresh(), this);

    protected override void OnEnabled() => Refresh();

    public void Refresh() => UIUtils.TrySetLoc(text,
        TamberLang.GetTranslator("songcollection-header-count").Bind("num", beatmaps.UnlockedSongsWithoutFtueSongs.Count()));
}
