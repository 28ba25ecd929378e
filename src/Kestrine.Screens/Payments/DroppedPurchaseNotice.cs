using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Payments;

/// <summary>Tells the player at home that a purchase has failed. Shown after the popups about things that they have received.</summary>
public sealed class DroppedPurchaseNotice(RestoredIAPQueue payments) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.DroppedPurchase;

    public IEnumerator? TryShow() => payments.TryShowDroppedPurchase();
}
