namespace Kestrine.Screens.Shop;

/// <summary>
/// Shows certain offers in a dialog of its own, instead of the usual details. Features bind theirs with
/// <c>container.BindCollection&lt;IOfferDialog&gt;()</c>.
/// </summary>
public interface IOfferDialog
{
    /// <returns>False for offers that it doesn't know.</returns>
    bool TryOpen(IShopItem item);
}
