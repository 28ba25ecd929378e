/*
 * Edits the shared test settings for payments through a list of toggles. Populate builds the list
 * on first use, and each toggle reads and writes its setting directly through the delegates given
 * to AddToggle. Clear turns the settings off, Apply saves both settings objects and restarts the
 * game, and HardReset resets the payment system before doing both. Turning off the pending toggle
 * also releases a purchase that is waiting.
 */
using Kestrine.Online.Payments;
using Kestrine.Online.Payments.Testing;

namespace Kestrine.Workshop.Payments;

/// <summary>
/// Simulates failures, delays and fraud in the store and on the server. Changes apply at once if the payment system was created for tests.
/// Switching the tests on or off needs a new session, so Apply restarts the game.
/// </summary>
public sealed class PaymentsTestUI : UIDialog
{
    /// <summary>
    /// Null if no payment system is bound. The toggles still work then, but HardReset does nothing
    /// and no pending purchase can be released.
    /// </summary>
    [Inject(Optional = true)] readonly IPaymentSystem<IAPPurchaseData>? paymentSystem = null;
    [Inject] readonly Signal<RestartEvent> restartApp = null!;

    [Authored] UIToggle testerEnabled = null!;
    [Authored] SceneObject ToggleContainer = null!;
    [Authored] SceneObject disabledOverlay = null!;
    [Authored] UIButton clearButton = null!, hardResetButton = null!, applyButton = null!;
    [Authored] UIButton[] closeButtons = [];

    readonly List<PaymentTestToggle> toggles = [];

    /// <summary>
    /// Read through the property at each use, so the toggles' delegates don't hold on to one
    /// instance.
    /// </summary>
    static PaymentsPlatformTestSettings Platform => PaymentsPlatformTestSettings.Instance;
    static PurchaseInventoryTestSettings Inventory => PurchaseInventoryTestSettings.Instance;

    [Inject]
    void Listen()
    {
        AddExits(closeButtons);
        clearButton.AddListener(Clear);
        hardResetButton.AddListener(HardReset);
        applyButton.AddListener(Apply);
    }

    /// <summary>Creates the toggles, or updates them. Called each time before the dialog is shown.</summary>
    public void Populate()
    {
        // Building again would add every toggle twice and a second listener to the main switch.
        // Later calls only read the current values again.
        if (toggles.Count > 0)
        {
            toggles.ForEach(static toggle => toggle.Refresh());
            return;
        }
        testerEnabled.IsOn = PaymentsPlatformTestSettings.IsTestEnabled;
        disabledOverlay.Active = !testerEnabled.IsOn;
        // The listener is only added now, so that showing the initial value doesn't call it.
        testerEnabled.AddToggleChangedEvent(change => ToggleTester(change.NowOn));

        AddToggle("Fake Store", static () => Platform.FakeStore, static on => Platform.FakeStore = on, "Forces use of the fake store.");
        AddToggle("Connect Failure", static () => Platform.ConnectFailure, static on => Platform.ConnectFailure = on,
            "Game should run. logs warning. Shop will be unavailable.");
        AddToggle("Slow Connect", static () => Platform.SlowConnect, static on => Platform.SlowConnect = on,
            "Game should run. Shop will take 10s to initialize.");
        // This setting belongs to the inventory object, unlike its neighbours, which is why Apply
        // has to save two objects.
        AddToggle("Skip Start Purchase", static () => Inventory.SkipStartPurchase, static on => Inventory.SkipStartPurchase = on,
            "Will skip the start purchase to ruin the server");
        AddToggle("Connect Exception", static () => Platform.ConnectException, static on => Platform.ConnectException = on,
            "logs warning. shop will be unavailable.");
        AddToggle("Cancel Purchase", static () => Platform.CancelPurchase, static on => Platform.CancelPurchase = on,
            "User returned back to shop with no error.");
        AddToggle("Consume Failure", static () => Platform.ConsumePurchaseFailure, static on => Platform.ConsumePurchaseFailure = on,
            "Will show error. Product will be rewarded on recovery. consume will silently fail until untoggled but product only rewarded "
            + "once. Subsequent purchases fail until consume completes");
        AddToggle("Hacking Simulation", static () => Platform.HackedReceipt, static on => Platform.HackedReceipt = on,
            "Will show error until the hacked receipt is cleared from the device.");
        AddToggle("Retriable Purchase", static () => Platform.RetryReceipt, static on => Platform.RetryReceipt = on,
            "Will trigger a server to error the receipt but instruct a retry.");
        AddToggle("Purchase Failure", static () => Platform.PurchaseFailure, static on => Platform.PurchaseFailure = on,
            "Errors during payment. On recovery no product is rewarded (purchase failed).");
        AddToggle("Query SKUs Failure", static () => Platform.QueryAvailableSkusFailure,
            static on => Platform.QueryAvailableSkusFailure = on,
            "Shop is unavailable (no store skus found with any pricing information).");
        AddToggle("Restore Purchases Failure", static () => Platform.StartRestorePurchaseFailure,
            static on => Platform.StartRestorePurchaseFailure = on, "on ios - should show error message.");
        // The only toggle with its own method as setter, since turning it off has to act on a
        // waiting purchase as well as change the setting.
        AddToggle("Pending Purchase", static () => Platform.PurchaseDeferred, TogglePendingPurchases,
            "Should indicate a process is deferred until it has been accepted.");
        AddToggle("Refund Purchase", static () => Platform.RefundPurchase, static on => Platform.RefundPurchase = on,
            "Will ask the server to refund the purchase instead of consuming it (google)");
        AddToggle("Start Offline", static () => Platform.StartOffline, static on => Platform.StartOffline = on,
            "Forces the payments system to start offline and then initialise on first purchase attempt.");
        AddToggle("Purchase Offline", static () => Platform.PurchaseOffline, static on => Platform.PurchaseOffline = on,
            "Returns offline once the payment has been taken.");
    }

    /// <summary>
    /// Creates one toggle under the container and keeps it in the list, which Populate and Clear go
    /// through. A toggle left out of the list would be neither refreshed nor cleared.
    /// </summary>
    void AddToggle(string description, Func<bool> get, Action<bool> set, string hint)
    {
        var toggle = vantorFactory!.InstantiateFromPrefab<PaymentTestToggle>(
            Assets.Load<Template>("workshop/payment_test_toggle")!.Original, ToggleContainer)!;
        toggle.Populate(description, get, set, hint);
        toggles.Add(toggle);
    }

    /// <summary>
    /// The switch takes effect on the static setting at once, without waiting for Apply. The
    /// overlay is shown while the tests are off.
    /// </summary>
    void ToggleTester(bool isOn)
    {
        PaymentsPlatformTestSettings.IsTestEnabled = isOn;
        disabledOverlay.Active = !isOn;
    }

    /// <summary>Turning this off simulates that a pending purchase was approved.</summary>
    void TogglePendingPurchases(bool pending)
    {
        Platform.PurchaseDeferred = pending;
        // Goes on only if the setting was turned off while a purchase is pending. Turning it on,
        // having no payment system or having nothing pending changes just the setting.
        if (pending || paymentSystem is not { IsPurchasePending: true }) return;
        // The setting is already off and saved when the update is triggered, so the update doesn't
        // run with the purchase still marked as deferred. With a payment system of another type
        // the trigger is skipped, but the dialog still closes.
        Platform.Save();
        (paymentSystem as PaymentSystemTestDelegate<IAPPurchaseData>)?.TriggerAsyncPurchasesUpdated();
        Close();
    }

    /// <summary>
    /// Toggles that are already off are set to false again. For the pending toggle this runs
    /// TogglePendingPurchases(false), which can release a purchase and close the dialog. The main
    /// switch isn't in the list and keeps its value.
    /// </summary>
    public void Clear() => toggles.ForEach(static toggle => toggle.Clear());

    /// <summary>
    /// The rest runs only once the payment system reports success. Until then, the toggles keep
    /// their values and the game doesn't restart.
    /// </summary>
    public void HardReset() => paymentSystem?.HardReset(DelegateResponseHandler.Create(onSuccess: () =>
    {
        VantorPaymentsPlatform.HardReset();
        IAPLog.Debug("Finished hard reset");
        // Must come before Apply, which saves the settings as they are: in the other order the old
        // test settings would be saved and come back after the restart.
        Clear();
        Apply();
    }));

    public void Apply()
    {
        // Both objects are saved before the restart is dispatched, so that the new session can
        // start with the chosen settings.
        Platform.Save();
        Inventory.Save();
        Close();
        restartApp.Dispatch(default);
    }
}
