using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>States that describe an offer's current situation, for templates that show it.</summary>
public sealed class ShopItemElementState : TypedFlowMultiToggle<ShopItemElementState.State>
{
    public enum State
    {
        ShowTimer, MaxPurchaseLimitReached, ShowMaxPurchases, ShowGachaBoxInformation, ShowCurrencyRewardInformation, ShowBuyButton,
        /// <summary>On if the offer has the picture of a bundle's box.</summary>
        ShowBundle,
        /// <summary>On if the offer has only a default picture, and the template can show it.</summary>
        ShowDefault,
        ShowSongCarousel,
        /// <summary>On if the offer gives a currency, but <see cref="ShowDefault"/> is off.</summary>
        ShowExtraCurrencyRewardInformation,
        ShowFeaturedSong, ContainsWishListBox, CanBuy, CanWatchVideoAdToPurchase, WaitingForVideoCooldownToPurchase,
        /// <summary>On if the offer is the daily gift, and the player can claim it now, possibly by watching an ad.</summary>
        ShowRooster,
        /// <summary>On if the player has begun to buy the offer, but the payment hasn't arrived yet.</summary>
        Pending,
        SongOwned,
        /// <summary>On if the player bought the offer earlier and hasn't used it yet.</summary>
        CurrencyOwned,
        InCooldown,
        /// <summary>Never on, since reduced prices are shown on the button.</summary>
        Discount,
        /// <summary>The same as <see cref="FreeFTUESong"/>.</summary>
        PriceModified,
        /// <summary>On if the offer is a showdown's box, and is free because it is the player's first.</summary>
        FreeFTUESong,
        /// <summary>On if the element shows an offer, and all its pictures have been loaded.</summary>
        Setup,
        /// <summary>On if the player sees the offer for the first time.</summary>
        New,
    }

    [Inject] readonly BuyingHelperIAPV2 buyingHelperIAPV2 = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly DailyGiftAd dailyGiftAd = null!;
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;

    /// <param name="canShowPicture">Whether the template has an element for the picture that the configuration defines.</param>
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

    public void ShowArrival(bool isLoaded, bool isNew)
    {
        this[State.Setup] = isLoaded;
        this[State.New] = isLoaded && isNew;
    }
}
