using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Payments;

/// <summary>A purchase that fell through has brought nothing: the word about it waits behind all that has.</summary>
public sealed class DroppedPurchaseNotice(RestoredIAPQueue payments) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.DroppedPurchase;

    public IEnumerator? TryShow() => payments.TryShowDroppedPurchase();
}
