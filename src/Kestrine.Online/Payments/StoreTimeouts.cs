namespace Kestrine.Online.Payments;

/// <summary>Seconds that a store may be silent. What it says later is found by the next query.</summary>
static class StoreTimeouts
{
    public const double ForRequest = 30;
    /// <summary>Longer, since players may have to look for their credit card.</summary>
    public const double ForPurchase = 10 * 60;
}
