using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>How long an offer stays, or when one that is sold out comes back.</summary>
public sealed class ShopItemTime : Component
{
    /// <summary>An offer that stays longer than this needs no countdown.</summary>
    static readonly TimeSpan longestCountdown = TimeSpan.FromDays(30);

    [Inject] readonly KestrineTime kestrineTime = null!;

    [Authored] TimeLeftElement timeElement = null!;

    public void Setup(ShopOffer offer)
    {
        var end = offer.IsSoldOut ? offer.Returns : offer.HidesEnd ? null : offer.End;
        if (end - kestrineTime.Timestamp >= longestCountdown) end = null;
        if (offer.IsSoldOut) timeElement.Show(end, "shop-back-in");
        else timeElement.Show(end, offer.EndLoc, offer.Hurry);
    }
}
