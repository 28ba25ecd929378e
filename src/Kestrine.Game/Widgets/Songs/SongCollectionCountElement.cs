namespace Kestrine.Game.Widgets.Songs;

/// <summary>Shows how many songs the player has. A song counts once, however many of its difficulties they own.</summary>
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
