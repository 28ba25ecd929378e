using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Showdown;

/// <summary>Shows the price of a showdown's box. If the usual price is different, shows that, too.</summary>
static class ShowdownBoxPrice
{
    public static void ShowBoxPrice(this CostElement price, LeaderboardEventBundleShopItem box, int usual)
    {
        var cost = box.Cost;
        price.Initialise(cost);
        if (box.IsFree) price.SetAsFree();
        else if (cost.amount != usual)
            price.SetLoc(TamberLang.GetTranslator("songleaderboard-discounted-price-cost")
                .Bind("oldcost", usual).Bind("cost", cost.amount));
    }
}
