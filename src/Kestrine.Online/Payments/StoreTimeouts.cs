namespace Kestrine.Online.Payments;

/// <summary>Seconds to wait for a store's answer. A purchase that is reported later is found by the next query.</summary>
static class StoreTimeouts
{
    public const double ForRequest = 30;
    /// <summary>A purchase gets more time than other requests, since players may have to look for their credit card.</summary>
    public const double ForPurchase = 10 * 60;
}
