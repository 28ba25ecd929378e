namespace Kestrine.Screens.Shop;

/// <summary>
/// Tells of an offer in a way of its own. Features bind theirs with <c>container.BindCollection&lt;IOfferDialog&gt;()</c>.
/// </summary>
public interface IOfferDialog
{
    /// <returns>False for offers that it doesn't know.</returns>
    bool TryOpen(IShopItem item);
}
