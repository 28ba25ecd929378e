using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>Shows an offer's price, the buttons that buy it, and how often it can still be bought.</summary>
public sealed class ShopItemPrice : Component
{
    [Authored] UIButtonText? buyButton = null;
    /// <summary>Further buttons that show the same price, and do the same.</summary>
    [Authored] UIButtonText[] extraBuyButtons = [];
    [Authored] SceneObject? soldOut = null;
    /// <summary>Shows how often the offer can still be bought.</summary>
    [Authored] TamberText? purchasesRemaining = null;
    /// <summary>The background of purchasesRemaining, which is shown and hidden with it.</summary>
    [Authored] SceneObject? purchasesRemainingSign = null;
    /// <summary>Whether the remaining purchases are shown in a whole sentence.</summary>
    [Authored] bool showPurchasesRemainingTextInline = false;

    UIButtonText[] BuyButtons => buyButton ? [buyButton, .. extraBuyButtons] : extraBuyButtons;

    public void AddListener(Action buy) => BuyButtons.TryAddListener(buy);

    public void Setup(ShopOffer offer)
    {
        if (soldOut) soldOut.Active = offer.IsSoldOut;
        if (purchasesRemaining)
        {
            var sign = purchasesRemainingSign ? purchasesRemainingSign : purchasesRemaining.Object;
            // A small tile doesn't mention a limit of one purchase, unless the offer returns every day: it would look unlimited otherwise.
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
        // The player already owns what they use here, so the button says "free" rather than "claim".
        if (offer.Use != null) button.SetLoc("price-free");
    }
}
