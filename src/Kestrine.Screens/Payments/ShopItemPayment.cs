/*
 * Sells a shop item in two steps: FindProduct looks up the store's product for it, and Buy then
 * charges for that product. Buy first makes sure that the item's shop state is recorded, then has
 * the store charge, and finally runs the purchase command or clears that state.
 */
using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Loading;
using Kestrine.Online.Payments;

namespace Kestrine.Screens.Payments;

/// <summary>Has the store charge for an item of the configured shop, and gives the player what is in it.</summary>
public sealed class ShopItemPayment
{
    /// <summary>
    /// Missing without a payment service. FindProduct then returns null, so Buy, which uses these
    /// services unchecked, must only get a product that comes from FindProduct.
    /// </summary>
    [Inject(Optional = true)] readonly IPaymentSystem<IAPPurchaseData>? paymentSystem = null;
    [Inject(Optional = true)] readonly KestrineGamePayments? gamePayments = null;
    [Inject(Optional = true)] readonly PendingIAPDeviceStorage? pendingIAPDeviceStorage = null;
    [Inject] readonly UserShopIAPState userShopIAPState = null!;
    [Inject] readonly IMorvicClient client = null!;
    [Inject] readonly LoadingScreenController loadingScreen = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popup = null!;

    /// <summary>Null for what isn't sold for money here and now.</summary>
    public IAPPurchaseData? FindProduct(LegacyShopItem item) =>
        paymentSystem is { IsReady: true } && item.GetPurchasable() is IAPPurchasableWrapper { Template.IAPTemplate: { } template }
            && gamePayments!.GetPurchaseData(template.id) is { SkuDetails: not null } product ? product : null;

    public IEnumerator Buy(BuyShopItem_MorvicAudit purchase, IAPPurchaseData product, Action<Transaction> onBought)
    {
        var item = purchase.ToBuy!;
        // Whoever tries again gets what was promised first.
        if (!userShopIAPState.HasDataForShopItemTemplate(item))
            client.ExecuteAndCaptureEvents<Transaction>(
                new UpdateShopIAPState_MorvicAudit(purchase.Root) { ForShopItem = item }, static _ => { });
        // Whatever can't be given mustn't be paid for.
        if (!userShopIAPState.HasDataForShopItemTemplate(item))
        {
            popup.Dispatch(ShowPopupWithButtonsEvent.Apology("shop-offer-gone"));
            yield break;
        }
        // Stored before the store opens and cleared once it has answered. If the game ends in
        // between, ClearAnyPending can find the id in a later session.
        pendingIAPDeviceStorage!.StoreLegacy(item.id);
        yield return loadingScreen.ShowCoroutine(LoadingScreenType.Default);
        Response<PurchaseResult<IAPPurchaseData>> answer = new();
        yield return paymentSystem!.Purchase(product, "Shop", answer);
        pendingIAPDeviceStorage.ClearLegacy();
        yield return loadingScreen.HideCoroutine();
        // There are three outcomes: a paid product is handed over; a pending payment keeps the
        // shop state, since the money may still arrive; anything else, including a null Result,
        // clears it.
        if (answer.Result is { PurchaseProduct: { } bought })
        {
            purchase.IAPPurchasesProduct = bought.ToPurchasedProductTO();
            client.ExecuteAndCaptureEvents(purchase, onBought);
        }
        else if (answer.Result is not { IsPending: true })
            client.ExecuteAndCaptureEvents<Transaction>(new ClearShopIAPState_MorvicAudit(purchase.Root) { ForShopItem = item }, static _ => { });
    }
}
