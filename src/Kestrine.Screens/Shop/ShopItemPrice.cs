using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>Shows an offer's price on its buttons, and how many times it can still be bought.</summary>
public sealed class ShopItemPrice : Component
{
    [Authored] UIButtonText? buyButton = null;
    /// <summary>Additional buttons, which show the same price and also buy the offer.</summary>
    [Authored] UIButtonText[] extraBuyButtons = [];
    [Authored] SceneObject? soldOut = null;
    /// <summary>Shows how many times the offer can still be bought.</summary>
    [Authored] TamberText? purchasesRemaining = null;
    /// <summary>The background of <see cref="purchasesRemaining"/>. Both are shown and hidden together.</summary>
    [Authored] SceneObject? purchasesRemainingSign = null;
    /// <summary>Whether the number of remaining purchases is shown in a complete sentence.</summary>
    [Authored] bool showPurchasesRemainingTextInline = false;

    UIButtonText[] BuyButtons => buyButton ? [buyButton, .. extraBuyButtons] : extraBuyButtons;

    public void AddListener(Action buy) => BuyButtons.TryAddListener(buy);

    public void Setup(ShopOffer offer)
    {
        if (soldOut) soldOut.Active = offer.IsSoldOut;
        if (purchasesRemaining)
        {
            var sign = purchasesRemainingSign ? purchasesRemainingSign : purchasesRemaining.Object;
            // Small elements don't mention it if an offer can be bought only once. The exception is an offer that returns every day, since
            // it would seem to be unlimited.
            var unmentioned = showPurchasesRemainingTextInline || offer.Returns != null ? 0 : 1;
            sign.Active = !offer.IsSoldOut && offer.PurchaseLimit > unmentioned;
            purchasesRemaining.SetLoc(TamberLang
                .GetTranslator(showPurchasesRemainingTextInline ? "shop-purchases-remaining-long" : "shop-purchases-remaining-short")
                .Bind("remaining", offer.PurchasesLeft ?? 0).Bind("total", offer.PurchaseLimit));
        }
        foreach (var button in BuyButtons) Show(offer, button);
    }

    static void Show(ShopOffer offer, UIButtonText button)
    {
        button.Object.Active = !offer.IsSoldOut;
        if (offer.Product is { SkuDetails: { } sku }) button.ShowPrice(sku.LocalisedPrice);
        else button.ShowPrice(offer.Cost?.currency, offer.Cost?.amount ?? 0);
        if (offer is { Cost.amount: > 0 and var cost, UsualCost: { } usual } && cost != usual)
            button.SetLoc(TamberLang.GetTranslator("songleaderboard-discounted-price-cost").Bind("oldcost", usual).Bind("cost", cost));
        if (offer.WatchFirst != null) button.SetLoc("watch-ad");
        // The player already owns what they use here, so the button says "free" and not "claim".
        if (offer.Use != null) button.SetLoc("price-free");
    }
}
