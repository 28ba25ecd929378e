namespace Kestrine.Online.Payments;

/// <summary>How long a store may be silent. What it says later is found by the next query.</summary>
static class StoreTimeouts
{
    const double RequestSeconds = 30, PurchaseSeconds = 10 * 60;

    public static double ForRequest => Time.Unscaled + RequestSeconds;
    /// <summary>Longer, since players may have to look for their credit card.</summary>
    public static double ForPurchase => Time.Unscaled + PurchaseSeconds;
    public static bool IsOver(double deadline) => Time.Unscaled >= deadline;
}
