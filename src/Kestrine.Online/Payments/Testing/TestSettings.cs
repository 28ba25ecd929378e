using System.Text.Json;

namespace Kestrine.Online.Payments.Testing;

/// <summary>
/// Settings with which testers make the store fail or answer late. They can be changed at any time, even during a purchase.
/// </summary>
public sealed class PaymentsPlatformTestSettings
{
    const string EnabledKey = "com.quillon.PTEnabled", Key = "com.quillon.payments.vantor.PaymentsPlatformSettings";

    static PaymentsPlatformTestSettings? instance;

    static PaymentsPlatformTestSettings() => Engine.Resetting += static () => instance = null;

    public int FramesDelay { get; set; }
    public bool ConnectFailure { get; set; }
    public bool FakeStore { get; set; }
    public bool SameFrameConnectAndDispose { get; set; }
    public bool ConnectException { get; set; }
    public bool SlowConnect { get; set; }
    public bool QueryAvailableSkusFailure { get; set; }
    public bool QueryExistingPurchasesFailure { get; set; }
    public bool PurchaseFailure { get; set; }
    public bool PurchaseDeferred { get; set; }
    public bool RefundPurchase { get; set; }
    public bool SimulateAskToBuy { get; set; }
    public bool CancelPurchase { get; set; }
    public bool HackedReceipt { get; set; }
    public bool ConsumePurchaseFailure { get; set; }
    public bool StartRestorePurchaseFailure { get; set; }
    public bool RetryReceipt { get; set; }
    public bool StartOffline { get; set; }
    public bool PurchaseOffline { get; set; }

    /// <summary>Whether testers can make the next payment system fail at all.</summary>
    public static bool IsTestEnabled
    {
        get => Prefs.GetInt(EnabledKey) == 1;
        set
        {
            Prefs.SetInt(EnabledKey, value ? 1 : 0);
            Prefs.Save();
        }
    }

    public static PaymentsPlatformTestSettings Instance => instance ??= StoredSettings.Read<PaymentsPlatformTestSettings>(Key);
    public void Save() => StoredSettings.Write(Key, this);

    public static void Reset()
    {
        StoredSettings.Delete(Key);
        instance = null;
    }
}

/// <summary>Test settings for the server's record of purchases.</summary>
public sealed class PurchaseInventoryTestSettings
{
    const string Key = "com.quillon.payments.vantor.PurchaseInventorySettings";

    static PurchaseInventoryTestSettings? instance;

    static PurchaseInventoryTestSettings() => Engine.Resetting += static () => instance = null;

    public bool SkipStartPurchase { get; set; }

    public static PurchaseInventoryTestSettings Instance => instance ??= StoredSettings.Read<PurchaseInventoryTestSettings>(Key);
    public void Save() => StoredSettings.Write(Key, this);

    public static void Reset()
    {
        StoredSettings.Delete(Key);
        instance = null;
    }
}

static class StoredSettings
{
    public static T Read<T>(string key) where T : new()
    {
        try { return JsonSerializer.Deserialize<T>(Prefs.GetString(key, "{}")) ?? new(); }
        catch (JsonException) { return new(); }
    }

    public static void Write<T>(string key, T settings)
    {
        Prefs.SetString(key, JsonSerializer.Serialize(settings));
        Prefs.Save();
    }

    public static void Delete(string key)
    {
        Prefs.Delete(key);
        Prefs.Save();
    }
}
