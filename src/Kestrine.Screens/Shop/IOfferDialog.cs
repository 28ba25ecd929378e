namespace Kestrine.Screens.Shop;

/// <summary>
/// Shows certain offers in a special dialog, instead of the usual one with an offer's details. Features bind their implementations with
/// <c>container.BindCollection&lt;IOfferDialog&gt;()</c>.
/// </summary>
public interface IOfferDialog
{
    /// <summary>Opens the dialog for an offer.</summary>
    /// <returns>Whether this class has a dialog for the offer.</returns>
    bool TryOpen(IShopItem item);
}
