using Kestrine.Screens.Collection;

namespace Kestrine.Screens.Shop;

/// <summary>An offer with all that is in it. It closes when the offer ends or is bought.</summary>
public sealed class ShopItemDetailsDialog : UIDialog
{
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly Signal<ShopItemDetailsDialogEvent> dialogEvent = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;

    [Authored] ShopItemElement offer = null!;
    [Authored] ShopSongListElement shopSongList = null!;
    [Authored] UIButton[] closeButtons = [];

    [Inject]
    void Listen()
    {
        offer.Decided += CloseIfOpen;
        closeButtons.TryAddListener(CloseIfOpen);
        shopSongList.GotoWishlistClicked += () => eventBus.Fire(new SongCollectionController.JumpToSongCollectionEvent
        {
            FilterTypeToSet = SongCollectionFilterType.UnownedSongs, OpeningWishlistBox = true, OnCloseCustomCallback = () =>
            {
                if (State == ScreenState.Active) ShowSongs();
            },
        });
    }

    public void Setup(IShopItem item)
    {
        // Whoever plays a song gives way before the list begins its own.
        dialogEvent.Dispatch(new(Opened: true, FromBuying: false));
        offer.Setup(item);
        ShowSongs();
    }

    void ShowSongs() => shopSongList.Setup(offer.Offer?.Songs ?? [], isWishlistBox: offer.Offer?.WishlistBox != null);

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        dialogEvent.Dispatch(new(Opened: false, FromBuying: false));
    }

    protected override void OnUpdate()
    {
        if (State != ScreenState.Active || offer.Offer?.Item.ExpiryTime is not { } end || kestrineTime.Timestamp < end) return;
        Close();
        popupSignal.Dispatch(ShowPopupWithButtonsEvent.Apology("shop-offer-gone"));
    }

    void CloseIfOpen()
    {
        if (CanClose()) Close();
    }
}
