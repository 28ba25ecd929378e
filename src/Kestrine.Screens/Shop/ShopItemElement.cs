using Kestrine.Game.Sound;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Season;

namespace Kestrine.Screens.Shop;

/// <summary>
/// Shows an offer with its contents, its price and its remaining time. Each template contains only the elements that its kind of offer
/// needs.
/// </summary>
public sealed class ShopItemElement : UIElement, IAudioFocusableElement
{
    [Inject] readonly ShopOffers shopOffers = null!;
    [Inject] readonly ShopScreenRoosters shopScreenRoosters = null!;
    [Inject] readonly ShopItemPurchaseHandlerV2 purchaseHandler = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly ShopItemDialogs shopItemDialogs = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly DailyGiftAd dailyGiftAd = null!;
    [Inject] readonly MainMenuModel mainMenuModel = null!;
    [Inject] readonly ToasterManager toasterManager = null!;

    [Authored] TamberText? title = null, subtitle = null, footer = null;
    /// <summary>Labels that repeat the title and the subtitle.</summary>
    [Authored] TamberText[] extraTitles = [], extraSubTitles = [];
    [Authored] ShopItemPrice? price = null;
    [Authored] ShopItemSongs? songs = null;
    [Authored] ShopItemRewards? rewards = null;
    [Authored] ShopItemTime? time = null;
    /// <summary>The offer's songs are played only while this area is visible. If null, it is the whole element.</summary>
    [Authored] UIRect? audioFocusArea = null;
    /// <summary>The place to which spent currencies fly, and from which new rewards fly. If null, it is the first reward.</summary>
    [Authored] UIRect? currencySourceTransform = null;
    [Authored] UIButton? informationButton = null;
    [Authored] ShopItemCurrentVenueElement? currentVenue = null;
    [Authored] ShopItemElementState? itemState = null;
    [Authored] ShopItemLook? look = null;
    [Authored] Season_PremiumPassElement? seasonPremiumPassElement = null;
    /// <summary>
    /// Elements of the template itself that show the season. Other templates load such an element with
    /// <see cref="seasonPremiumPassElement"/>.
    /// </summary>
    [Authored] SeasonElement[] seasonPassElements = [];
    /// <summary>Visible if the player hasn't seen the item before.</summary>
    [Authored] SceneObject? newMark = null;
    /// <summary>
    /// Texts of the message that confirms a purchase of boosters. <see cref="toasterMessageLoc"/> can have the placeholder "BoostCount".
    /// </summary>
    [Authored] string toasterTitleLoc = "shop-booster-bought-title", toasterMessageLoc = "shop-booster-bought-text";
    [Authored] Sprite? toasterImage = null;
    /// <summary>Whether the offer needs a whole row.</summary>
    [Authored] bool wide = false;

    bool isNew, isLoading;

    public IShopItem? Item { get; private set; }
    /// <summary>The description of the offer. Null if the item can't be sold here, or if the store hasn't sent its price yet.</summary>
    public ShopOffer? Offer { get; private set; }
    public bool IsWide => wide;
    public UIRect? AudioFocusArea => audioFocusArea ? audioFocusArea : Rect;
    public bool TakesDefaultAudioFocus => Offer?.FeaturedSongs is { Count: > 0 };
    public bool HasMusic => songs && songs.HasMusic || seasonPremiumPassElement && seasonPremiumPassElement.HasSongs;
    public UIRect? CurrencySourceTransform => currencySourceTransform ? currencySourceTransform
        : rewards && rewards.First ? rewards.First
        : Rect;
    bool CanShowPicture => look && look.CanShowPicture;

    /// <summary>
    /// Raised with true when the offer was bought or is no longer available, so that a dialog that shows only this offer can close. Raised
    /// with false if a payment failed or was cancelled.
    /// </summary>
    public event Action<bool>? PurchaseEnded;
    public Action<ShopItemElement>? BuyButton_BeforeClickedCallback { get; set; }
    public IAPTrafficSource TrafficSource { get; set; } = IAPTrafficSource.Shop;
    /// <summary>
    /// Whether the element marks new offers, which count as seen from then on. False in dialogs that show a single offer, so that it is
    /// still marked as new in the shop.
    /// </summary>
    public bool AutoTryShowRooster { get; set; } = true;
    /// <summary>Called after a purchase in this element, in addition to the offer's own <see cref="ShopOffer.Confirm"/>.</summary>
    public Action? OnPurchased { get; set; }

    /// <summary>Raised when the player has seen the songs that the offer gave them.</summary>
    public event Action<IReadOnlyList<BeatmapTemplate>>? Won;

    [Inject]
    void Listen(
        Signal<ShopItemDetailsDialogEvent> detailsChanged, Signal<LikedBeatmapsUpdatedEvent> wishesChanged,
        Signal<SongCollectionDataChanged> collectionChanged, Signal<ShopContentsRequiresRefreshEvent> contentsRequiresRefresh,
        Signal<IAPSystemInitialisedEvent> iapSystemInitialised, Signal<PlayerNameChangedEvent> nameChanged)
    {
        // An offer for real money can't be shown until the store has sent its price.
        iapSystemInitialised.Add(_ =>
        {
            if (Offer == null && Item != null) Setup(Item);
        }, this);

        // The price of a name change, and the time until the next one, depend on whether the player has just changed their name.
        nameChanged.Add(_ =>
        {
            if (Item is PlayerNameChangeShopItem) Setup(Item);
        }, this);

        // The player may have bought this offer, here or somewhere else, or the gems that they lacked for it.
        contentsRequiresRefresh.Add(_ =>
        {
            if (Item is LegacyShopItem pack && HasOutdatedPurchaseCount(pack)) Setup(pack);
            else if (Offer is { } offer && price) price.Setup(offer);
        }, this);

        // The player may have got the offer's song somewhere else. While the offer is being bought, it isn't updated until its contents
        // have been shown.
        collectionChanged.Add(change =>
        {
            if (change.OwnedListChanged && !purchaseHandler.IsBuying && Item is LegacyShopItem) RefreshState();
        }, this);
        wishesChanged.Add(_ =>
        {
            if (Offer is { WishlistBox: not null, Item: { } box } && !purchaseHandler.IsBuying) Setup(box);
        }, this);
        detailsChanged.Add(change =>
        {
            if (!change.Opened) PauseCarousel(false);
        }, this);

        if (price) price.AddListener(Buy);
        if (informationButton) informationButton.AddListener(OpenDetails);
    }

    /// <summary>
    /// Whether the element is a complete screen. If so, it isn't hidden if there is no offer, and isn't updated after a purchase.
    /// </summary>
    bool IsWholeScreen => Get<UIScreen>();

    bool HasOutdatedPurchaseCount(LegacyShopItem pack) => !purchaseHandler.IsBuying && Object.ActiveInHierarchy && !IsWholeScreen
        && shopOffers.Describe(pack)?.PurchasesLeft != Offer?.PurchasesLeft;

    void RefreshState()
    {
        if (itemState && Item != null && shopOffers.Describe(Item) is { } now) itemState.Refresh(now, CanShowPicture);
    }

    void Buy()
    {
        BuyButton_BeforeClickedCallback?.Invoke(this);
        if (Item is LiveOpsBundleShopItem && purchaseHandler.IsBuying)
            Logger.InfoCh("ShopV2", "Skipping ShopItemElemnt_LiveOps purchase as isBuying");
        else if (Offer is { IsSoldOut: false } offer)
            purchaseHandler.Buy(offer, CurrencySourceTransform, isSettled => PurchaseEnded?.Invoke(isSettled), ShowWon);
    }

    void ShowWon(IReadOnlyList<BeatmapTemplate> won)
    {
        Won?.Invoke(won);
        if (songs) songs.ShowWon(Offer, won);
    }

    public void Setup(IShopItem item)
    {
        if (item.UniqueShopId != Item?.UniqueShopId) isNew = AutoTryShowRooster && (newMark || itemState) && shopScreenRoosters.IsNew(item);
        GameObjectUtils.SetActiveIfExists(newMark, isNew);

        Item = item;
        Offer = shopOffers.Describe(item);
        if (Offer != null) Offer = Offer with
        {
            Confirm = (item is TotaliserEvtBoosterShopItem boosters ? () => ConfirmBoosters(boosters) : null) + OnPurchased,
            TrafficSource = TrafficSource,
        };

        if (!IsWholeScreen) Object.Active = Offer != null;
        if (Offer is not { } offer) return;
        if (isNew) shopScreenRoosters.MarkSeen(item);

        foreach (var label in extraTitles.Prepend(title))
            if (label && Lang.HasTran(offer.Title)) label.SetLoc(offer.Title);
            else if (label) label.SetLocalisedText(offer.Title);
        foreach (var label in extraSubTitles.Prepend(subtitle)) ShowIfAny(label, offer.Subtitle);
        ShowIfAny(footer, offer.Footer);

        var hasPicture = look && look.Setup(item);
        if (songs) songs.Setup(offer, hasPicture, look ? look.HandleSongCarouselSongChanged : null);
        if (rewards) rewards.Setup(offer, hasPicture);
        if (currentVenue) currentVenue.Setup(offer);
        if (seasonPremiumPassElement) seasonPremiumPassElement.Refresh();
        foreach (var season in seasonPassElements) season.TryRefresh();
        if (price) price.Setup(offer);
        if (time) time.Setup(offer);
        if (itemState) itemState.Refresh(offer, CanShowPicture);
        ShowArrival();
        if (item is LegacyShopItem gift) dailyGiftAd.TrackOffer(gift);
    }

    void ShowArrival()
    {
        isLoading = look && look.IsLoading;
        if (itemState) itemState.ShowArrival(!isLoading, isNew);
    }

    void ConfirmBoosters(TotaliserEvtBoosterShopItem boosters)
    {
        var count = boosters.BoosterCount > 0 ? boosters.BoosterCount
            : Offer?.Rewards is [CurrencyRewardTemplate main, ..] ? main.Amount : 0;
        // If the shop's tab isn't open, the player sees the new boosters in the tour itself.
        if (mainMenuModel.ActiveTab == MainMenuModel.Tab.Shop)
            toasterManager.AddToQueue(TamberLang.GetTranslator(toasterTitleLoc).ToString(),
                TamberLang.GetTranslator(toasterMessageLoc).Bind("BoostCount", count).ToString(), customImage: toasterImage);
    }

    static void ShowIfAny(TamberText? label, string text)
    {
        if (!label) return;
        label.Object.Active = text != "";
        label.SetLocalisedText(text);
    }

    /// <summary>
    /// Updates the offer if an ad for it has become available or unavailable, or if it was sold out and can be bought again.
    /// </summary>
    protected override void OnUpdate()
    {
        if (isLoading) ShowArrival();
        if (Offer is { HasChanged: { } hasChanged, Item: { } gift } && hasChanged()) Setup(gift);
        else if (Offer is { IsSoldOut: true, Returns: { } back, Item: { } item } && kestrineTime.Timestamp > back) Setup(item);
    }

    /// <summary>When the element is hidden, its offer no longer counts as new, unless the offer was still waiting for its price.</summary>
    protected override void OnDisabled() => isNew &= Offer == null;

    void OpenDetails()
    {
        if (Offer is not ({ Item: PremiumSeasonPassShopItem } or { IsSoldOut: false })) return;
        PauseCarousel(true);
        shopItemDialogs.Open(Offer.Item);
    }

    /// <summary>Pauses the carousel while the offer's details are open, so that the player returns to the same song.</summary>
    void PauseCarousel(bool pause)
    {
        if (songs) songs.PauseCarousel(pause);
        if (seasonPremiumPassElement) seasonPremiumPassElement.PauseCarouselBehaviour(pause);
    }

    public void HandleAudioFocusStart()
    {
        if (seasonPremiumPassElement) seasonPremiumPassElement.SetAudioFocus(true);
        if (songs) songs.SetAudioFocus(true);
    }

    public void HandleAudioFocusEnd()
    {
        if (seasonPremiumPassElement) seasonPremiumPassElement.SetAudioFocus(false);
        if (songs) songs.SetAudioFocus(false);
        playSongScreenController.PlayCurrentSong();
    }
}
