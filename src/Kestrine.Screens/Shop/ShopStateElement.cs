/*
 * Copies three separate answers of the status checker into toggles, of which several can be on
 * together, once on injection and again at each call of Refresh, which callers need after a
 * change.
 */
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>Shows whether the shop and payments are currently available.</summary>
public sealed class ShopStateElement : TypedFlowMultiToggle<ShopStateElement.State>
{
    public enum State { PaymentsReady = 0, ShopEnabled = 1, ShopIAPsEnabled = 2 }

    [Inject] readonly BuyingStatusChecker buyingStatusChecker = null!;

    [Inject]
    public void Refresh()
    {
        Setup();
        this[State.PaymentsReady] = buyingStatusChecker.IsPaymentsSystemReady();
        this[State.ShopEnabled] = buyingStatusChecker.IsShopEnabled();
        this[State.ShopIAPsEnabled] = buyingStatusChecker.IsShopIAPsEnabled();
    }
}
