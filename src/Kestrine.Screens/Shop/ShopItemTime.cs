using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>Shows how long an offer is still available or, if it is sold out, when it can be bought again.</summary>
public sealed class ShopItemTime : Component
{
    /// <summary>Offers that are available for at least this long have no countdown.</summary>
    static readonly TimeSpan longestCountdown = TimeSpan.FromDays(30);

    [Inject] readonly KestrineTime kestrineTime = null!;

    [Authored] TimeLeftElement timeElement = null!;

    public void Setup(ShopOffer offer)
    {
        var end = offer.IsSoldOut ? offer.Returns : offer.HidesEnd ? null : offer.End;
        if (end - kestrineTime.Timestamp >= longestCountdown) end = null;
        if (offer.IsSoldOut) timeElement.Show(end, "shop-back-in");
        else timeElement.Show(end, offer.EndLoc, offer.WarningTime);
    }
}
