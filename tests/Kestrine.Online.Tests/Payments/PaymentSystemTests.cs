/*
 * Runs the payment system against PaymentsWorld, which supplies the store, the server and the
 * products. Tests set the store's errors and the server's verdicts, call Buy or Query, and then
 * compare the answer, the requests in world.Asked and the purchases left in the store. A purchase
 * that the server rejects stays in the store until a later query grants or refunds it. The store
 * keeps its purchases in a static list and in the preferences, so a test can empty or damage one
 * of them and see what a query makes of it. The last test covers only the cache of prices.
 */
using Quillon.Base.Async;
using Quillon.Hosting.Storage;
using Kestrine.Online.Payments;
using Response = Quillon.Base.Async.Response;

namespace Kestrine.Online.Tests.Payments;

/// <summary>Whatever happens to a purchase, the player gets the product once, or keeps the money.</summary>
public sealed class PaymentSystemTests : EngineTest
{
    readonly PaymentsWorld world;

    /// <summary>
    /// Field initialisers run before the base constructor, so the world is created here, once
    /// EngineTest has been set up.
    /// </summary>
    public PaymentSystemTests() => world = new();

    IPaymentSystem<Product> System => world.System;
    /// <summary>
    /// The list is built anew at each access, so it shows the store as it is at that moment.
    /// </summary>
    static List<string> InStore => [.. VantorPaymentsPlatform.UnconsumedPurchases.Select(static purchase => purchase.StoreSkuId)];

    public override void Dispose()
    {
        System.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// T is only known to have a parameterless constructor, so the caller has to say how to tell
    /// that an answer is finished.
    /// </summary>
    static T Await<T>(Action<T> start, Func<T, bool> finished) where T : new()
    {
        T answer = new();
        start(answer);
        FramesUntil(() => finished(answer));
        return answer;
    }

    Response<PurchaseResult<Product>> Buy(Product product) => Await<Response<PurchaseResult<Product>>>(
        answer => System.Purchase(product, "Test", answer), static answer => answer.Finished);

    Response<List<PurchasedProduct<Product>>> Query() => Await<Response<List<PurchasedProduct<Product>>>>(
        answer => System.QueryPurchases(answer), static answer => answer.Finished);

    [Fact]
    public void A_successful_purchase_is_registered_with_the_server_and_removed_from_the_store()
    {
        var bought = Buy(world.Gems).Result!.PurchaseProduct!;
        Assert.Same(world.Gems, bought.Product);
        // The identifier in the result comes from the server and not from the store.
        Assert.StartsWith("server-", bought.UniquePurchaseId);
        Assert.Empty(InStore);
        var started = world.Asked.OfType<StartPurchaseReq>().Single().purchase!;
        Assert.Equal(
            ("1.99", "USD", "gems", "Test", 1.99),
            (started.localPrice, started.currencyCode, started.productId, started.trafficSource, started.usdTierPrice));
        Assert.Equal("$1.99", world.Gems.SkuDetails!.LocalisedPrice);
        Assert.False(System.IsPurchasing);
    }

    /// <summary>
    /// In each case, told is the state reported to the server, or null if no update is sent, and
    /// error is the code that the caller gets.
    /// </summary>
    [Theory]
    [InlineData(PaymentResponseCode.PurchasePending, Model.Payments.PurchaseState.Deferred, null)]
    [InlineData(PaymentResponseCode.PaymentDeferred, Model.Payments.PurchaseState.Deferred, null)]
    [InlineData(PaymentResponseCode.Android_UserCanceled, Model.Payments.PurchaseState.Cancelled, null)]
    [InlineData(PaymentResponseCode.iOS_SKErrorPaymentCancelled, Model.Payments.PurchaseState.Cancelled, null)]
    [InlineData(PaymentResponseCode.Android_ServiceUnavailable, null, 20002)]
    public void A_cancelled_or_pending_purchase_is_not_an_error(PaymentResponseCode code, Model.Payments.PurchaseState? told, int? error)
    {
        world.Store.PurchaseError = code;
        var answer = Buy(world.Gems);
        Assert.Equal(error, answer.Error?.ErrorCode);
        // SingleOrDefault also fails the test if the server is told more than once.
        Assert.Equal(told, world.Asked.OfType<UpdatePurchaseReq>().SingleOrDefault()?.state);
        Assert.Equal(told == Model.Payments.PurchaseState.Deferred, System.IsPurchasePending);
        Assert.Equal(told == Model.Payments.PurchaseState.Cancelled, answer.Result?.IsCancelled == true);
        world.Store.PurchaseError = null;
        // None of these outcomes may block the next purchase of the same product, not even a
        // pending one.
        Assert.NotNull(Buy(world.Gems).Result!.PurchaseProduct);
    }

    [Fact]
    public void A_purchase_refused_by_the_server_can_still_succeed_at_a_later_query()
    {
        world.Verdict = ConsumePurchaseResultType.Rejected;
        Assert.Equal((int)PaymentResponseCode.PurchaseRejected, Buy(world.Gems).Error!.ErrorCode);
        // The rejected purchase stays in the store, which is what lets a later query try again.
        Assert.Equal(["store.gems"], InStore);
        Assert.Equal((int)PaymentResponseCode.PurchaseRejected, Query().Error!.ErrorCode);
        // The purchase is removed from memory, so the next query has to load it from the preferences.
        VantorPaymentsPlatform.UnconsumedPurchases.Clear();
        world.Verdict = ConsumePurchaseResultType.Accepted;
        Assert.Same(world.Gems, Assert.Single(Query().Result!).Product);
        // The purchase was consumed by the query before, so it isn't granted twice.
        Assert.Empty(Query().Result!);
    }

    [Fact]
    public void A_query_returns_successful_purchases_even_if_another_purchase_has_failed()
    {
        world.Verdict = ConsumePurchaseResultType.Rejected;
        // Both purchases are rejected and stay in the store, ready for the query.
        Buy(world.Gems);
        Buy(world.Pass);
        world.Verdict = ConsumePurchaseResultType.Accepted;
        // The purchase of the gems is now invalid, and the server refuses to refund it. The server also knows two other paid purchases,
        // one of them of a product that is no longer in the game.
        (world.Store.Invalid, world.Refund) = (static purchase => purchase.StoreSkuId == "store.gems", RefundPurchaseResultType.Rejected);
        world.Unclaimed.AddRange([new() { productId = "gone", purchaseId = "1" }, new() { productId = "gems", purchaseId = "2" }]);
        // The gems come from the server's purchase "2", because the one in the store is invalid.
        // The pass comes from the store, where it can now be consumed.
        Assert.Equal([world.Gems, world.Pass], QueryBesideGone());
        // As the refund was refused, the invalid purchase is kept. Once a refund is accepted, the
        // next query removes it.
        Assert.Equal(["store.gems"], InStore);
        world.Refund = RefundPurchaseResultType.Accepted;
        Query();
        Assert.Empty(InStore);
    }

    [Fact]
    public void A_purchase_of_a_removed_product_does_not_block_other_purchases()
    {
        world.Verdict = ConsumePurchaseResultType.Rejected;
        Buy(world.Gems);
        world.Verdict = ConsumePurchaseResultType.Accepted;
        // The server reports a paid product that the game doesn't know, while the gems still wait
        // in the store.
        world.Unclaimed.Add(new() { productId = "gone", purchaseId = "1" });
        Assert.Equal([world.Gems], QueryBesideGone());
    }

    /// <returns>The products to grant. They come with an error, since another paid product is no longer in the game.</returns>
    IEnumerable<Product> QueryBesideGone()
    {
        // IsType accepts only this exact class, whose Others carries the purchases that did
        // succeed.
        var unknown = Assert.IsType<UnknownProductPaid<Product>>(Query().Error);
        Assert.Equal(((int)PaymentResponseCode.ProductNotFoundInInventory, "Game Product not Found. gameProductId: gone"),
            (unknown.ErrorCode, unknown.FriendlyMessage));
        return unknown.Others.Select(static bought => bought.Product);
    }

    [Fact]
    public void A_query_for_purchases_waits_until_the_current_purchase_has_ended()
    {
        Assert.Null(Await<Response>(answer => System.Initialise(answer), static answer => answer.Finished).Error);
        world.Store.IsSlow = true;
        Response<PurchaseResult<Product>> bought = new(), second = new();
        Response<List<PurchasedProduct<Product>>> found = new(), busy = new();
        System.Purchase(world.Gems, "Test", bought);
        Frames(10);
        // The first query waits for the slow purchase. Only one can wait, so the second query
        // fails as busy, and a second purchase fails because one is in progress.
        System.QueryPurchases(found);
        System.QueryPurchases(busy);
        System.Purchase(world.Gems, "Test", second);
        Frames(10);
        Assert.False(found.Finished);
        Assert.Equal((int)PaymentResponseCode.PaymentsBusy, busy.Error!.ErrorCode);
        Assert.Equal((int)PaymentResponseCode.PurchaseAlreadyInProgress, second.Error!.ErrorCode);
        world.Store.IsSlow = false;
        FramesUntil(() => bought.Finished && found.Finished);
        Assert.NotNull(bought.Result!.PurchaseProduct);
        // The waiting query finds nothing, since the purchase has already delivered the gems. The
        // single consume request shows that the server was asked only once.
        Assert.Empty(found.Result!);
        Assert.Single(world.Asked.OfType<ConsumePurchaseReq>());
    }

    [Fact]
    public void Purchases_fail_without_a_store_or_a_server()
    {
        world.Store.ConnectError = PaymentResponseCode.Android_BillingUnavailable;
        var failed = Await<Response>(answer => System.Initialise(answer), static answer => answer.Finished);
        Assert.Equal((int)PaymentResponseCode.Android_BillingUnavailable, failed.Error!.ErrorCode);
        Assert.False(System.IsEnabled || System.IsReady || System.IsInitialising);
        // After the failed start, a query ends with an error instead of waiting for the store.
        Assert.Equal((int)PaymentResponseCode.PaymentsNotReady, Query().Error!.ErrorCode);
        world.Store.ConnectError = null;
        // The store works again, but the server is gone. The purchase must fail before the store
        // takes any money, so nothing may be left there.
        world.IsOnline = false;
        Assert.Equal((int)PaymentResponseCode.PaymentsOffline, Buy(world.Gems).Error!.ErrorCode);
        Assert.Empty(InStore);
    }

    [Fact]
    public void A_hard_reset_removes_all_purchases_even_one_that_the_store_has_just_reported()
    {
        // The rejection leaves the gems in the store, so the reset has an older purchase to remove
        // as well.
        world.Verdict = ConsumePurchaseResultType.Rejected;
        Buy(world.Gems);
        var reports = 0;
        System.OnAsyncPurchaseUpdate += () => reports++;
        // A pending purchase arrives without being asked for. The system handles it over the next
        // frames, so the test waits for its event.
        world.Store.Report!([new VantorPurchase("store.pass", "x") { State = Online.Payments.PurchaseState.Pending }]);
        FramesUntil(() => reports == 1);
        Assert.True(System.IsPurchasePending);
        Assert.Null(Await<Response>(answer => System.HardReset(answer), static answer => answer.Finished).Error);
        Assert.Empty(InStore);
        // The preferences must be empty too, or a later query would load the purchases again.
        Assert.Equal("[]", Prefs.GetString(VantorPaymentsPlatform.PREF_KEY));
    }

    [Fact]
    public void A_damaged_list_of_purchases_is_kept_under_another_key()
    {
        Buy(world.Gems);
        // The text breaks off in the middle of an entry. The query treats it as an empty list, but
        // the text itself must survive, as it may hold paid purchases.
        Prefs.SetString(VantorPaymentsPlatform.PREF_KEY, "[{\"StoreSkuId\":");
        Assert.Empty(Query().Result!);
        Assert.Equal("[{\"StoreSkuId\":", Prefs.GetString(VantorPaymentsPlatform.PREF_KEY + ".damaged"));
    }

    [Fact]
    public void Prices_are_remembered_for_the_next_run()
    {
        VantorPlayerPrefsStorage prefs = new();
        CachingSkuStorage storage = new(prefs);
        storage.Init();
        // Without a stored entry, Init gives an empty list and not null.
        Assert.Empty(storage.Skus!);
        // The second product has only an identifier, so missing details must survive storing as
        // well.
        storage.Set([new VantorSkuDetails("a", "A", 4.99m, "EUR", "An a"), new CachedSkuDetail { StoreSkuId = "b" }]);
        // A new storage with the same preferences stands for the next run of the game.
        storage = new(prefs);
        storage.Init();
        Assert.Equal(["a", "b"], storage.Skus!.Select(static sku => sku.StoreSkuId));
        Assert.Equal((4.99m, "EUR"), (storage.Skus![0].PriceAmount, storage.Skus[0].PriceCurrencyCode));
        // This is valid JSON but an object instead of a list, and it must also give an empty
        // cache.
        prefs.SetString("sku.cache", "{}");
        storage.Init();
        Assert.Empty(storage.Skus!);
    }
}
