using Kestrine.Game.Sound;
using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Payments;
using Kestrine.Screens.SongCarousels;

namespace Kestrine.Screens.Shop;

/// <summary>Which songs an offer may bring, how many of them, and what is heard of them. One without any fields is only heard.</summary>
public sealed class ShopItemSongs : Component
{
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly ShopItemLocHelper shopItemLocHelper = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;

    [Authored] TamberText? songCount = null;
    /// <summary>For the number of songs, with "amount", "songText" and "boxText", where the usual words don't fit.</summary>
    [Authored] string totalSongPullsTextLocId = "";
    /// <summary>How many songs its box gives, out of how many that the player lacks.</summary>
    [Authored] TamberText? totalSongCountText = null;
    /// <summary>All its songs, for an offer that has room for them.</summary>
    [Authored] ShopSongListElement? songListElement = null;
    /// <summary>Its songs introduce themselves one after another while the offer may be heard.</summary>
    [Authored] SongCarouselView? songCarousel = null;
    /// <summary>For offers that hold fewer songs than they show.</summary>
    [Authored] TamberText? songsOfThese = null;
    /// <summary>For who would take another difficulty of their song for a new song.</summary>
    [Authored] TamberText? newVersions = null;
    /// <summary>Covers, the front one first; they show the offer's songs in that order, after those that it features.</summary>
    [Authored] SongInfoElement[] songs = [];

    BeatmapTemplate? focusSong;
    bool hasAudioFocus;

    public bool HasMusic => focusSong != null || HasCarousel;
    bool HasCarousel => songCarousel && songCarousel.Object.Active;

    /// <param name="hasPicture">It takes the place of the covers.</param>
    /// <param name="onIntroduced">Told of each song when its turn in the carousel comes.</param>
    public void Setup(ShopOffer offer, bool hasPicture, Action<BeatmapTemplate>? onIntroduced)
    {
        ShowSongCount(offer);
        if (totalSongCountText) totalSongCountText.SetLoc(shopItemLocHelper.GetSongPoolLoc(offer.Item as LegacyShopItem));
        if (songListElement) songListElement.Setup(offer);
        if (songsOfThese)
        {
            // Wishes come and go, so a box of them always says it.
            songsOfThese.Object.Active = offer.WishlistBox != null || IsDrawn(offer);
            songsOfThese.SetLoc(offer.WishlistBox != null
                ? TamberLang.GetTranslator("gacha-box-content-info-wish-list").Bind("pullCount", offer.SongCount)
                : TamberLang.GetTranslator(BringsVersions(offer) ? "shop-versions-of-these" : "shop-songs-of-these")
                    .Bind("amount", offer.SongCount));
        }
        if (newVersions)
        {
            newVersions.Object.Active = HasNewVersions(offer);
            newVersions.SetLoc(offer.Songs.Count == 1 ? "shop-new-version" : "shop-new-versions");
        }
        var hasCovers = ShowCovers(offer, hasPicture);
        focusSong = offer.Item switch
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
        else if (hasFocus && focusSong?.Song is { } song) appMusicSelector.SelectMusic(song);
    }

    public void PauseCarousel(bool pause)
    {
        if (songCarousel) songCarousel.PauseBehaviour(pause);
    }

    /// <summary>The player has won these with the offer.</summary>
    public void ShowWon(ShopOffer? offer, IReadOnlyList<BeatmapTemplate> won)
    {
        if (songListElement && won.Count > 0 && Object.ActiveInHierarchy) StartRoutine(songListElement.ShowWon(offer, won));
    }

    /// <summary>A picture promises what may still come. Who has all of it sees what there was.</summary>
    IReadOnlyList<BeatmapTemplate> LeaveOutOwned(IReadOnlyList<BeatmapTemplate> songs) =>
        songs.Where(song => !userBeatmaps.IsOwned(song)).ToList() is { Count: > 0 } others ? others : songs;

    /// <summary>It may give what the player has already in another difficulty.</summary>
    bool HasNewVersions(ShopOffer offer) => (offer.PossibleSongs ?? offer.Songs).Any(song => !userBeatmaps.IsOwned(song) && userBeatmaps.IsNewVersion(song));

    /// <summary>It may give one song in several difficulties, or in another than is owned: fewer songs than it would promise.</summary>
    bool BringsVersions(ShopOffer offer) => HasNewVersions(offer) || offer.SongCount > 1
        && (offer.PossibleSongs ?? offer.Songs).Distinct().Where(song => !userBeatmaps.IsOwned(song))
            .GroupBy(static song => song.Song).Any(static versions => versions.Count() > 1);

    /// <summary>Luck only picks among those that the player hasn't got: if all of these come, there is nothing to say.</summary>
    bool IsDrawn(ShopOffer offer) =>
        offer.SongCount > 0 && offer.SongCount < offer.Songs.Distinct().Count(song => !userBeatmaps.IsOwned(song));

    void ShowSongCount(ShopOffer offer)
    {
        if (!songCount) return;
        var hasVersions = BringsVersions(offer);
        var (isOne, isDeluxe) = (offer.SongCount == 1, offer.IsDeluxe);
        songCount.Object.Active = offer.SongCount > 0;
        songCount.SetLoc(TamberLang
            .GetTranslator(offer.WishlistBox != null ? "shopitem-gachabox-totalwishlist"
                : totalSongPullsTextLocId != "" ? totalSongPullsTextLocId : (isOne, hasVersions, IsDrawn(offer)) switch
                {
                    (true, true, true) => "shop-one-random-version",
                    (true, true, false) => "shop-one-song-version",
                    (true, false, true) => "shop-one-random-song",
                    (true, false, false) => "shop-one-song",
                    // The covers beside it would be taken for those that come.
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
            : [.. LeaveOutOwned([.. (offer.FeaturedSongs ?? []).Concat(offer.Songs)]).DistinctBy(static song => song.Song).Take(songs.Length)];
        // Two lie on both sides of the middle, without one in front.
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
        // The offer has just gone back to its own colours.
        if (songCarousel.CurrentBeatmap is { } current) onIntroduced?.Invoke(current);
    }
}
