using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>
/// Shows an important offer on the home screen: once when it is new, and again shortly before it ends. If the player lacks gems for it and
/// none are for sale, it isn't shown until they have enough.
/// </summary>
public sealed class ShopAlerts : IHomePopup
{
    [Inject] readonly ShopSettings shopSettings = null!;
    [Inject] readonly ShopSubSystems shopSubSystems = null!;
    [Inject] readonly ShopItemAlerts shopItemAlerts = null!;
    [Inject] readonly ShopOffers shopOffers = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly BuyingHelper buyingHelper = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly ShopItemDialogs shopItemDialogs = null!;

    public HomePopupOrder Order => HomePopupOrder.ShopAlert;

    public IEnumerator? TryShow()
    {
        if (AppProfile.IsMarketingBuild || !requirements.IsRequirementsMet(shopSettings.mainMenuPopupsRequirement)) return null;
        if (shopSubSystems.FindAlertToShowNow() is { Type: ShopAlertType.FullScreen, ShopItem: { } item } && CanPay(item))
            morvicClient.Execute(new MarkSeenStringDatedRooster_MorvicAudit(shopSettings.Root)
            {
                key = ShopSubSystemRoosters.GetRoosterStringFor(item, ShopAlertType.FullScreen), date = kestrineTime.Timestamp,
            });
        else if (shopItemAlerts.FindForDialog() is { } configured && CanPay(configured))
        {
            shopItemAlerts.MarkShown(configured);
            item = configured;
        }
        else return null;
        return shopItemDialogs.ShowAtHome(item);
    }

    /// <summary>
    /// Whether the player can pay for the offer, or can buy the gems that they lack for it. False for an offer for real money until the
    /// store has sent its price.
    /// </summary>
    bool CanPay(IShopItem item) =>
        shopOffers.Describe(item) is { } offer && (userCurrencies.CanAfford(offer.Cost) || buyingHelper.CanOffer(offer.Cost?.currency));
}
