/*
 * Connects the game to the Java classes of the billing library, through a bridge that finds
 * classes and methods by their names. One billing manager lives as long as the object and reports
 * connection and purchase changes to the billing handler. Each request creates a command object
 * with its own listener; DoOp starts it and waits until the handler is finished or the time is up.
 * Names and argument orders have to match the library, since a mismatch only shows at run time.
 */
using System.Collections;
using Kestrine.Online.Bridge;

namespace Kestrine.Online.Payments.GooglePlay;

/// <summary>The functions of the store's library. Routines end as soon as the handler has the answer.</summary>
public interface IAndroidNativeInterface : IDisposable
{
    /// <summary>
    /// Returns without waiting. The result arrives later through setupFinished of the billing
    /// handler.
    /// </summary>
    void Connect();
    /// <summary>
    /// Ends when the store has begun to ask the player, not when the payment is made.
    /// </summary>
    IEnumerator StartInAppPurchase(ISkuDetails skuDetail, string obscuredUserId, IVantorAndroidStartInAppPurchaseHandler handler);
    IEnumerator GetSkus(IEnumerable<string> skus, int skuType, IVantorAndroidSkuDetailsHandler handler);
    IEnumerator GetPurchases(SkuType skuType, IVantorAndroidGetPurchasesHandler handler);
    IEnumerator ConsumePurchase(string purchaseToken, IVantorAndroidConsumeHandler handler);
}

/// <summary>Calls the store's library, whose classes and methods are found by name.</summary>
public sealed class AndroidNativeImplementation : IAndroidNativeInterface
{
    const string Package = "vav.odozizedozez.sharedpayments.";

    /// <summary>
    /// Looks the class up without creating anything, so it can be asked before the constructor,
    /// which throws if the class is missing.
    /// </summary>
    public static bool IsHere => PlatformBridge.FindClass(Package + "BillingManager") != null;

    readonly IPlatformObject nativeBillingManager;

    public AndroidNativeImplementation(IVantorAndroidBillingHandler billingHandler)
    {
        IAPLog.Debug("Init Billing Manager");
        // The listener gets a method's name and its arguments in the library's order. Other names
        // are ignored. The result is null because the handler's methods return nothing. A null or
        // wrongly typed code would throw at the cast to int.
        nativeBillingManager = Create("BillingManager", new PlatformListener((method, arguments) =>
        {
            if (method == "setupFinished") billingHandler.setupFinished((int)arguments[0]!, (string?)arguments[1]);
            else if (method == "disconnected") billingHandler.disconnected();
            else if (method == "purchasesUpdated")
                billingHandler.purchasesUpdated((int)arguments[0]!, (string?)arguments[1], (string?)arguments[2]);
            return null;
        }));
    }

    public void Connect()
    {
        IAPLog.Debug("Connect()");
        nativeBillingManager.Call("connect");
    }

    public void Dispose()
    {
        IAPLog.Debug("EndConnection()");
        nativeBillingManager.Call("endConnection");
    }

    public IEnumerator StartInAppPurchase(
        ISkuDetails skuDetail, string obscuredUserId, IVantorAndroidStartInAppPurchaseHandler handler)
    {
        IAPLog.Debug("StartInAppPurchase", skuDetail.StoreSkuId, obscuredUserId);
        // DoOp is an iterator, so the command is created and started only when the returned
        // routine first runs, while the log line above is written at once.
        return DoOp("StartPurchaseCommand", handler, (method, arguments) =>
        {
            if (method == "startInAppPurchaseSuccess") handler.startInAppPurchaseSuccess();
            else if (method == "startInAppPurchaseError") handler.startInAppPurchaseError((int)arguments[0]!, (string?)arguments[1]);
        }, command => command.Call("startInAppPurchase", skuDetail.StoreSkuId, obscuredUserId));
    }

    /// <summary>
    /// The identifiers travel as one string with a line break between them: "gem" and "key" become
    /// two lines. An identifier must therefore not contain a line break.
    /// </summary>
    public IEnumerator GetSkus(IEnumerable<string> skus, int skuType, IVantorAndroidSkuDetailsHandler handler) =>
        DoOp("GetSkuDetailsCommand", handler, (method, arguments) =>
        {
            if (method == "skuDetailsResponse") handler.skuDetailsResponse((string?)arguments[0]);
            else if (method == "skuDetailsError") handler.skuDetailsError((int)arguments[0]!, (string?)arguments[1]);
        }, command => command.Call("querySkuDetailsAsync", skuType, string.Join('\n', skus)));

    public IEnumerator GetPurchases(SkuType skuType, IVantorAndroidGetPurchasesHandler handler) =>
        DoOp("GetPurchasesCommand", handler, (method, arguments) =>
        {
            if (method == "queryPurchasesResult") handler.queryPurchasesResult((string?)arguments[0]);
            else if (method == "queryPurchasesError") handler.queryPurchasesError((int)arguments[0]!, (string?)arguments[1]);
        }, command =>
        {
            // The two types have separate methods in the library. For another type nothing is
            // sent, and the error takes the place of an answer: with an AndroidHandler, setting it
            // finishes the request, so DoOp doesn't wait.
            if (skuType is SkuType.InAppPurchase) command.Call("queryInAppPurchases");
            else if (skuType is SkuType.Subscription) command.Call("querySubscriptionPurchases");
            else handler.Error = new AndroidPaymentError(
                PaymentResponseCode.SkuTypeNotSupported, "Unsupported Purchase", "Sku Type unknown " + skuType);
        });

    public IEnumerator ConsumePurchase(string purchaseToken, IVantorAndroidConsumeHandler handler) =>
        DoOp("ConsumePurchaseCommand", handler, (method, arguments) =>
        {
            if (method == "consumeSuccess") handler.consumeSuccess((string?)arguments[0]);
            else if (method == "consumeError") handler.consumeError((int)arguments[0]!, (string?)arguments[1]);
        }, command => command.Call("consumeInAppPurchase", purchaseToken));

    /// <summary>
    /// Runs a command and waits for its answer. Each command has a listener of its own, so that a late answer isn't taken for the next
    /// command's.
    /// </summary>
    IEnumerator DoOp(string javaName, IAndroidHandler handler, Action<string, object?[]> answer, Action<IPlatformObject> start)
    {
        IAPLog.Debug("Running Op", javaName);
        start(Create(javaName, nativeBillingManager, new PlatformListener((method, arguments) =>
        {
            answer(method, arguments);
            return null;
        })));
        // The answer may come on the library's thread, so the handler is polled here instead of
        // resuming the routine from the listener.
        yield return Routine.WaitUntil(handler.IsFinished, StoreTimeouts.ForRequest);
        // Asked again because the wait also ends on the time limit. The handler then gets an
        // error, so callers only need to look at Error after the routine.
        if (!handler.IsFinished())
            handler.Error = new AndroidInternalError(PaymentResponseCode.Android_ServiceTimeout, "Store is silent", javaName);
        IAPLog.Debug("Finished Op", javaName);
    }

    /// <summary>
    /// Turns a missing class into an exception that names it. During a request, it leaves through
    /// the routine and isn't stored in the handler.
    /// </summary>
    static IPlatformObject Create(string name, params object?[] arguments) =>
        PlatformBridge.Create(Package + name, arguments) ?? throw new PlatformNotSupportedException("ClassNotFound: " + Package + name);
}
