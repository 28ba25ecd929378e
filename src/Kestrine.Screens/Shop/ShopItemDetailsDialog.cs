using Kestrine.Screens.Collection;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>Shows an offer with everything that it contains. The dialog closes when the offer ends or was bought.</summary>
public sealed class ShopItemDetailsDialog : UIDialog, IUnsolicitedOffer
{
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly BuyingHelper buyingHelper = null!;
    [Inject] readonly BuyingHelperIAPV2 buyingHelperIAPV2 = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly ShopSettings shopSettings = null!;
    [Inject] readonly Signal<ShopItemDetailsDialogEvent> dialogEvent = null!;
    [Inject] readonly ShopItemPurchaseMessagePopupsV2 messages = null!;
    [Inject] readonly Signal<FtueTriggerEvent> ftueTriggers = null!;
    [Inject] readonly ShopOffers shopOffers = null!;
    [Inject] readonly ShopItemPurchaseHandlerV2 purchaseHandler = null!;

    [Authored] ShopItemElement? itemElement = null;
    [Authored] ShopSongListElement? shopSongList = null;
    /// <summary>The parent for a second element, which shows the offer as it looks in the shop.</summary>
    [Authored] UIRect? shopItemSpawnTarget = null;
    [Authored] UIButton? dropRateInfoButton = null;
    [Authored] UIButton[] closeButtons = [];
    /// <summary>
    /// Labels that repeat the price. <see cref="costText"/> shows only the price, and <see cref="description"/> a text with the placeholder
    /// "cost".
    /// </summary>
    [Authored] TamberText? costText = null, description = null;
    /// <summary>The trigger of a tutorial about wishlist boxes. Nothing happens if there is no such tutorial.</summary>
    [Authored] string wishListBoxFtueTriggerable = "";

    bool isBought, isFullScreen;
    /// <summary>
    /// Whether the player has bought something since the dialog opened, even if it was only gems for this offer. It stays true if the
    /// dialog shows a box again that can be bought several times.
    /// </summary>
    bool hasPaid;
    /// <summary>The id of the text that <see cref="description"/> has in the template.</summary>
    string? descriptionLocId;
    ShopItemElement? spawnedItemElement;
    IShopItem? itemToSpawn;
    /// <summary>The offer, if the template has no <see cref="itemElement"/> to show it. Otherwise null.</summary>
    ShopOffer? described;
    /// <summary>The item that the dialog shows, if the store hasn't sent its price yet. Otherwise null.</summary>
    IShopItem? waitingForStore;

    public ShopItemElement? ItemElement => itemElement;
    public LegacyShopItem? ShopItemAsOld => Offer?.Item as LegacyShopItem;
    public bool HasOpenedByItself { get; private set; }
    ShopOffer? Offer => itemElement ? itemElement.Offer : described;

    public override string? AnalayticsTrackingName => Offer?.Item switch
    {
        { } item when isFullScreen => $"Shop_{item.UniqueShopId}-preview{(IsEndingSoon(item) ? "-endingsoon" : "")}",
        LegacyShopItem item when item.GetTemplate()?.PurchasableTemplate is { } purchasable =>
            $"{(purchasable is IAPPurchasableTemplate ? "IAP" : "Shop")}_{purchasable.idLabel}-preview",
        _ => base.AnalayticsTrackingName,
    };

    bool IsEndingSoon(IShopItem item) => shopSettings.TimeBeforeItemEndToShowOnHomescreen is { Ticks: > 0 } soon
        && kestrineTime.Timestamp > item.ExpiryTime - soon;

    ShopItemVisualTemplate? Visuals => ShopItemAsOld?.GetVisuals();
    protected override AudioTrigger? GetOpenPopupSound() => Visuals?.UIOpenPopupSound ?? base.GetOpenPopupSound();
    protected override AudioTrigger? GetClosePopupSound() => Visuals?.UIClosePopupSound ?? base.GetClosePopupSound();

    [Inject]
    void Listen(
        Signal<ShopContentsRequiresRefreshEvent> contentsRequiresRefresh, Signal<BuyShopItemHelperEvent> bought,
        Signal<ShopSystemItemsUpdatedEvent> shopSystemUpdated, Signal<IAPSystemInitialisedEvent> iapSystemInitialised,
        Signal<BuyShopItemCompleteEvent> buyComplete)
    {
        iapSystemInitialised.Add(_ =>
        {
            if (waitingForStore != null) ShowAll(waitingForStore);
        }, this);

        // The end of a current offer may have changed.
        shopSystemUpdated.Add(_ =>
        {
            if (State == ScreenState.Active && Offer is { } offer && !offer.HasEnded(kestrineTime.Timestamp)
                && offer.End != offer.Item.ExpiryTime) ShowOffer(offer.Item);
        }, this);
        bought.Add(purchase =>
        {
            hasPaid |= purchase.PurchaseComplete;
            isBought |= purchase.PurchaseComplete && purchase.ShopItem == Offer?.Item;
        }, this);

        // A payment that was started long ago may arrive while the dialog is open.
        buyComplete.Add(purchase =>
        {
            if (purchaseHandler.IsBuying || purchase.Template != ShopItemAsOld?.GetTemplate()) return;
            isBought = true;
            TryClose();
        }, this);

        // The player may have changed their wishlist.
        contentsRequiresRefresh.Add(_ =>
        {
            if (State == ScreenState.Active && Offer?.WishlistBox != null) ShowSongs();
        }, this);
        dialogEvent.Add(OnDetailsAbove, this);

        if (itemElement)
        {
            itemElement.AutoTryShowRooster = false;
            itemElement.BuyButton_BeforeClickedCallback = _ => SetAudioFocus(false);
            Follow(itemElement);
        }

        if (dropRateInfoButton) dropRateInfoButton.Object.Active = buyingHelper.CanShowDropRateInfoDialog;
        dropRateInfoButton.TryAddListener(buyingHelper.ShowGachaBoxDropRateInfoDialog);
        AddExits(closeButtons);
        if (shopSongList) shopSongList.GotoWishlistClicked += () => eventBus.Fire(new SongCollectionController.JumpToSongCollectionEvent
        {
            FilterTypeToSet = SongCollectionFilterType.UnownedSongs, OnlyShowWishlistRelated = true,
            OnCloseCustomCallback = () => contentsRequiresRefresh.Dispatch(default),
        });
    }

    /// <summary>
    /// Called when a dialog with details opens or closes above this one. If that dialog has sold the same offer, this one closes, too. A
    /// full-screen offer closes even if the payment is still pending.
    /// </summary>
    void OnDetailsAbove(ShopItemDetailsDialogEvent details)
    {
        if (State != ScreenState.Active) return;
        var isPaidFor = details.FromBuying || Offer is { } offer && buyingHelperIAPV2.IsPending(offer);
        if (!details.Opened && (isFullScreen ? isPaidFor : details.FromBuying && isBought)) TryClose();
        else SetAudioFocus(!details.Opened);
    }

    /// <param name="isFullScreen">Whether the offer is presented on its own, and not as the details of an offer in the shop.</param>
    /// <param name="opensByItself">Whether the dialog opens by itself, without the player having pressed anything.</param>
    public void Setup(IShopItem item, bool isFullScreen = false, bool opensByItself = false)
    {
        isBought = false;
        hasPaid = false;
        this.isFullScreen = isFullScreen;
        HasOpenedByItself = opensByItself;
        // This stops all other previews of music before the list of songs starts its own.
        dialogEvent.Dispatch(new(Opened: true, FromBuying: false));
        ShowAll(item);
        if (shopItemSpawnTarget) SpawnItemElement(item, shopItemSpawnTarget);
    }

    void ShowAll(IShopItem item)
    {
        ShowOffer(item);
        ShowSongs();
        ShowPriceTexts();
        waitingForStore = Offer == null ? item : null;
    }

    void Follow(ShopItemElement element)
    {
        element.PurchaseEnded += CloseIfDone;
        element.Won += ShowWonSongs;
    }

    void ShowOffer(IShopItem item)
    {
        if (itemElement) itemElement.Setup(item);
        else described = shopOffers.Describe(item);
        if (spawnedItemElement && spawnedItemElement.Item == item) spawnedItemElement.Setup(item);
    }

    void ShowPriceTexts()
    {
        var price = GetPriceText();
        if (costText) costText.SetLocalisedText(price);
        if (!description) return;
        descriptionLocId ??= description.LocalisedKey;
        description.SetLoc(TamberLang.GetTranslator(descriptionLocId).Bind("cost", price));
    }

    string GetPriceText()
    {
        if (Offer is { Product: { } product }) return product.GetLocalisedPrice() ?? "";
        if (Offer?.Cost is not { } cost) return "";
        return TamberLang.GetTranslator("amount-with-currency-name").Bind("amount", cost.amount)
            .Bind("currencyName", cost.currency?.NameLoc).ToString();
    }

    void SpawnItemElement(IShopItem item, UIRect target)
    {
        // The previous offer's element is removed immediately. Otherwise, that offer could still be bought here until the new element is
        // loaded.
        if (spawnedItemElement) spawnedItemElement.Object.Destroy();
        spawnedItemElement = null;
        itemToSpawn = item;

        vantorFactory.InstantiateFromVantorAsset<ShopItemElement>(item.ShopItemPrefab, element =>
        {
            if (!element) return;
            // The dialog may already show another offer.
            if (item != itemToSpawn)
            {
                element.Object.Destroy();
                return;
            }

            spawnedItemElement = element;
            itemToSpawn = null;
            element.Setup(item);
            Follow(element);
            element.Rect.Fill();
        }, target.Object);
    }

    void ShowSongs()
    {
        if (shopSongList) shopSongList.Setup(Offer);
    }

    /// <summary>
    /// Starts or stops the offer's music in a full-screen dialog. Does nothing if there is a list of songs, since the list determines what
    /// is played.
    /// </summary>
    void SetAudioFocus(bool hasFocus)
    {
        if (!isFullScreen || shopSongList || !itemElement) return;
        if (hasFocus) itemElement.HandleAudioFocusStart();
        else itemElement.HandleAudioFocusEnd();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        SetAudioFocus(true);
        if (wishListBoxFtueTriggerable != "" && Offer?.WishlistBox != null)
            ftueTriggers.Dispatch(new(FtueTriggerEventType.OnTriggerableEntered, wishListBoxFtueTriggerable));
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        waitingForStore = null;
        SetAudioFocus(false);
        dialogEvent.Dispatch(new(Opened: false, FromBuying: isBought));
    }

    /// <summary>Closes the dialog when the offer has ended. While a purchase is in progress, the dialog stays open.</summary>
    protected override void OnUpdate()
    {
        if (State != ScreenState.Active || purchaseHandler.IsBuying || Offer is not { } offer
            || !offer.HasEnded(kestrineTime.Timestamp)) return;
        Close();
        if (!hasPaid && !buyingHelperIAPV2.IsPending(offer)) messages.ShowOfferGone();
    }

    /// <summary>
    /// Closes the dialog after a purchase. For a box that is opened in place, the dialog stays open, so that the player can buy it again,
    /// until the box is empty or has given the song that they wanted.
    /// </summary>
    void CloseIfDone(bool isSettled)
    {
        if (!isSettled) return;
        if (userBeatmaps.IsOwned(Offer?.IntendedSong) || !TryShowAgain()) TryClose();
    }

    bool TryShowAgain()
    {
        if (Offer is not { IsOpenedInPlace: true, Item: { } box }) return false;
        ShowOffer(box);
        if (Offer is not { IsSoldOut: false, Use: null }) return false;
        isBought = false;
        return true;
    }

    void ShowWonSongs(IReadOnlyList<BeatmapTemplate> beatmaps)
    {
        if (State == ScreenState.Active && beatmaps.Count > 0 && shopSongList) StartRoutine(shopSongList.ShowWon(Offer, beatmaps));
    }
}

public readonly record struct ShopItemDetailsDialogEvent(bool Opened, bool FromBuying);
