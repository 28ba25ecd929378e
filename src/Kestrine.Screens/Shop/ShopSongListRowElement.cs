/*
 * Fills a pool of song tiles and of buttons for missing liked songs from the row's data. OnCreated
 * attaches the clicks of the authored elements; Refresh then adds copies where the pool is too
 * small, sets up as many as the row needs and hides the rest. The click handlers read Config when
 * they run, so a row that gets new data reports to the new provider.
 */
using Quillon.UI.Lists;

namespace Kestrine.Screens.Shop;

public sealed class ShopSongListRowElement : BaseListItem<ShopSongListRowData>
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    /// <summary>The elements for the row's songs. If there are more songs, the last element is copied.</summary>
    [Authored] ShopSongListSongElement[] songs = [];
    [Authored] UIButton[] missingLikeSlots = [];

    protected override void OnCreated()
    {
        foreach (var tile in songs) Listen(tile);
        foreach (var slot in missingLikeSlots) Listen(slot);
    }

    void Listen(ShopSongListSongElement tile)
    {
        tile.Chosen += beatmap => Config?.Provider.Preview(beatmap);
        tile.LikeToggled += beatmap => Config?.Provider.LikeToggleClicked(beatmap);
    }

    void Listen(UIButton slot) => slot.AddListener(() => Config?.Provider.ChooseWishes());

    void MakeRoom<T>(ref T[] places, int count, Action<T> listen) where T : Component
    {
        // With 3 places and a count of 5, this adds two copies, each a sibling directly after the
        // previous last one. An empty array stays empty, since there is nothing to copy.
        while (places is [.., var last] && places.Length < count)
        {
            var copy = vantorFactory.InstantiateFromPrefab(last, last.Object.Parent)!;
            copy.Object.SiblingIndex = last.Object.SiblingIndex + 1;
            // OnCreated reached only the authored elements, so a copy has to be connected here.
            listen(copy);
            places = [.. places, copy];
        }
    }

    public override void Refresh()
    {
        if (Config is not { } row) return;
        MakeRoom(ref songs, row.Songs.Count, Listen);
        MakeRoom(ref missingLikeSlots, row.MissingLikedSongSlots, Listen);
        for (var i = 0; i < songs.Length; i++)
        {
            songs[i].Object.Active = i < row.Songs.Count;
            if (i < row.Songs.Count) songs[i].Setup(
                row.Songs[i], isPlaying: row.Songs[i] == row.Provider.CurrentlyPlaying, row.FeaturedSongs.Contains(row.Songs[i]),
                isAboutToUnlock: row.Provider.AboutToUnlock.Contains(row.Songs[i]), isLate: row.LateSongs.Contains(row.Songs[i]));
        }
        for (var i = 0; i < missingLikeSlots.Length; i++) missingLikeSlots[i].Object.Active = i < row.MissingLikedSongSlots;
    }

    /// <summary>
    /// Skips hidden tiles, because Refresh doesn't set them up and they still hold the song of an
    /// earlier row.
    /// </summary>
    public void PlayJustUnlocked(IEnumerable<BeatmapTemplate> won)
    {
        foreach (var tile in songs)
            if (tile.Object.Active && won.Contains(tile.Song)) tile.PlayJustUnlocked();
    }
}

/// <summary>A heading for the songs that the player already has.</summary>
public sealed class ShopSongListUnlockedElement : BaseListItem<ShopSongListRowData>
{
    public override void Refresh() { }
}
