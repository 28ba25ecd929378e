using Quillon.UI.Lists;

namespace Kestrine.Screens.Shop;

public sealed class ShopSongListRowElement : BaseListItem<ShopSongListRowData>
{
    [Authored] ShopSongListSongElement[] songs = [];
    [Authored] UIButton[] missingLikeSlots = [];

    protected override void OnCreated()
    {
        foreach (var tile in songs)
        {
            tile.Chosen += song => Config?.Provider.Preview(song);
            tile.LikeToggled += song => Config?.Provider.LikeToggleClicked(song);
        }
        missingLikeSlots.TryAddListener(() => Config?.Provider.ChooseWishes());
    }

    public override void Refresh()
    {
        if (Config is not { } row) return;
        for (var i = 0; i < songs.Length; i++)
        {
            songs[i].Object.Active = i < row.Songs.Count;
            if (i < row.Songs.Count) songs[i].Setup(
                row.Songs[i], isPlaying: row.Songs[i] == row.Provider.CurrentlyPlaying, row.FeaturedSongs.Contains(row.Songs[i]));
        }
        for (var i = 0; i < missingLikeSlots.Length; i++) missingLikeSlots[i].Object.Active = i < row.MissingLikedSongSlots;
    }

    public void PlayJustUnlocked(IEnumerable<BeatmapTemplate> won)
    {
        foreach (var tile in songs)
            if (tile.Object.Active && won.Contains(tile.Song)) tile.PlayJustUnlocked();
    }
}

/// <summary>Says that the player has the songs that follow.</summary>
public sealed class ShopSongListUnlockedElement : BaseListItem<ShopSongListRowData>
{
    public override void Refresh() { }
}
