using System.Collections;
using Kestrine.Screens.Collection;

namespace Kestrine.Screens.Shop;

/// <summary>An offer with all that is in it. It closes when the offer ends or is bought.</summary>
public sealed class ShopItemDetailsDialog : UIDialog
{
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly BuyingHelper buyingHelper = null!;
    [Inject] readonly Signal<ShopItemDetailsDialogEvent> dialogEvent = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;

    [Authored] ShopItemElement itemElement = null!;
    [Authored] ShopSongListElement shopSongList = null!;
    [Authored] UIButton dropRateInfoButton = null!;
    [Authored] UIButton[] closeButtons = [];

    bool isBought;

    public override string? AnalayticsTrackingName =>
        itemElement.Item is LegacyShopItem item && item.GetTemplate()?.PurchasableTemplate is { } purchasable
        ? $"Shop_{purchasable.idLabel}-preview" : base.AnalayticsTrackingName;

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
            FilterTypeToSet = SongCollectionFilterType.UnownedSongs, OpeningWishlistBox = true, OnlyShowWishlistRelated = true,
            OnCloseCustomCallback = () => contentsRequiresRefresh.Dispatch(default),
        });
    }

    public void Setup(IShopItem item)
    {
        isBought = false;
        // Stops other previews before the list starts its own.
        dialogEvent.Dispatch(new(Opened: true, FromBuying: false));
        itemElement.Setup(item);
        ShowSongs();
    }

    void ShowSongs() => shopSongList.Setup(itemElement.Offer?.Songs ?? [], isWishlistBox: itemElement.Offer?.WishlistBox != null);

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        dialogEvent.Dispatch(new(Opened: false, FromBuying: isBought));
    }

    protected override void OnUpdate()
    {
        if (State != ScreenState.Active || itemElement.Offer?.HasEnded(kestrineTime.Timestamp) != true) return;
        Close();
        popupSignal.Dispatch(ShowPopupWithButtonsEvent.Apology("shop-offer-gone"));
    }

    /// <summary>A box that is opened here can be bought again, until it is empty.</summary>
    void CloseIfDone()
    {
        if (itemElement.Offer is { IsOpenedInPlace: true, Item: { } box })
        {
            itemElement.Setup(box);
            if (itemElement.Offer is { IsSoldOut: false, Use: null })
            {
                isBought = false;
                return;
            }
        }
        TryClose();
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
