/*
 * Copies a purchase's tracking data to its transaction, where Describe sets the product fields and
 * then passes the product id to SetSource.
 */
namespace Kestrine.Rules.Shop.Purchases;

/// <summary>Makes analytics report a purchase's product id as the source of the songs and currencies that it gives.</summary>
static class PurchaseAnalytics
{
    /// <summary>
    /// Turns an empty id into null, so that callers can choose a fallback with the ?? operator.
    /// </summary>
    public static string? GetProductId(IAPPurchaseDataPayloadTrackingData? trackingData) =>
        string.IsNullOrEmpty(trackingData?.analyticsIAPProductId) ? null : trackingData.analyticsIAPProductId;

    public static void Describe(Transaction transaction, IAPPurchaseDataPayloadTrackingData? trackingData)
    {
        if (trackingData == null) return;
        transaction.Analytics_IAP_ProductId = trackingData.analyticsIAPProductId;
        // The Unix epoch counts as no end time, and the transaction's field then stays as it was.
        if (trackingData.analyticsIAPBundleEndTime != DateTime.UnixEpoch)
            transaction.Analytics_Iap_Bundle_End_Time = trackingData.analyticsIAPBundleEndTime;
        SetSource(transaction, trackingData.analyticsIAPProductId);
    }

    public static void SetSource(Transaction transaction, string source)
    {
        transaction.SetCustomAnalyticSourceForType(typeof(SongAddedTransactionStep), source);
        transaction.SetCustomAnalyticSourceForType(typeof(CurrencyTransactionStep), source);
    }
}
