using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>What is special about an offer now, for templates that show it.</summary>
public sealed class ShopItemElementState : TypedFlowMultiToggle<ShopItemElementState.State>
{
    public enum State
    {
        ShowTimer, MaxPurchaseLimitReached, ShowMaxPurchases, ShowGachaBoxInformation, ShowCurrencyRewardInformation, ShowBuyButton,
        /// <summary>Its picture is a box that is on offer for a while, or a plain one.</summary>
        ShowBundle, ShowDefault,
        ShowSongCarousel,
        /// <summary>No plain picture shows the currency.</summary>
        ShowExtraCurrencyRewardInformation,
        ShowFeaturedSong, ContainsWishListBox, CanBuy, CanWatchVideoAdToPurchase, WaitingForVideoCooldownToPurchase,
        /// <summary>The daily gift can be had, be it for an ad.</summary>
        ShowRooster,
        /// <summary>It was paid for, and the money hasn't arrived.</summary>
        Pending,
        SongOwned,
        /// <summary>What it gives was bought before and not used yet.</summary>
        CurrencyOwned,
        InCooldown,
        /// <summary>Never on: a lower price is told on the button.</summary>
        Discount,
        /// <summary>The first song of a showdown's box costs nothing.</summary>
        PriceModified, FreeFTUESong,
        /// <summary>It shows an offer by now, with all its pictures.</summary>
        Setup,
        /// <summary>The player sees it for the first time.</summary>
        New,
    }

    [Inject] readonly BuyingHelperIAPV2 buyingHelperIAPV2 = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly DailyGiftAd dailyGiftAd = null!;
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;

    /// <param name="canShowPicture">Its template has a place for the picture that the configuration names.</param>
    public void Refresh(ShopOffer offer, bool canShowPicture)
    {
        Setup();
        var gift = offer.Item is LegacyShopItem item && dailyGiftAd.IsGift(item.GetTemplate()) ? item : null;
        var ad = gift == null ? DailyGiftAd.State.None : dailyGiftAd.GetState(gift);
        this[State.ShowTimer] = !offer.HidesEnd || offer.IsSoldOut;
        this[State.MaxPurchaseLimitReached] = offer.IsSoldOut && ad == DailyGiftAd.State.None;
        this[State.ShowMaxPurchases] = offer.PurchaseLimit > 0;
        this[State.ShowGachaBoxInformation] = offer.Rewards.OfType<GachaBoxRewardTemplate>().Any();
        this[State.ShowCurrencyRewardInformation] = offer.Rewards.OfType<CurrencyRewardTemplate>().Any();
        this[State.ShowBuyButton] = this[State.CanBuy] =
            !offer.IsSoldOut && (offer.WishlistBox == null || likedBeatmapsSystem.HasEnoughLikedSongsToOpen());
        var visuals = (offer.Item as LegacyShopItem)?.GetVisuals();
        this[State.ShowBundle] = visuals?.BundleBoxImage != null;
        this[State.ShowDefault] = canShowPicture && visuals is { DefaultImage: not null, BundleBoxImage: null };
        this[State.ShowSongCarousel] = offer.CarouselSongs.Count > 0;
        this[State.ShowExtraCurrencyRewardInformation] = this[State.ShowCurrencyRewardInformation] && !this[State.ShowDefault];
        this[State.ShowFeaturedSong] = offer.FeaturedSongs is { Count: > 0 };
        this[State.ContainsWishListBox] = offer.WishlistBox != null;
        this[State.CanWatchVideoAdToPurchase] = ad == DailyGiftAd.State.Ready;
        this[State.WaitingForVideoCooldownToPurchase] = ad == DailyGiftAd.State.Waiting;
        this[State.ShowRooster] = gift != null && !offer.IsSoldOut;
        this[State.Pending] = buyingHelperIAPV2.IsPending(offer);
        this[State.SongOwned] = offer.Item is FeaturedSongShopItem song && userBeatmaps.IsOwned(song.Beatmap);
        this[State.CurrencyOwned] = offer.Use != null;
        this[State.InCooldown] = offer is { Item: PlayerNameChangeShopItem, IsSoldOut: true };
        this[State.PriceModified] = this[State.FreeFTUESong] = offer is { Item: LeaderboardEventBundleShopItem, IsFree: true };
    }

    public void ShowArrival(bool isLoaded, bool isNew) => (this[State.Setup], this[State.New]) = (isLoaded, isLoaded && isNew);
}
