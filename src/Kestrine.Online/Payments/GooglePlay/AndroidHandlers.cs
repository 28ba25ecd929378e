using System.Text.Json;

namespace Kestrine.Online.Payments.GooglePlay;

/// <summary>Receives the answer to one request. The library calls it on its own thread; the game checks it once a frame.</summary>
public interface IAndroidHandler
{
    IErrorIncident? Error { get; set; }
    bool IsFinished();
}

/// <summary>Is called when the connection to the store changes, and whenever purchases change.</summary>
public interface IVantorAndroidBillingHandler
{
    void setupFinished(int code, string? debugMessage);
    void disconnected();
    void purchasesUpdated(int code, string? debugMessage, string? purchasesJson);
}

public interface IVantorAndroidSkuDetailsHandler : IAndroidHandler
{
    void skuDetailsResponse(string? detailsJson);
    void skuDetailsError(int code, string? debugMessage);
}

public interface IVantorAndroidGetPurchasesHandler : IAndroidHandler
{
    void queryPurchasesResult(string? purchasesJson);
    void queryPurchasesError(int code, string? debugMessage);
}

public interface IVantorAndroidConsumeHandler : IAndroidHandler
{
    void consumeSuccess(string? purchaseToken);
    void consumeError(int code, string? debugMessage);
}

public interface IVantorAndroidStartInAppPurchaseHandler : IAndroidHandler
{
    /// <summary>
    /// Called when the store has begun to ask the player to pay. The outcome is reported to <see cref="IVantorAndroidBillingHandler"/>.
    /// </summary>
    void startInAppPurchaseSuccess();
    void startInAppPurchaseError(int code, string? debugMessage);
}

public abstract class AndroidHandler : IAndroidHandler
{
    volatile IErrorIncident? error;
    volatile bool isFinished;

    /// <summary>The error, if the request has failed. Setting it finishes the request.</summary>
    public IErrorIncident? Error
    {
        get => error;
        set
        {
            error = value;
            if (value is not null) isFinished = true;
        }
    }

    public bool IsFinished() => isFinished;

    /// <summary>Marks the request as finished. To be called last, when the answer has been stored.</summary>
    protected void Finish() => isFinished = true;

    /// <summary>
    /// Parses an answer. If that fails, the error only mentions the answer's length, since only the server may see its content.
    /// </summary>
    protected void Read(string? json, string failure, string what, Action<string> read)
    {
        try
        {
            read(string.IsNullOrEmpty(json) ? "[]" : json);
            Finish();
        }
        catch (JsonException e)
        {
            Error = new AndroidPaymentError(
                PaymentResponseCode.ResultJsonError, failure, $"Failed to decode {what}: {json?.Length} characters {e.GetType().Name}");
        }
    }
}

public sealed class GetSkusOperation : AndroidHandler, IVantorAndroidSkuDetailsHandler
{
    const string Failed = "Get Skus Failed";

    public List<AndroidSkuDetails> SkuDetails { get; private set; } = [];

    public void skuDetailsResponse(string? detailsJson) => Read(
        detailsJson, Failed, "json", json => SkuDetails = JsonSerializer.Deserialize<List<AndroidSkuDetails>>(json) ?? []);
    public void skuDetailsError(int code, string? debugMessage) => Error = new AndroidInternalError(code, Failed, debugMessage);
}

public sealed class GetPurchasesOperation : AndroidHandler, IVantorAndroidGetPurchasesHandler
{
    const string Failed = "Query Purchases Failed";

    public List<AndroidPurchase> Purchases { get; private set; } = [];

    public void queryPurchasesResult(string? purchasesJson) =>
        Read(purchasesJson, Failed, "purchases json", json => Purchases = AndroidPurchase.ReadAll(json));
    public void queryPurchasesError(int code, string? debugMessage) => Error = new AndroidInternalError(code, Failed, debugMessage);
}

public sealed class ConsumePurchaseOperation(string purchaseToken) : AndroidHandler, IVantorAndroidConsumeHandler
{
    public void consumeSuccess(string? token)
    {
        if (token == purchaseToken) Finish();
        else Error = new AndroidPaymentError(PaymentResponseCode.ConsumedWrongPurchase, "Found Wrong Purchase", "Consumed another token");
    }

    public void consumeError(int code, string? debugMessage) =>
        Error = new AndroidInternalError(code, "Failed to consume purchase", debugMessage);
}

public sealed class StartPurchaseHandlerOperation : AndroidHandler, IVantorAndroidStartInAppPurchaseHandler
{
    public void startInAppPurchaseSuccess() => Finish();
    public void startInAppPurchaseError(int code, string? debugMessage) =>
        Error = new AndroidInternalError(code, "Start Purchase Failed", debugMessage);
}
