using System.Text.Json;

namespace Kestrine.Online.Payments.GooglePlay;

/// <summary>Collects the answer to one question. The library calls it on a thread of its own; the game looks once a frame.</summary>
public interface IAndroidHandler
{
    IErrorIncident? Error { get; set; }
    bool IsFinished();
}

/// <summary>Hears of the connection, and of purchases whenever they change.</summary>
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
    /// <summary>The store asks the player now. What becomes of it, the billing handler hears.</summary>
    void startInAppPurchaseSuccess();
    void startInAppPurchaseError(int code, string? debugMessage);
}

public abstract class AndroidHandler : IAndroidHandler
{
    volatile IErrorIncident? error;
    volatile bool isFinished;

    /// <summary>Ends the wait.</summary>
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

    /// <summary>The last thing that an answer does, after all that it brings.</summary>
    protected void Finish() => isFinished = true;

    /// <summary>Nobody but the server may see what the store wrote, so only the length is told.</summary>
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
