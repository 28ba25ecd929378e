using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Payments;

/// <summary>
/// Tells the player on the home screen that a purchase has failed. Popups about received purchases and rewards are shown first.
/// </summary>
public sealed class DroppedPurchaseNotice(RestoredIAPQueue payments) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.DroppedPurchase;

    public IEnumerator? TryShow() => payments.TryShowDroppedPurchase();
}
