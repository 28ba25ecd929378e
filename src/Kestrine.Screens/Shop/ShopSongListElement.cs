using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Payments;
using Quillon.UI.Lists;

namespace Kestrine.Screens.Shop;

/// <summary>
/// Shows the covers of all songs that an offer may give, beginning with those that the player doesn't have. Tapping a cover lets the player
/// hear the song, and tapping its heart adds it to the wishlist. If there is only one song, its cover is larger.
/// </summary>
public sealed class ShopSongListElement : TamberListFiller<BaseListItem<ShopSongListRowData>, ShopSongListRowData>
{
    const float ScrollSeconds = 0.8f, MostScrollSeconds = 1.5f, ColourSeconds = 0.3f;
    /// <summary>Seconds between scrolling to a new song and marking it.</summary>
    const double TimeToFindSong = 0.5;

    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserLikedBeatmaps userLikedBeatmaps = null!;
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;
    [Inject] readonly SongLikes songLikes = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly Signal<ShopSongListChangedEvent> listChanged = null!;

    [Authored] int songsPerRow = 3;
    [Authored] ShopSongListRowElement songsRowPrefab = null!;
    [Authored] ShopSongListRowElement? largeSongRowPrefab = null;
    [Authored] ShopSongListUnlockedElement unlockedMessageElementPrefab = null!;
    /// <summary>Gives the list the height of its rows. Null if the list has a fixed size.</summary>
    [Authored] LayoutElement? room = null;
    /// <summary>The background, which has the colours of the song that is being played.</summary>
    [Authored] SongBackgroundElement? background = null;
    [Authored] float maxHeight = 0;
    /// <summary>Whether songs that the player owns are listed after all others.</summary>
    [Authored] bool setsOwnedSongsApart = true;

    /// <summary>Raised when the player taps an empty place on the wishlist, to choose a song for it.</summary>
    public event Action? GotoWishlistClicked;
    public event Action<BeatmapTemplate>? Previewed;

    public BeatmapTemplate? CurrentlyPlaying { get; private set; }
    /// <summary>Songs that the player has just won. They are marked after the list has scrolled to them.</summary>
    public IReadOnlyList<BeatmapTemplate> AboutToUnlock { get; private set; } = [];

    [Inject]
    void Listen(Signal<LikedBeatmapsUpdatedEvent> likedBeatmapsUpdated)
    {
        foreach (var row in (Component?[])[songsRowPrefab, largeSongRowPrefab, unlockedMessageElementPrefab])
            GameObjectUtils.SetActiveIfExists(row, false);
        likedBeatmapsUpdated.Add(_ => RefreshActiveElements(), this);
    }

    protected override BaseListItem<ShopSongListRowData> GetItemPrefab(int index) => Configs[index] switch
    {
        { ShowSongsUnlockedMessage: true } => unlockedMessageElementPrefab,
        { Songs.Count: 1, MissingLikedSongSlots: 0 } when Configs.Count == 1 && largeSongRowPrefab => largeSongRowPrefab,
        _ => songsRowPrefab,
    };

    /// <summary>Shows an offer's songs, and scrolls to the one that the player hopes to get.</summary>
    public void Setup(ShopOffer? offer)
    {
        Setup(offer?.Songs ?? [], isWishlistBox: offer?.WishlistBox != null, offer?.IntendedSong, offer?.FeaturedSongs, offer?.LateSongs);
        if (offer?.IntendedSong is { } wanted) GoToBeatmap(wanted);
    }

    /// <param name="isWishlistBox">
    /// Whether the songs are from a wishlist box. If so, the list also shows the songs on the player's wishlist, and an empty place for
    /// each song that is missing there.
    /// </param>
    /// <param name="previewSong">The song to play. If null, the first song that the player doesn't have is played.</param>
    /// <param name="featured">
    /// Songs that are marked and come first. The others are sorted by title. If null, all songs keep their order.
    /// </param>
    /// <param name="late">Songs that are marked because the player would get them too late to play them in their event.</param>
    public void Setup(
        IEnumerable<BeatmapTemplate> beatmaps, bool isWishlistBox = false, BeatmapTemplate? previewSong = null,
        IReadOnlyList<BeatmapTemplate>? featured = null, IReadOnlyList<BeatmapTemplate>? late = null)
    {
        var all = beatmaps.Distinct().ToLookup(beatmap => setsOwnedSongsApart && userBeatmaps.IsOwned(beatmap));
        List<BeatmapTemplate> unowned = [.. all[false]];
        if (isWishlistBox)
            unowned = [.. unowned.Union(userLikedBeatmaps.GetLikedBeatmaps()
                .Where(beatmap => beatmap != null && !userBeatmaps.IsOwned(beatmap)))];
        if (featured != null)
            unowned = [.. featured.Where(unowned.Contains), .. unowned.Except(featured).OrderBy(TitleOrder.Of)];
        var missing = isWishlistBox ? Math.Max(1, likedBeatmapsSystem.GetTotalRequiredLikedBeatmapsForBoxSlot() - unowned.Count) : 0;

        List<ShopSongListRowData> rows = [.. unowned.Cast<BeatmapTemplate?>().Concat(Enumerable.Repeat<BeatmapTemplate?>(null, missing))
            .Chunk(songsPerRow)
            .Select(row => new ShopSongListRowData(this, [.. row.OfType<BeatmapTemplate>()], row.Count(static beatmap => beatmap == null))
            {
                FeaturedSongs = featured ?? [], LateSongs = late ?? [],
            })];
        if (all[true].Any()) rows.Add(new(this, [], 0, ShowSongsUnlockedMessage: true));
        rows.AddRange(all[true].Chunk(songsPerRow).Select(row => new ShopSongListRowData(this, row, 0) { FeaturedSongs = featured ?? [] }));

        Object.Active = rows.Count > 0;
        AboutToUnlock = [];
        Setup(rows);
        if (room) room.Preferred = room.Preferred with { Y = Math.Min(maxHeight, GetScrollHeight()) };
        SetDirty();
        ScrollToTop();
        CurrentlyPlaying = null;
        if (background) background.Object.Active = rows.Count > 0;
        if ((previewSong ?? unowned.FirstOrDefault()) is { } first) Preview(first);
    }

    /// <summary>Returns the row of a song, or the first row if the song isn't in the list.</summary>
    int FindRow(BeatmapTemplate beatmap) => Math.Max(0, Configs.ToList().FindIndex(row => row.Songs.Contains(beatmap)));

    public void ScrollToTop()
    {
        if (GetFlowList().Initialized) GetFlowList().GoToStart();
    }

    public void GoToBeatmap(BeatmapTemplate beatmap) =>
        GetFlowList().GoToListItem(FindRow(beatmap), FlowBaseScroll.ListAnchor.Middle, FlowBaseScroll.ItemAnchor.Middle);

    public IEnumerator ScrollToBeatmap(BeatmapTemplate beatmap)
    {
        GetFlowList().ScrollToListItem(
            FindRow(beatmap), FlowBaseScroll.ListAnchor.Middle, FlowBaseScroll.ItemAnchor.Middle, scrollDelta: ScrollSeconds * 1000);
        // If the list is hidden in the meantime, the scrolling never ends. There has to be a time limit, since the caller may have locked
        // the input.
        var deadline = Time.Now + MostScrollSeconds;
        while (Scrolling && Time.Now < deadline) yield return null;
        GetFlowList().ResetScroll();
    }

    /// <summary>Shows the songs that the offer has just given: scrolls to their new position in the list, and marks them there.</summary>
    public IEnumerator ShowWon(ShopOffer? offer, IReadOnlyList<BeatmapTemplate> beatmaps)
    {
        using var inputLock = eventBus.LockInteraction("PlaylistBox Scroll To Reward");
        Setup(offer);
        PrepareForJustUnlocked(beatmaps);
        Preview(beatmaps[0]);
        ScrollToTop();
        yield return null;
        yield return ScrollToBeatmap(beatmaps[0]);
        yield return new WaitSeconds(TimeToFindSong);
        PlayJustUnlocked(beatmaps);
    }

    public void PrepareForJustUnlocked(IReadOnlyList<BeatmapTemplate> beatmaps)
    {
        AboutToUnlock = beatmaps;
        RefreshActiveElements();
    }

    public void PlayJustUnlocked(IEnumerable<BeatmapTemplate> beatmaps)
    {
        PrepareForJustUnlocked([]);
        foreach (var row in ActiveElements.OfType<ShopSongListRowElement>()) row.PlayJustUnlocked(beatmaps);
    }

    public void Preview(BeatmapTemplate beatmap)
    {
        CurrentlyPlaying = beatmap;
        RefreshActiveElements();
        listChanged.Dispatch(new(beatmap));
        Previewed?.Invoke(beatmap);
        if (background) background.Setup(beatmap.Song, animate: true, ColourSeconds);
        if (beatmap.Song is { } music) appMusicSelector.SelectMusic(music);
    }

    public void LikeToggleClicked(BeatmapTemplate beatmap) => songLikes.Toggle(beatmap);
    public void ChooseWishes() => GotoWishlistClicked?.Invoke();

    protected override void OnDisabled() => playSongScreenController.PlayCurrentSong();
}

/// <summary>A row of songs, which can be followed by empty places of the wishlist.</summary>
public sealed record ShopSongListRowData(
    ShopSongListElement Provider, IReadOnlyList<BeatmapTemplate> Songs, int MissingLikedSongSlots, bool ShowSongsUnlockedMessage = false)
{
    public IReadOnlyList<BeatmapTemplate> FeaturedSongs { get; init; } = [];
    public IReadOnlyList<BeatmapTemplate> LateSongs { get; init; } = [];
}
