using Kestrine.Game.Sound;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Shop;

/// <summary>The covers of all songs that an offer may give: first those that the player hasn't got. A tap lets one be heard. One alone is shown large.</summary>
public sealed class ShopSongListElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;

    [Authored] ShopSongListSongElement songElementPrefab = null!;
    [Authored] GridLayoutGroup grid = null!;
    [Authored] ScrollView scrollRect = null!;
    [Authored] LayoutElement room = null!;
    [Authored] float maxHeight = 0, scaleOfOne = 1;

    readonly List<ShopSongListSongElement> tiles = [];

    protected override void OnCreated() => songElementPrefab.Object.Active = false;

    public void Setup(IReadOnlyList<BeatmapTemplate> songs)
    {
        Object.Active = songs.Count > 0;
        while (tiles.Count < songs.Count)
        {
            var tile = vantorFactory.InstantiateFromPrefab(songElementPrefab, grid.Object)!;
            tile.Chosen += Preview;
            tiles.Add(tile);
        }
        BeatmapTemplate[] ordered = [.. songs.OrderBy(userBeatmaps.IsOwned)];
        for (var i = 0; i < tiles.Count; i++)
        {
            tiles[i].Object.Active = i < ordered.Length;
            if (i < ordered.Length) tiles[i].Setup(ordered[i], userBeatmaps.IsOwned(ordered[i]));
        }
        var scale = songs.Count == 1 ? scaleOfOne : 1;
        grid.Object.LocalScale = new(scale, scale, 1);
        var rows = (songs.Count + grid.Columns - 1) / grid.Columns;
        room.Preferred = room.Preferred with { Y = Math.Min(maxHeight, scale * rows * (grid.CellSize.Y + grid.Spacing.Y)) };
        scrollRect.NormalizedPosition = Vector2.UnitY;
        if (ordered.Length > 0) Preview(ordered[0]);
    }

    void Preview(BeatmapTemplate song)
    {
        foreach (var tile in tiles) tile.ShowPlaying(tile.Song == song);
        if (song.Song is { } music) appMusicSelector.SelectMusic(music);
    }

    protected override void OnDisabled() => playSongScreenController.PlayCurrentSong();
}
