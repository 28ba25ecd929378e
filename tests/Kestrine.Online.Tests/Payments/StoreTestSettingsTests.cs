using Kestrine.Online.Payments;
using Kestrine.Online.Payments.Testing;
using Quillon.Base.Async;

namespace Kestrine.Online.Tests.Payments;

/// <summary>Tests the settings with which testers make the store fail or answer late.</summary>
public sealed class StoreTestSettingsTests : EngineTest
{
    static PaymentsPlatformTestSettings Settings => PaymentsPlatformTestSettings.Instance;

    static Response<PurchaseResult<Product>> Buy(PaymentsWorld world)
    {
        Response<PurchaseResult<Product>> answer = new();
        world.System.Purchase(world.Gems, "Test", answer);
        FramesUntil(() => answer.Finished);
        return answer;
    }

    static List<PurchasedProduct<Product>> Find(PaymentsWorld world)
    {
        Response<List<PurchasedProduct<Product>>> answer = new();
        world.System.QueryPurchases(answer);
        FramesUntil(() => answer.Finished);
        return answer.Result!;
    }

    [Fact]
    public void Each_test_setting_simulates_what_its_name_says()
    {
        PaymentsPlatformTestSettings.IsTestEnabled = true;
        PaymentsWorld world = new();
        (Action<bool> Switch, int Code)[] failures =
        [
            (static on => Settings.StartOffline = on, 1000), (static on => Settings.ConnectFailure = on, 1000),
            (static on => Settings.QueryAvailableSkusFailure = on, 1001), (static on => Settings.PurchaseFailure = on, 1004),
            (static on => Settings.PurchaseOffline = on, 2000),
        ];
        foreach (var (set, code) in failures)
        {
            set(true);
            Assert.Equal(code, Buy(world).Error!.ErrorCode);
            set(false);
        }
        Settings.CancelPurchase = true;
        Assert.True(Buy(world).Result!.IsCancelled);
        Settings.CancelPurchase = false;

        Settings.PurchaseDeferred = true;
        Assert.True(Buy(world).Result!.IsPending);
        Assert.Empty(Find(world));
        Assert.True(world.System.IsPurchasePending);
        Settings.PurchaseDeferred = false;
        Assert.Single(Find(world));

        Settings.ConsumePurchaseFailure = true;
        Assert.Equal(1002, Buy(world).Error!.ErrorCode);
        Settings.ConsumePurchaseFailure = false;
        Assert.Single(Find(world));

        PurchaseInventoryTestSettings.Instance.SkipStartPurchase = true;
        world.Asked.Clear();
        Assert.NotNull(Buy(world).Result!.PurchaseProduct);
        Assert.Empty(world.Asked.OfType<StartPurchaseReq>());
        PurchaseInventoryTestSettings.Reset();

        Settings.RetryReceipt = true;
        Buy(world);
        Assert.StartsWith("{\"transactionId\":\"retry:", world.Asked.OfType<ConsumePurchaseReq>().Last().receipt!.jsonPayload);
        Settings.RefundPurchase = true;
        Assert.Equal((int)PaymentResponseCode.PurchaseRefunded, Buy(world).Error!.ErrorCode);
        world.System.Dispose();
    }

    [Fact]
    public void Test_settings_have_no_effect_while_testing_is_disabled()
    {
        Settings.PurchaseFailure = true;
        Settings.Save();
        PaymentsWorld world = new();
        Assert.NotNull(Buy(world).Result!.PurchaseProduct);
        world.System.Dispose();
    }
}
