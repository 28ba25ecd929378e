using Kestrine.Game.Sound;
using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Payments;
using Kestrine.Screens.SongCarousels;

namespace Kestrine.Screens.Shop;

/// <summary>
/// Shows which songs an offer may give and how many of them, and lets the player hear them. In templates that set none of the fields, the
/// songs can only be heard.
/// </summary>
public sealed class ShopItemSongs : Component
{
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly ShopItemLocHelper shopItemLocHelper = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;

    [Authored] TamberText? songCount = null;
    /// <summary>
    /// The id of a text that replaces the default text for the number of songs. It can have the placeholders "amount", "songText" and
    /// "boxText".
    /// </summary>
    [Authored] string totalSongPullsTextLocId = "";
    /// <summary>Shows how many songs the offer's box gives, and how many of its possible songs the player doesn't have yet.</summary>
    [Authored] TamberText? totalSongCountText = null;
    /// <summary>A list of all songs in the offer, for templates that have room for it.</summary>
    [Authored] ShopSongListElement? songListElement = null;
    /// <summary>Shows the offer's songs one after another, and plays them while the offer has the audio focus.</summary>
    [Authored] SongCarouselView? songCarousel = null;
    /// <summary>Says how many of the visible songs the offer gives, if it doesn't give all of them.</summary>
    [Authored] TamberText? songsOfThese = null;
    /// <summary>
    /// Says that the offer contains other difficulties of songs that the player already has. Without this text, they could be mistaken for
    /// new songs.
    /// </summary>
    [Authored] TamberText? newVersions = null;
    /// <summary>
    /// Covers of songs, starting with the front one. They show the offer's featured songs first, and then its other songs.
    /// </summary>
    [Authored] SongInfoElement[] songs = [];

    BeatmapTemplate? focusBeatmap;
    bool hasAudioFocus;

    public bool HasMusic => focusBeatmap != null || HasCarousel;
    bool HasCarousel => songCarousel && songCarousel.Object.Active;

    /// <param name="hasPicture">Whether there is a picture that replaces the covers.</param>
    /// <param name="onIntroduced">Called for each song that the carousel shows.</param>
    public void Setup(ShopOffer offer, bool hasPicture, Action<BeatmapTemplate>? onIntroduced)
    {
        ShowSongCount(offer);
        if (totalSongCountText) totalSongCountText.SetLoc(shopItemLocHelper.GetSongPoolLoc(offer.Item as LegacyShopItem));
        if (songListElement) songListElement.Setup(offer);

        if (songsOfThese)
        {
            // For a wishlist box, this text is always visible, since the wishlist may change.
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

    /// <summary>Marks the songs that the offer has just given to the player.</summary>
    public void ShowWon(ShopOffer? offer, IReadOnlyList<BeatmapTemplate> won)
    {
        if (songListElement && won.Count > 0 && Object.ActiveInHierarchy) StartRoutine(songListElement.ShowWon(offer, won));
    }

    /// <summary>
    /// Removes the songs that the player owns, since covers should show only what the offer can still give. If the player owns all of them,
    /// returns all.
    /// </summary>
    IReadOnlyList<BeatmapTemplate> LeaveOutOwned(IReadOnlyList<BeatmapTemplate> beatmaps) =>
        beatmaps.Where(beatmap => !userBeatmaps.IsOwned(beatmap)).ToList() is { Count: > 0 } others ? others : beatmaps;

    /// <summary>Whether the offer may give another difficulty of a song that the player already has.</summary>
    bool HasNewVersions(ShopOffer offer) =>
        (offer.PossibleSongs ?? offer.Songs).Any(beatmap => !userBeatmaps.IsOwned(beatmap) && userBeatmaps.IsNewVersion(beatmap));

    /// <summary>
    /// Whether the offer may give the same song in several difficulties, or another difficulty of a song that the player has. If so, the
    /// number of different songs may be lower than the offer's number of songs.
    /// </summary>
    bool BringsVersions(ShopOffer offer) => HasNewVersions(offer) || offer.SongCount > 1
        && (offer.PossibleSongs ?? offer.Songs).Distinct().Where(beatmap => !userBeatmaps.IsOwned(beatmap))
            .GroupBy(static beatmap => beatmap.Song).Any(static versions => versions.Count() > 1);

    /// <summary>Whether the offer gives only some of the songs that the player doesn't have, chosen at random.</summary>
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
                    // If the text didn't say "random", the player would expect the songs on the covers.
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

    /// <summary>Shows the covers of the offer's songs.</summary>
    /// <returns>False if there are no covers to show, or if the template has no room for them.</returns>
    bool ShowCovers(ShopOffer offer, bool hasPicture)
    {
        var hidesSongs = hasPicture
            || (offer.Item as LegacyShopItem)?.GetVisuals() is { CarouselVisibility: ShopItemCarouselOptions.NeverShow };
        BeatmapTemplate[] covers = hidesSongs ? []
            : [.. LeaveOutOwned([.. (offer.FeaturedSongs ?? []).Concat(offer.Songs)])
                .DistinctBy(static beatmap => beatmap.Song).Take(songs.Length)];
        // If there are only two covers, they appear to the left and the right of the middle, and the front element is hidden.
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
        // The look has just been reset to the offer's own colours, so it has to change to the song's colours again.
        if (songCarousel.CurrentBeatmap is { } current) onIntroduced?.Invoke(current);
    }
}
