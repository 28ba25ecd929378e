/*
 * Drives the App Store platform against Library, a double of the native interface that answers
 * with the JSON in its fields. A test sets these fields, starts a request with Await or Buy, and
 * runs frames until the response is finished. Library answers within the call itself, or not at
 * all if Products or Purchase is null, which leads to the time-outs. It also keeps the callbacks
 * it was given, so that a test can report transactions later.
 */
using System.Collections;
using Kestrine.Online.Payments;
using Kestrine.Online.Payments.AppStore;
using Quillon.Base.Async;
using AppStoreProduct = Kestrine.Online.Payments.AppStore.Product;

namespace Kestrine.Online.Tests.Payments;

public sealed class AppStoreTests : EngineTest
{
    readonly Library library = new();
    readonly iOSPaymentsPlatform<Payments.Product> store;

    /// <summary>
    /// The store needs the library, and a field initialiser can't refer to another instance field,
    /// so it is created here.
    /// </summary>
    public AppStoreTests() => store = new(library);

    public override void Dispose()
    {
        store.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// The identifier is "1-" plus the product, so "gems" gives the "1-gems" that the tests expect.
    /// The space between the last braces matters, since two adjacent ones would be read as the end
    /// of an interpolation.
    /// </summary>
    static string Paid(string sku, string state = "Purchased") =>
        $$"""{"transactionIdentifier":"1-{{sku}}","transactionState":"{{state}}","purchaseTime":1000,"payment":{"productIdentifier":"{{sku}}","quantity":1} }""";

    static string Fails(string domain, int code) => $$"""{"error":{"domain":"{{domain}}","code":{{code}},"localizedDescription":"No"} }""";

    /// <summary>
    /// Three frames pass before meanwhile runs, so that the request is already under way when a
    /// test interferes with it.
    /// </summary>
    static Response<T> Await<T>(Func<Response<T>, IEnumerator> ask, Action? meanwhile = null)
    {
        Response<T> answer = new();
        Routine.Start(ask(answer));
        Frames(3);
        meanwhile?.Invoke();
        FramesUntil(() => answer.Finished);
        return answer;
    }

    Response<IPurchase> Buy(Action? meanwhile = null) =>
        Await<IPurchase>(answer => store.Purchase(new AppStoreProduct { productIdentifier = "gems" }, "hash", false, answer), meanwhile);

    /// <summary>
    /// A null error stands for a purchase that succeeds.
    /// </summary>
    [Theory]
    [InlineData("Purchased", null)]
    [InlineData("Restored", null)]
    [InlineData("Deferred", PaymentResponseCode.PaymentDeferred)]
    [InlineData("Failed", PaymentResponseCode.TransactionFailed)]
    [InlineData("Purchasing", PaymentResponseCode.InvalidTransactionState)]
    public void The_state_of_a_transaction_determines_whether_the_purchase_has_succeeded(string state, PaymentResponseCode? error)
    {
        library.Purchase = $"{{\"transaction\":{Paid("gems", state)}}}";
        // Without any waiting time, a failed purchase ends at once instead of hoping for a later
        // report that it was paid.
        store.InterruptablePurchaseWaitTime = 0;
        var bought = Buy();
        // The cast keeps null as null, so a missing error equals the null of the first two cases.
        Assert.Equal(error, (PaymentResponseCode?)bought.Error?.ErrorCode);
        Assert.Equal(error is null ? "1-gems" : null, bought.Result?.UniquePurchaseId);
    }

    [Fact]
    public void A_failed_purchase_succeeds_if_the_store_reports_it_as_paid_shortly_afterwards()
    {
        List<string> reported = [];
        store.SetAsyncPurchasesUpdatedCallback(purchases => reported.AddRange(purchases.Select(static one => one.StoreSkuId)));
        // Connecting hands the store's callback to Library. Before that, library.Updated does
        // nothing.
        Routine.Start(store.Connect(new Quillon.Base.Async.Response()));
        library.Purchase = Fails("NSURLErrorDomain", -1001);
        // The purchase fails first, and the report arrives while it is still waiting. The "gems"
        // transaction completes the purchase, so only "pass" goes to the callback for unexpected
        // purchases.
        Assert.Equal(
            "1-gems", Buy(() => library.Updated($"{{\"transactions\":[{Paid("pass")},{Paid("gems")}]}}")).Result!.UniquePurchaseId);
        Assert.Equal(["pass"], reported);
        // No purchase is waiting now, so the same transaction goes to the callback.
        library.Updated($"{{\"transactions\":[{Paid("gems")}]}}");
        Assert.Equal(["pass", "gems"], reported);
        // If the player cancels the purchase, the game doesn't wait for the store to report it as paid.
        library.Purchase = Fails("SKErrorDomain", 2);
        // With the longest possible wait, the purchase can finish only if cancelling skips the
        // wait. Code 2 of this domain comes out as 12002.
        store.InterruptablePurchaseWaitTime = float.MaxValue;
        Assert.Equal(12002, Buy().Error!.ErrorCode);
    }

    [Fact]
    public void Requests_for_receipts_and_products_return_a_result_or_an_error()
    {
        Assert.Equal("{\"token\":\"abc\"}", Await<string>(answer => store.GetValidationReceipt(new Transaction(), answer)).Result);
        // Library still calls the receiver, with null, so this tests an empty answer and not a
        // time-out.
        library.Receipt = null;
        Assert.Equal(17, Await<string>(answer => store.GetValidationReceipt(new Transaction(), answer)).Error!.ErrorCode);
        GameProductsConfig<Payments.Product> products = new([new("gems")], []);
        var found = Await<IList<ISkuDetails>>(answer => store.QueryAvailableSkus(products, answer)).Result!;
        // The product "odd" has no price. It stays in the list with a price of 0, but is marked as
        // invalid.
        Assert.Equal([(4.99m, true), (0m, false)], found.Select(static sku => (sku.PriceAmount, sku.IsValid)));
        library.Products = "rubbish";
        Assert.Equal(7, Await<IList<ISkuDetails>>(answer => store.QueryAvailableSkus(products, answer)).Error!.ErrorCode);
    }

    [Fact]
    public void Requests_time_out_if_the_store_does_not_answer()
    {
        (library.Purchase, library.Products) = (null, null);
        // Larger time steps let the time-outs pass within few frames.
        Time.Step = 5;
        Assert.Equal(17999, Await<IList<ISkuDetails>>(
            answer => store.QueryAvailableSkus(new GameProductsConfig<Payments.Product>([], []), answer)).Error!.ErrorCode);
        Assert.Equal((int)PaymentResponseCode.PurchasePending, Buy().Error!.ErrorCode);
        var late = 0;
        store.SetAsyncPurchasesUpdatedCallback(purchases => late += purchases.Count);
        // The purchase has already ended as pending, so this late answer to its own receiver must
        // reach the callback instead of being lost.
        library.Answer!($"{{\"transaction\":{Paid("gems")}}}");
        Assert.Equal(1, late);
    }

    [Fact]
    public void The_app_store_cannot_be_used_without_its_library() =>
        Assert.Throws<InvalidOperationException>(static () => new iOSPaymentsPlatform<Payments.Product>());

    sealed class Library : IiOSNativeInterface
    {
        public string? Purchase, Receipt = "abc";
        public string? Products = """{"products":[{"productIdentifier":"gems","priceNumber":"4.99"},{"productIdentifier":"odd"}]}""";
        public HandleNativeResponse Updated = static _ => { };
        /// <summary>
        /// The receiver is stored before the answer is chosen, so a test can still use it when
        /// Purchase is null.
        /// </summary>
        public HandleNativeResponse? Answer;

        public void QuillonPayments_Startup(HandleNativeResponse purchasesUpdated, HandleNativeResponse purchasesRestored) =>
            Updated = purchasesUpdated;
        public void QuillonPayments_Shutdown() { }
        public void QuillonPayments_GetPurchases(HandleNativeResponse receiver) => receiver("{}");
        /// <summary>
        /// Unlike Products and Purchase, a null receipt is passed on.
        /// </summary>
        public void QuillonPayments_GetReceipt(HandleNativeResponse receiver) => receiver(Receipt);
        public void QuillonPayments_StartRestorePurchases(HandleNativeResponse receiver) => receiver("{}");

        public void QuillonPayments_FetchProducts(string?[] productIdentifiers, int count, HandleNativeResponse receiver)
        {
            if (Products is not null) receiver(Products);
        }

        public void QuillonPayments_StartPurchase(
            string productIdentifier, string userName, bool simulatesAskToBuyInSandbox, HandleNativeResponse receiver)
        {
            Answer = receiver;
            if (Purchase is not null) receiver(Purchase);
        }

        public void QuillonPayments_ConsumePurchase(
            string transactionIdentifier, string productIdentifier, HandleNativeResponse receiver) =>
            receiver("{}");
    }
}
