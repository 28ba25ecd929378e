using Kestrine.Screens.Payments;
using Kestrine.Screens.Promotions;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Ads;

/// <summary>An announcement with offers. A player who buys one sees no more interstitial ads.</summary>
public sealed class DisableInterstitialAdsDialog : PromoInterstitialDialog
{
    public enum DisableAdInterstitialsDialogAction { Purchase = 0, GoToShop = 1, Close = 2 }

    const string ActionAttribute = "disable_interstitials.action";

    [Inject] readonly ShopSystem shopSystem = null!;
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly PremiumSeasonPassShopSystem premiumSeasonPassShopSystem = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;

    [Authored] ShopItemElement shopItemElementPrefab = null!;
    /// <summary>
    /// The prefab for offers that aren't items of the configured shop, such as the season's pass. Null to use the usual one.
    /// </summary>
    [Authored] ShopItemElement? seasonShopItemElementPrefab = null;
    /// <summary>Holds the offers. If null, they are placed beside their prefab.</summary>
    [Authored] SceneObject? shopItemElementsParent = null;
    /// <summary>Hidden when nothing is on offer.</summary>
    [Authored] SceneObject shopItemListFiller = null!;
    [Authored] string confirmationTitleLoc = "disableInterstitialAdsDialog_buyConfirmationTitle";
    [Authored] string confirmationDescriptionLoc = "disableInterstitialAdsDialog_buyConfirmationDescription";
    [Authored] string confirmationButtonDescriptionLoc = "button-ok";

    public override void Enter(Action? onTransitionComplete = null)
    {
        base.Enter(onTransitionComplete);
        ShowOffers();
    }

    void ShowOffers()
    {
        shopItemElementPrefab.Object.Active = false;
        GameObjectUtils.SetActiveIfExists(seasonShopItemElementPrefab, false);
        var parent = shopItemElementsParent ? shopItemElementsParent : shopItemElementPrefab.Object.Parent!;

        // Removes earlier offers and the prefab's placeholders.
        foreach (var child in parent.Children.Where(child => !IsTemplate(child)).ToArray()) child.Destroy();

        var hasOffers = false;
        foreach (var item in FindOffers())
        {
            var prefab = item is not LegacyShopItem && seasonShopItemElementPrefab ? seasonShopItemElementPrefab : shopItemElementPrefab;
            var element = vantorFactory.InstantiateFromPrefab(prefab, parent)!;
            element.Object.Active = true;
            element.OnPurchased = Thank;
            element.TrafficSource = IAPTrafficSource.DisableInterstitialAdsDialog;
            element.PurchaseEnded += isSettled =>
            {
                if (isSettled) TryClose();
            };
            element.Setup(item);
            if (element.Offer is { IsSoldOut: false }) hasOffers = true;
            else element.Object.Destroy();
        }

        shopItemListFiller.Active = hasOffers;
    }

    bool IsTemplate(SceneObject child) =>
        child == shopItemElementPrefab.Object || seasonShopItemElementPrefab && child == seasonShopItemElementPrefab.Object;

    /// <summary>Returns the offers of the configured group. If its index is out of range, the first group is used.</summary>
    IEnumerable<IShopItem> FindOffers()
    {
        var settings = gameConfig!.VideoAdsSettings;
        var group = settings.shopItemGroups.ElementAtOrDefault(settings.shopItemGroupIndexToUse)
            ?? settings.shopItemGroups.FirstOrDefault();
        return (group?.items ?? []).Select(item => item switch
        {
            DisableInterstitialAds_LegacyShopItemTemplate { shopItemTemplate: { } template }
                when shopSystem.CanPurchaseItemTemplate(template, time.Timestamp, false) => shopSystem.GetShopItemForTemplate(template),
            DisableInterstitialAds_SeasonShopItemTemplate => premiumSeasonPassShopSystem.GetActiveShopItem(),
            _ => (IShopItem?)null,
        }).OfType<IShopItem>();
    }

    /// <summary>Shows a popup after a purchase. Home waits until it is closed, and then shows what was bought.</summary>
    void Thank()
    {
        Track(DisableAdInterstitialsDialogAction.Purchase);
        popupSignal.Dispatch(new()
        {
            TitleLoc = TamberLang.GetTranslator(confirmationTitleLoc),
            DescriptionLoc = TamberLang.GetTranslator(confirmationDescriptionLoc),
            ButtonALoc = TamberLang.GetTranslator(confirmationButtonDescriptionLoc), ActionAAfterClose = true,
        });
    }

    public override bool BreaksPopupsFlow => true;
    protected override bool ClosesAfterAction => true;

    protected override void CallToAction()
    {
        if (CanClose()) Track(DisableAdInterstitialsDialogAction.GoToShop);
        base.CallToAction();
    }

    protected override void OnLaterPressed()
    {
        if (CanClose()) Track(DisableAdInterstitialsDialogAction.Close);
        base.OnLaterPressed();
    }

    void Track(DisableAdInterstitialsDialogAction action) => analytics.TrackEvent(
        analytics.GetEvent<AnalyticsEventDynamicTO>("dialog.disable_interstitials").Add(ActionAttribute, action.ToString()));
}
