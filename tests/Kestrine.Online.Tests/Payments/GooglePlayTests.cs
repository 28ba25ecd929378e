/*
 * Drives the Google Play platform through PlatformBridge, where Offer registers doubles of the
 * billing manager and its commands. When the platform creates such an object, the double picks the
 * listener out of the constructor's arguments. Later method calls are logged in calls and answered
 * through that listener if answers has an entry for them. Tests change the entries to cause errors
 * or silence, and use Report for purchase updates that the billing manager sends by itself.
 * Requests finish by running frames, while actions sent to Dispatcher wait until a test runs them.
 */
using System.Collections;
using Kestrine.Online.Bridge;
using Kestrine.Online.Payments;
using Kestrine.Online.Payments.GooglePlay;
using Quillon.Base.Async;
using Quillon.Hosting.Routines;
using Response = Quillon.Base.Async.Response;

namespace Kestrine.Online.Tests.Payments;

/// <summary>Tests purchases with a test double of the store's library, which answers on another thread.</summary>
public sealed class GooglePlayTests : EngineTest
{
    const string Package = "vav.odozizedozez.sharedpayments.";
    /// <summary>
    /// The orderId becomes the UniquePurchaseId. Tests make variants by replacing text, so "gems"
    /// and the purchaseState must keep their spelling here.
    /// </summary>
    const string Gems = """[{"skus":["play.gems"],"quantity":1,"orderId":"GPA.1","purchaseTime":1000,"purchaseToken":"secret","purchaseState":1}]""";

    readonly List<IDisposable> library = [];
    readonly List<string> calls = [];
    readonly AndroidPaymentsPlatform<Product> store;
    readonly Dispatcher dispatcher = new();
    /// <summary>
    /// This is set when the platform creates its billing manager. That happens in the platform's
    /// constructor, so Report works without connecting first.
    /// </summary>
    IPlatformObject billing = null!;
    /// <summary>For each method of the library, the callback with which it answers, and the callback's arguments.</summary>
    readonly Dictionary<string, (string Callback, object?[] Arguments)?> answers = new()
    {
        ["connect"] = ("setupFinished", [0, ""]),
        ["querySkuDetailsAsync"] = ("skuDetailsResponse",
            ["""[{"sku":"play.gems","type":"INAPP","title":"Gems","price":"0,99 €","priceAmountMicros":990000,"priceCurrencyCode":"EUR"}]"""]),
        ["queryInAppPurchases"] = ("queryPurchasesResult", [Gems]),
        ["consumeInAppPurchase"] = ("consumeSuccess", ["secret"]),
        ["startInAppPurchase"] = ("startInAppPurchaseSuccess", []),
    };

    public GooglePlayTests()
    {
        Offer("BillingManager", arguments => billing = (IPlatformObject)arguments[0]!);
        // The commands take their listener as the second argument, the billing manager as the
        // first.
        foreach (var command in new[] { "GetSkuDetailsCommand", "GetPurchasesCommand", "ConsumePurchaseCommand", "StartPurchaseCommand" })
            Offer(command, static arguments => (IPlatformObject)arguments[1]!);
        // The platform comes last, because it looks for the billing manager while it is being
        // constructed.
        store = new(dispatcher);
    }

    public override void Dispose()
    {
        store.Dispose();
        // PlatformBridge is static, so these registrations must not outlive the test.
        library.ForEach(static offer => offer.Dispose());
        base.Dispose();
    }

    /// <summary>
    /// The outer listener plays the class: calling it creates an object. The inner one plays that
    /// object and receives its method calls.
    /// </summary>
    void Offer(string name, Func<object?[], IPlatformObject> findListener) => library.Add(PlatformBridge.Add(Package + name,
        new PlatformListener((_, given) =>
        {
            var listener = findListener(given);
            return new PlatformListener((method, arguments) =>
            {
                calls.Add($"{method}({string.Join('|', arguments)})");
                // The callback runs on a pool thread, but the call returns only when it is done,
                // so the order of calls stays predictable. A method without an entry yields null
                // here and gets no answer.
                if (answers.GetValueOrDefault(method) is { } answer)
                    Task.Run(() => listener.Call(answer.Callback, answer.Arguments)).Wait(TestContext.Current.CancellationToken);
                return null;
            });
        })));

    /// <summary>
    /// Waiting ensures that the platform has received the report before the test goes on.
    /// </summary>
    void Report(int code, string purchases) => Task.Run(() => billing.Call("purchasesUpdated", code, "why", purchases)).Wait();

    static Response<T> Await<T>(Func<Response<T>, IEnumerator> ask)
    {
        Response<T> answer = new();
        Routine.Start(ask(answer));
        FramesUntil(() => answer.Finished);
        return answer;
    }

    /// <summary>
    /// Returns null if the request has succeeded, otherwise its error code.
    /// </summary>
    static int? Fail(Func<Response, IEnumerator> ask)
    {
        Response answer = new();
        Routine.Start(ask(answer));
        FramesUntil(() => answer.Finished);
        return answer.Error?.ErrorCode;
    }

    /// <summary>
    /// Passing meanwhile also states an expectation: the purchase must still be open after three
    /// frames. Without it, the purchase must have ended by then.
    /// </summary>
    Response<IPurchase> Buy(Action? meanwhile = null)
    {
        Response<IPurchase> bought = new();
        Routine.Start(store.Purchase(new AndroidSkuDetails { sku = "play.gems", type = "inapp" }, "hash", false, bought));
        Frames(3);
        Assert.Equal(meanwhile is not null, !bought.Finished);
        meanwhile?.Invoke();
        FramesUntil(() => bought.Finished);
        return bought;
    }

    [Fact]
    public void The_store_library_is_called_with_the_method_names_and_arguments_that_it_expects()
    {
        Assert.Null(Fail(store.Connect));
        GameProductsConfig<Product> products = new([new("gems"), new("pass")], []);
        var sku = Assert.Single(Await<IList<ISkuDetails>>(answer => store.QueryAvailableSkus(products, answer)).Result!);
        // The price comes from the micros, 990000 / 1000000 = 0.99, since the localised text has a
        // comma and a currency sign.
        Assert.Equal(
            ("play.gems", SkuType.InAppPurchase, 0.99m, "0,99 €"), (sku.StoreSkuId, sku.Type, sku.PriceAmount, sku.LocalisedPrice));
        var purchase = Assert.Single(Await<IList<IPurchase>>(store.QueryExistingPurchases).Result!);
        Assert.Contains("\"purchaseToken\":\"secret\"", Await<string>(answer => store.GetValidationReceipt(purchase, answer)).Result);
        Assert.Null(Fail(answer => store.ConsumePurchase(purchase, answer)));
        // The products "gems" and "pass" are requested by their store names, separated by a line
        // break. GetValidationReceipt leaves no entry, as it takes the receipt from the purchase
        // without asking the library.
        Assert.Equal(
            ["connect()", "querySkuDetailsAsync(1|play.gems\nplay.pass)", "queryInAppPurchases()", "consumeInAppPurchase(secret)"], calls);
        // The library now confirms another token than the one requested, which must not count as
        // success.
        answers["consumeInAppPurchase"] = ("consumeSuccess", ["another"]);
        Assert.Equal((int)PaymentResponseCode.ConsumedWrongPurchase, Fail(answer => store.ConsumePurchase(purchase, answer)));
        answers["queryInAppPurchases"] = ("queryPurchasesResult", ["[{]"]);
        Assert.Equal((int)PaymentResponseCode.ResultJsonError, Await<IList<IPurchase>>(store.QueryExistingPurchases).Error!.ErrorCode);
        // The first platform still exists, and a second one beside it is refused.
        Assert.Throws<InvalidOperationException>(() => new AndroidPaymentsPlatform<Product>(dispatcher));
    }

    [Fact]
    public void A_purchase_ignores_reports_about_other_products()
    {
        Assert.Equal("GPA.1", Buy(() =>
        {
            // This report is about "play.pass", so the purchase must stay open for three more
            // frames until its own product is reported.
            Report(0, Gems.Replace("gems", "pass"));
            Frames(3);
            Report(0, Gems);
        }).Result!.UniquePurchaseId);
        Assert.Equal("startInAppPurchase(play.gems|hash)", calls[^1]);
        // The library's codes are offset by 20000, so 1 becomes 20001 here and 3 becomes 20003
        // below.
        Assert.Equal(20001, Buy(() => Report(1, "")).Error!.ErrorCode);
        Assert.Equal(20010, Buy(() => Report(0, Gems.Replace("State\":1", "State\":2"))).Error!.ErrorCode);
        answers["startInAppPurchase"] = ("startInAppPurchaseError", [3, "no"]);
        Assert.Equal(20003, Buy().Error!.ErrorCode);
    }

    [Fact]
    public void Unexpected_purchase_reports_reach_the_payment_system_on_the_main_thread()
    {
        List<string> reported = [];
        store.SetAsyncPurchasesUpdatedCallback(purchases => reported.AddRange(purchases.Select(static one => one.UniquePurchaseId)));
        // A report with a code other than 0 is dropped even if it lists a purchase, and so is
        // unreadable text. Only the third report counts.
        Report(1, Gems);
        Report(0, "rubbish");
        Report(0, Gems);
        // The report arrived on a pool thread, so nothing may reach the callback until the
        // dispatcher runs.
        Assert.Empty(reported);
        dispatcher.Run();
        Assert.Equal(["GPA.1"], reported);
    }

    [Fact]
    public void Requests_time_out_if_the_store_does_not_answer()
    {
        // Without entries the library accepts each call but stays silent.
        answers.Clear();
        Time.Step = 5;
        Assert.Equal(19997, Fail(store.Connect));
        Assert.Equal(19997, Await<IList<IPurchase>>(store.QueryExistingPurchases).Error!.ErrorCode);
        answers["startInAppPurchase"] = ("startInAppPurchaseSuccess", []);
        // The empty action only tells Buy that the purchase will still be open after three frames.
        Assert.Equal((int)PaymentResponseCode.PurchasePending, Buy(static () => { }).Error!.ErrorCode);
        // The purchase succeeds after all, and is reported late.
        var late = 0;
        store.SetAsyncPurchasesUpdatedCallback(purchases => late += purchases.Count);
        Report(0, Gems);
        dispatcher.Run();
        Assert.Equal(1, late);
    }

    [Fact]
    public void A_purchase_of_more_than_one_item_is_invalid()
    {
        // Both counts matter: two products with quantity 1 are as invalid as one product with
        // quantity 2.
        Assert.True(store.IsInvalid(new AndroidPurchase { skus = ["a", "b"], quantity = 1 }));
        Assert.True(store.IsInvalid(new AndroidPurchase { skus = ["a"], quantity = 2 }));
        Assert.False(store.IsInvalid(new AndroidPurchase { skus = ["a"], quantity = 1 }));
    }

    sealed class Dispatcher : IMainThreadDispatcher
    {
        readonly List<Action> actions = [];
        public void Invoke(Action action) => actions.Add(action);

        /// <summary>
        /// An action must not queue another one while it runs, because ForEach throws if the list
        /// changes. Clearing the list keeps a second run from repeating the actions.
        /// </summary>
        public void Run()
        {
            actions.ForEach(static action => action());
            actions.Clear();
        }
    }
}
