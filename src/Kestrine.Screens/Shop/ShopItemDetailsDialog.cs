using System.Collections;
using Kestrine.Game.Tutorials;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>An offer with all that is in it. It closes when the offer ends or is bought.</summary>
public sealed class ShopItemDetailsDialog : UIDialog
{
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly BuyingHelper buyingHelper = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly ShopSettings shopSettings = null!;
    [Inject] readonly Signal<ShopItemDetailsDialogEvent> dialogEvent = null!;
    [Inject] readonly ShopItemPurchaseMessagePopupsV2 messages = null!;
    [Inject] readonly Signal<FtueTriggerEvent> ftueTriggers = null!;

    [Authored] ShopItemElement itemElement = null!;
    [Authored] ShopSongListElement shopSongList = null!;
    /// <summary>Shows the offer once more, as it looks in the shop.</summary>
    [Authored] UIRect? shopItemSpawnTarget = null;
    [Authored] UIButton dropRateInfoButton = null!;
    [Authored] UIButton[] closeButtons = [];
    /// <summary>A lesson on boxes that give what the player wishes for.</summary>
    [Authored] string wishListBoxFtueTriggerable = "";

    bool isBought, isAtHome;
    ShopItemElement? spawnedItemElement;

    public override string? AnalayticsTrackingName => itemElement.Item switch
    {
        { } item when isAtHome => $"Shop_{item.UniqueShopId}-preview{(IsEndingSoon(item) ? "-endingsoon" : "")}",
        LegacyShopItem item when item.GetTemplate()?.PurchasableTemplate is { } purchasable =>
            $"{(purchasable is IAPPurchasableTemplate ? "IAP" : "Shop")}_{purchasable.idLabel}-preview",
        _ => base.AnalayticsTrackingName,
    };

    bool IsEndingSoon(IShopItem item) => shopSettings.TimeBeforeItemEndToShowOnHomescreen is { Ticks: > 0 } soon
        && kestrineTime.Timestamp > item.ExpiryTime - soon;

    ShopItemVisualTemplate? Visuals => (itemElement.Item as LegacyShopItem)?.GetVisuals();
    protected override AudioTrigger? GetOpenPopupSound() => Visuals?.UIOpenPopupSound ?? base.GetOpenPopupSound();
    protected override AudioTrigger? GetClosePopupSound() => Visuals?.UIClosePopupSound ?? base.GetClosePopupSound();

    [Inject]
    void Listen(Signal<ShopContentsRequiresRefreshEvent> contentsRequiresRefresh, Signal<BuyShopItemHelperEvent> bought)
    {
        bought.Add(purchase => isBought |= purchase.PurchaseComplete && purchase.ShopItem == itemElement.Item, this);
        // When the player has wished for others.
        contentsRequiresRefresh.Add(_ =>
        {
            if (State == ScreenState.Active && itemElement.Offer?.WishlistBox != null) ShowSongs();
        }, this);
        itemElement.Decided += CloseIfDone;
        itemElement.Won += ShowWonSongs;
        dropRateInfoButton.Object.Active = buyingHelper.CanShowDropRateInfoDialog;
        dropRateInfoButton.AddListener(buyingHelper.ShowGachaBoxDropRateInfoDialog);
        AddExits(closeButtons);
        shopSongList.GotoWishlistClicked += () => eventBus.Fire(new SongCollectionController.JumpToSongCollectionEvent
        {
            FilterTypeToSet = SongCollectionFilterType.UnownedSongs, OnlyShowWishlistRelated = true,
            OnCloseCustomCallback = () => contentsRequiresRefresh.Dispatch(default),
        });
    }

    /// <param name="isAtHome">The offer has come to the player, not they to it.</param>
    public void Setup(IShopItem item, bool isAtHome = false)
    {
        (isBought, this.isAtHome) = (false, isAtHome);
        // Stops other previews before the list starts its own.
        dialogEvent.Dispatch(new(Opened: true, FromBuying: false));
        itemElement.Setup(item);
        ShowSongs();
        if (shopItemSpawnTarget) SpawnItemElement(item, shopItemSpawnTarget);
    }

    void SpawnItemElement(IShopItem item, UIRect target) => vantorFactory.InstantiateFromVantorAsset<ShopItemElement>(item.ShopItemPrefab, element =>
    {
        if (spawnedItemElement) spawnedItemElement.Object.Destroy();
        spawnedItemElement = element;
        if (!element) return;
        element.Setup(item);
        element.Decided += CloseIfDone;
        element.Rect.Fill();
    }, target.Object);

    void ShowSongs()
    {
        var offer = itemElement.Offer;
        shopSongList.Setup(offer?.Songs ?? [], isWishlistBox: offer?.WishlistBox != null, offer?.IntendedSong, offer?.FeaturedSongs);
        if (offer?.IntendedSong is { } wanted) shopSongList.GoToBeatmap(wanted);
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (wishListBoxFtueTriggerable != "" && itemElement.Offer?.WishlistBox != null)
            ftueTriggers.Dispatch(new(FtueTriggerEventType.OnTriggerableEntered, wishListBoxFtueTriggerable));
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        dialogEvent.Dispatch(new(Opened: false, FromBuying: isBought));
    }

    protected override void OnUpdate()
    {
        if (State != ScreenState.Active || itemElement.Offer?.HasEnded(kestrineTime.Timestamp) != true) return;
        Close();
        messages.ShowOfferGone();
    }

    /// <summary>A box that is opened here can be bought again, until it is empty, or has given what the player wanted.</summary>
    void CloseIfDone(bool isSettled)
    {
        if (!isSettled) return;
        if (userBeatmaps.IsOwned(itemElement.Offer?.IntendedSong) || !TryShowAgain()) TryClose();
    }

    bool TryShowAgain()
    {
        if (itemElement.Offer is not { IsOpenedInPlace: true, Item: { } box }) return false;
        itemElement.Setup(box);
        if (itemElement.Offer is not { IsSoldOut: false, Use: null }) return false;
        isBought = false;
        return true;
    }

    void ShowWonSongs(IReadOnlyList<BeatmapTemplate> songs)
    {
        if (State == ScreenState.Active && songs.Count > 0) StartRoutine(ShowUnlocked(songs));
    }

    IEnumerator ShowUnlocked(IReadOnlyList<BeatmapTemplate> songs)
    {
        using var inputLock = eventBus.LockInteraction("PlaylistBox Scroll To Reward");
        ShowSongs();
        yield return null;
        yield return shopSongList.ScrollToBeatmap(songs[0]);
        shopSongList.PlayJustUnlocked(songs);
    }
}

public readonly record struct ShopItemDetailsDialogEvent(bool Opened, bool FromBuying);
