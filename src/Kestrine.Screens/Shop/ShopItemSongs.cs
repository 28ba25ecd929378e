using Kestrine.Game.Sound;
using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Payments;
using Kestrine.Screens.SongCarousels;

namespace Kestrine.Screens.Shop;

/// <summary>
/// Shows which songs an offer may give, and how many of them, and plays them. Without any fields set, it only plays them.
/// </summary>
public sealed class ShopItemSongs : Component
{
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly ShopItemLocHelper shopItemLocHelper = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;

    [Authored] TamberText? songCount = null;
    /// <summary>Replaces the usual text for the number of songs. It may contain "amount", "songText" and "boxText".</summary>
    [Authored] string totalSongPullsTextLocId = "";
    /// <summary>Says how many songs the offer's box gives, out of how many that the player lacks.</summary>
    [Authored] TamberText? totalSongCountText = null;
    /// <summary>Lists all songs of the offer, if the template has room for them.</summary>
    [Authored] ShopSongListElement? songListElement = null;
    /// <summary>Presents the offer's songs one after another, and plays them while the offer has the audio focus.</summary>
    [Authored] SongCarouselView? songCarousel = null;
    /// <summary>Says how many of the songs on show the offer gives, if it doesn't give them all.</summary>
    [Authored] TamberText? songsOfThese = null;
    /// <summary>
    /// Says that the offer gives other difficulties of songs that the player has, since these could be mistaken for new songs.
    /// </summary>
    [Authored] TamberText? newVersions = null;
    /// <summary>Covers, the front one first. They show the songs that the offer features, and then its others.</summary>
    [Authored] SongInfoElement[] songs = [];

    BeatmapTemplate? focusBeatmap;
    bool hasAudioFocus;

    public bool HasMusic => focusBeatmap != null || HasCarousel;
    bool HasCarousel => songCarousel && songCarousel.Object.Active;

    /// <param name="hasPicture">Whether a picture replaces the covers.</param>
    /// <param name="onIntroduced">Called for each song that the carousel presents.</param>
    public void Setup(ShopOffer offer, bool hasPicture, Action<BeatmapTemplate>? onIntroduced)
    {
        ShowSongCount(offer);
        if (totalSongCountText) totalSongCountText.SetLoc(shopItemLocHelper.GetSongPoolLoc(offer.Item as LegacyShopItem));
        if (songListElement) songListElement.Setup(offer);

        if (songsOfThese)
        {
            // A wishlist box always says it, since the player's wishes may change.
            songsOfThese.Object.Active = offer.WishlistBox != null || IsDrawn(offer);
            if (offer.WishlistBox != null)
                songsOfThese.SetLoc(TamberLang.GetTranslator("gacha-box-content-info-wish-list").Bind("pullCount", offer.SongCount));
            else
                songsOfThese.SetLoc(TamberLang.GetTranslator(BringsVersions(offer) ? "shop-versions-of-these" : "shop-songs-of-these")
                    .Bind("amount", offer.SongCount));
        }

        if (newVersions)
        {
            newVersions.Object.Active = HasNewVersions(offer);
            newVersions.SetLoc(offer.Songs.Count == 1 ? "shop-new-version" : "shop-new-versions");
        }

        var hasCovers = ShowCovers(offer, hasPicture);
        focusBeatmap = offer.Item switch
        {
            FeaturedSongShopItem => offer.Songs.FirstOrDefault(),
            LegacyShopItem pack => offer.FeaturedSongs?.FirstOrDefault()
                ?? (hasCovers ? pack.GetFirstGachaBoxReward()?.GachaBox?.box.GetCuratedBeatmaps().FirstOrDefault() : null),
            _ => null,
        };
        ShowCarousel(offer, onIntroduced);
    }

    public void SetAudioFocus(bool hasFocus)
    {
        hasAudioFocus = hasFocus;
        if (songCarousel && (HasCarousel || !hasFocus)) songCarousel.SetAudioFocus(hasFocus);
        else if (hasFocus && focusBeatmap?.Song is { } song) appMusicSelector.SelectMusic(song);
    }

    public void PauseCarousel(bool pause)
    {
        if (songCarousel) songCarousel.PauseBehaviour(pause);
    }

    /// <summary>Marks the songs that the player has just won with the offer.</summary>
    public void ShowWon(ShopOffer? offer, IReadOnlyList<BeatmapTemplate> won)
    {
        if (songListElement && won.Count > 0 && Object.ActiveInHierarchy) StartRoutine(songListElement.ShowWon(offer, won));
    }

    /// <summary>
    /// Leaves out the songs that the player owns, since covers promise what the offer can still give. If they own all songs, all are
    /// returned.
    /// </summary>
    IReadOnlyList<BeatmapTemplate> LeaveOutOwned(IReadOnlyList<BeatmapTemplate> beatmaps) =>
        beatmaps.Where(beatmap => !userBeatmaps.IsOwned(beatmap)).ToList() is { Count: > 0 } others ? others : beatmaps;

    /// <summary>Whether the offer may give a song in another difficulty than the player has it in.</summary>
    bool HasNewVersions(ShopOffer offer) =>
        (offer.PossibleSongs ?? offer.Songs).Any(beatmap => !userBeatmaps.IsOwned(beatmap) && userBeatmaps.IsNewVersion(beatmap));

    /// <summary>
    /// Whether the offer may give one song in several difficulties, or in another than the player has. Then it can't promise as many songs.
    /// </summary>
    bool BringsVersions(ShopOffer offer) => HasNewVersions(offer) || offer.SongCount > 1
        && (offer.PossibleSongs ?? offer.Songs).Distinct().Where(beatmap => !userBeatmaps.IsOwned(beatmap))
            .GroupBy(static beatmap => beatmap.Song).Any(static versions => versions.Count() > 1);

    /// <summary>Whether the offer draws some of its songs that the player lacks, rather than giving them all.</summary>
    bool IsDrawn(ShopOffer offer) =>
        offer.SongCount > 0 && offer.SongCount < offer.Songs.Distinct().Count(beatmap => !userBeatmaps.IsOwned(beatmap));

    void ShowSongCount(ShopOffer offer)
    {
        if (!songCount) return;
        var hasVersions = BringsVersions(offer);
        var isOne = offer.SongCount == 1;
        var isDeluxe = offer.IsDeluxe;

        songCount.Object.Active = offer.SongCount > 0;
        songCount.SetLoc(TamberLang
            .GetTranslator(offer.WishlistBox != null ? "shopitem-gachabox-totalwishlist"
                : totalSongPullsTextLocId != "" ? totalSongPullsTextLocId : (isOne, hasVersions, IsDrawn(offer)) switch
                {
                    (true, true, true) => "shop-one-random-version",
                    (true, true, false) => "shop-one-song-version",
                    (true, false, true) => "shop-one-random-song",
                    (true, false, false) => "shop-one-song",
                    // Without "random", the player would expect the songs on the covers.
                    (false, true, true) => "shop-random-versions",
                    (false, true, false) => "shop-song-versions",
                    (false, false, true) => "shop-random-songs",
                    _ => "shop-songs",
                })
            .Bind("amount", offer.SongCount)
            .Bind("songText", Lang.Tran(isOne ? "gacha-box-content-info-cards-songLoc" : "gacha-box-content-info-cards-songsLoc"))
            .Bind("boxText", Lang.Tran((isDeluxe, isOne) switch
            {
                (true, true) => "gacha-box-content-info-cards-deluxeBoxLoc",
                (true, false) => "gacha-box-content-info-cards-deluxeBoxesLoc",
                (false, true) => "gacha-box-content-info-cards-boxLoc",
                _ => "gacha-box-content-info-cards-boxesLoc",
            })));
    }

    /// <returns>False when there are none to show, or no room for them.</returns>
    bool ShowCovers(ShopOffer offer, bool hasPicture)
    {
        var hidesSongs = hasPicture
            || (offer.Item as LegacyShopItem)?.GetVisuals() is { CarouselVisibility: ShopItemCarouselOptions.NeverShow };
        BeatmapTemplate[] covers = hidesSongs ? []
            : [.. LeaveOutOwned([.. (offer.FeaturedSongs ?? []).Concat(offer.Songs)])
                .DistinctBy(static beatmap => beatmap.Song).Take(songs.Length)];
        // Two covers lie left and right of the middle. The front one is hidden.
        var first = covers.Length == 2 && songs.Length > 2 ? 1 : 0;
        for (var i = 0; i < songs.Length; i++)
        {
            var cover = covers.ElementAtOrDefault(i - first);
            songs[i].Object.Active = cover != null;
            if (cover != null) songs[i].Setup(cover);
        }
        return covers.Length > 0;
    }

    void ShowCarousel(ShopOffer offer, Action<BeatmapTemplate>? onIntroduced)
    {
        if (!songCarousel) return;
        songCarousel.Object.Active = offer.CarouselSongs.Count > 0;
        songCarousel.PreviewActiveSongs = hasAudioFocus;
        if (offer.CarouselSongs.Count == 0) return;
        songCarousel.Setup(LeaveOutOwned(offer.CarouselSongs), onIntroduced);
        // The offer's look was just reset to its own colours.
        if (songCarousel.CurrentBeatmap is { } current) onIntroduced?.Invoke(current);
    }
}
