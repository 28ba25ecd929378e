namespace Kestrine.Online.Payments.AppStore;

public delegate void HandleNativeResponse(string? text);

/// <summary>The store's library. It answers each request once, on the main thread, and reports purchases whenever they change.</summary>
public interface IiOSNativeInterface
{
    void QuillonPayments_Startup(HandleNativeResponse purchasesUpdated, HandleNativeResponse purchasesRestored);
    void QuillonPayments_Shutdown();
    void QuillonPayments_FetchProducts(string?[] productIdentifiers, int count, HandleNativeResponse receiver);
    void QuillonPayments_GetPurchases(HandleNativeResponse receiver);
    /// <summary>Answers with the plain receipt instead of JSON, or with null.</summary>
    void QuillonPayments_GetReceipt(HandleNativeResponse receiver);
    void QuillonPayments_StartPurchase(
        string productIdentifier, string userName, bool simulatesAskToBuyInSandbox, HandleNativeResponse receiver);
    void QuillonPayments_ConsumePurchase(string transactionIdentifier, string productIdentifier, HandleNativeResponse receiver);
    void QuillonPayments_StartRestorePurchases(HandleNativeResponse receiver);
}
