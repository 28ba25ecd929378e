using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>What an offer costs, the buttons that buy it, and how often they still do.</summary>
public sealed class ShopItemPrice : Component
{
    [Authored] UIButtonText? buyButton = null;
    /// <summary>Do and say the same.</summary>
    [Authored] UIButtonText[] extraBuyButtons = [];
    [Authored] SceneObject? soldOut = null;
    /// <summary>How often it can still be bought.</summary>
    [Authored] TamberText? purchasesRemaining = null;
    /// <summary>What that stands on, if the two come and go together.</summary>
    [Authored] SceneObject? purchasesRemainingSign = null;
    /// <summary>In a whole sentence.</summary>
    [Authored] bool showPurchasesRemainingTextInline = false;

    UIButtonText[] BuyButtons => buyButton ? [buyButton, .. extraBuyButtons] : extraBuyButtons;

    public void AddListener(Action buy) => BuyButtons.TryAddListener(buy);

    public void Setup(ShopOffer offer)
    {
        if (soldOut) soldOut.Active = offer.IsSoldOut;
        if (purchasesRemaining)
        {
            // On a small tile, once goes without saying, but not once a day: what comes back looks as if it never ran out.
            (purchasesRemainingSign ? purchasesRemainingSign : purchasesRemaining.Object).Active =
                !offer.IsSoldOut && offer.PurchaseLimit > (showPurchasesRemainingTextInline || offer.Returns != null ? 0 : 1);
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
        // The player has it already: nothing is claimed with it.
        if (offer.Use != null) button.SetLoc("price-free");
    }
}
