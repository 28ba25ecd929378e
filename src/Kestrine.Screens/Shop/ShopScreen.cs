using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Scrolling;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Tutorials;
using Vantor.Animation;

namespace Kestrine.Screens.Shop;

/// <summary>The screen of the shop: a single long page with everything that is for sale.</summary>
public sealed class ShopScreen : UIAnimationScreen, IBackButtonHandler, ICurrencySource
{
    /// <summary>The screen waits at most this many seconds until the page shows its offers.</summary>
    const double LongestWait = 5;

    [Inject] readonly MainMenuController mainMenuController = null!;
    [Inject] readonly ShopItemPurchaseHandlerV2 purchaseHandler = null!;
    [Inject] readonly Signal<FtueTriggerEvent> ftueTriggers = null!;

    [Authored] ScrollView scrollRect = null!;
    [Authored] ShopScreenDynamicContentElement? dynamicContentElement = null;
    [Authored] AudioFocusAreaController? shopScreenAudioController = null;
    /// <summary>Covers the tab until it has been unlocked.</summary>
    [Authored] FtueTabsBlurBackground? ftueTabBlur = null;
    /// <summary>The place from which bought currencies fly to the currency bar.</summary>
    [Authored] public UIRect? CurrencyCollectTransform { get; set; }
    [Authored] Ease scrollEase = Ease.OutQuad;
    [Authored] float scrollToFocusedItemDuration = 1;

    string? shopItemToFocusOn;
    bool isBuying;
    List<ShopItemElement> offersWithMusic = [];
    Rect musicArea;
    float? placeBeforeRebuild;

    public override string AnalayticsTrackingName => "ShopScreen";
    public ShopScreenDynamicContentElement Content => dynamicContentElement!;
    public bool IsFinishedInitialising => !dynamicContentElement || dynamicContentElement.IsFinishedInitialising;
    IReadOnlyList<ShopItemElement> Offers => dynamicContentElement ? dynamicContentElement.Elements : [];

    [Inject]
    void Listen(Signal<BuyShopItemStartEvent> buyingStarted, Signal<ShopItemDetailsDialogEvent> itemDetailsDialogSignal)
    {
        if (dynamicContentElement)
        {
            dynamicContentElement.Rebuilding += () => placeBeforeRebuild = scrollRect.Content!.AnchoredPosition.Y;
            dynamicContentElement.Refreshed += () => StartRoutine(StayInPlace());
            if (shopScreenAudioController)
            {
                dynamicContentElement.Rebuilding += shopScreenAudioController.Clear;
                dynamicContentElement.Refreshed += () => HandOverMusic(shopScreenAudioController);
            }
        }

        buyingStarted.Add(_ => isBuying = true, this);
        // An offer that loses the audio focus restarts the home screen's music. This has to happen before the dialog with the details
        // starts its own music, so it can't wait until the next frame.
        itemDetailsDialogSignal.Add(change =>
        {
            if (change.Opened) AllowPreviews(false);
        }, this);
    }

    /// <summary>
    /// Passes the offers that have music to the controller. An offer may get its songs later, for instance when the store sends the price.
    /// If the offers haven't changed, their music continues.
    /// </summary>
    void HandOverMusic(AudioFocusAreaController controller)
    {
        List<ShopItemElement> now = [.. Offers.Where(static element => element.HasMusic)];
        // If the window is resized, the area in which offers play their music changes, too.
        if (now.SequenceEqual(offersWithMusic) && musicArea == Rect.ScreenArea) return;
        offersWithMusic = now;
        musicArea = Rect.ScreenArea;
        controller.Setup(now);
    }

    /// <summary>
    /// Allows offers to play their songs, unless an offer's details or newly bought rewards are visible, since these have their own music.
    /// </summary>
    protected override void OnUpdate()
    {
        isBuying &= purchaseHandler.IsBuying;
        if (State == ScreenState.Active && shopScreenAudioController && musicArea != Rect.ScreenArea)
            HandOverMusic(shopScreenAudioController);
        AllowPreviews(State == ScreenState.Active && !isBuying && !gameCanvas.HasActiveDialogLayerChildren);
    }

    void AllowPreviews(bool allow)
    {
        if (shopScreenAudioController) shopScreenAudioController.SetEnabled(allow);
    }

    /// <summary>Scrolls to an offer as soon as the page has been built.</summary>
    public void FocusOn(IShopItem item)
    {
        shopItemToFocusOn = item.UniqueShopId;
        if (State == ScreenState.Active) StartRoutine(ScrollToFocus());
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (ftueTabBlur) ftueTabBlur.OnMainScreenEnter();
        StartRoutine(GreetPlayer());
    }

    IEnumerator GreetPlayer()
    {
        yield return shopItemToFocusOn == null ? WaitForOffers() : ScrollToFocus();
        ftueTriggers.Dispatch(new(FtueTriggerEventType.OnShopMenuActive));
    }

    IEnumerator WaitForOffers()
    {
        for (var end = Time.Now + LongestWait; !IsFinishedInitialising && Time.Now < end;) yield return null;
        if (!IsFinishedInitialising)
            Logger.WarnCh("Startup", "Timeout during loading menu when waiting for shop to finish initialising");
    }

    IEnumerator ScrollToFocus()
    {
        var wanted = shopItemToFocusOn;
        shopItemToFocusOn = null;
        yield return ScrollToItem(item => item.UniqueShopId == wanted);
    }

    /// <summary>
    /// Restores the scroll position after the page was rebuilt, so that the player stays at the same place when offers change.
    /// </summary>
    IEnumerator StayInPlace()
    {
        if (placeBeforeRebuild is not { } place) yield break;
        placeBeforeRebuild = null;
        // New rows get their positions in the next layout.
        yield return null;
        // While the page was empty, the scroll view began to move to the top. It may still be moving.
        scrollRect.StopMoving();
        scrollRect.ScrollBy(new(0, place - scrollRect.Content!.AnchoredPosition.Y));
    }

    /// <summary>
    /// Scrolls to the first offer that fulfils the condition, as soon as the page has been built. If there is none, scrolls to the top.
    /// </summary>
    public IEnumerator ScrollToItem(Func<IShopItem, bool> isWanted)
    {
        using var inputLock = eventBus.LockInteraction("ShopScreen.ScrollToItem");
        yield return WaitForOffers();
        // New rows get their positions in the next layout.
        yield return null;
        scrollRect.StopMoving();
        var from = scrollRect.NormalizedPosition.Y;
        var to = FindPlace(isWanted);
        for (var passed = Time.Delta; passed < scrollToFocusedItemDuration; passed += Time.Delta)
        {
            var share = Math.Clamp(scrollEase.Evaluate(passed / scrollToFocusedItemDuration), 0, 1);
            scrollRect.NormalizedPosition = new(0, float.Lerp(from, to, share));
            yield return null;
        }
        scrollRect.NormalizedPosition = new(0, to);
    }

    float FindPlace(Func<IShopItem, bool> isWanted) =>
        Offers.FirstOrDefault(element => element.Item is { } item && isWanted(item)) is { } wanted
            && scrollRect.Content!.ScreenToLocal(wanted.Rect.ScreenArea.Center, out var middle)
            ? scrollRect.GetVerticalLerpValForCentredChildPosition(middle.Y) : 1;

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        if (ftueTabBlur) ftueTabBlur.OnMainScreenLeft();
        shopItemToFocusOn = null;
        scrollRect.NormalizedPosition = Vector2.UnitY;
    }

    public bool OnBackButton()
    {
        mainMenuController.GoBack();
        return false;
    }

    public override void Close(Action? onComplete = null)
    {
        AllowPreviews(false);
        base.Close(onComplete);
    }
}
