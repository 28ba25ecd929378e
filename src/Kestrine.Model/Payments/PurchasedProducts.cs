/*
 * Carries a purchase registered on the server, with its price in cents.
 */
namespace Kestrine.Model.Payments;

[Record]
public partial class PurchasedProductTO : ProtoItem
{
    [F(1, Always)] public string purchaseId;
    [F(2, Always)] public string productId;
    [F(3, Always)] public double usdTierPrice;
}
