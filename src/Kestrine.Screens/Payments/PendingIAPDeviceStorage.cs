using System.Globalization;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Payments;

/// <summary>
/// Remembers on this device what the player is paying for. If the game ends during the payment, the next session finds the purchase here,
/// and cancels it unless it was paid.
/// </summary>
public sealed class PendingIAPDeviceStorage
{
    const string LegacyIdentifier = "Legacy", V2Identifier = "V2", Channel = "PendingIAPDeviceStorage";

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserBasicInfo basicInfo = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly IPrefsStorage prefs = null!;
    [Inject] readonly UserPurchasingV2 userPurchasingV2 = null!;
    [Inject] readonly UserShopIAPState userShopIAPState = null!;
    [Inject(Optional = true)] readonly CommsBootstrap? comms = null;

    public void StoreLegacy(uint shopItemId) =>
        Store(LegacyIdentifier, featureFlags.StorePendingIAPOnDeviceLegacy, shopItemId.ToString(CultureInfo.InvariantCulture));
    public void StoreV2(string purchaseDataId) => Store(V2Identifier, featureFlags.StorePendingIAPOnDeviceV2, purchaseDataId);
    public string? GetLegacy() => Get(LegacyIdentifier, featureFlags.StorePendingIAPOnDeviceLegacy);
    public string? GetV2() => Get(V2Identifier, featureFlags.StorePendingIAPOnDeviceV2);
    public void ClearLegacy() => Clear(LegacyIdentifier, featureFlags.StorePendingIAPOnDeviceLegacy);
    public void ClearV2() => Clear(V2Identifier, featureFlags.StorePendingIAPOnDeviceV2);

    // The key contains the player's id, since several players may use the device.
    string KeyOf(string identifier) => $"{basicInfo.Clide}_{identifier}";

    /// <summary>Saves at once, since the game may be closed while the store's window covers it.</summary>
    void Store(string identifier, bool isOn, string value)
    {
        if (!isOn) return;
        Logger.LogCh(Channel, "Storing, identifier:", KeyOf(identifier), ", with value:", value);
        prefs.SetString(KeyOf(identifier), value);
        prefs.Save();
    }

    string? Get(string identifier, bool isOn) =>
        isOn && prefs.GetString(KeyOf(identifier), "") is { Length: > 0 } value ? value : null;

    void Clear(string identifier, bool isOn)
    {
        if (!isOn) return;
        Logger.LogCh(Channel, "Clearing, identifier:", KeyOf(identifier));
        prefs.DeleteKey(KeyOf(identifier));
        prefs.Save();
    }

    /// <summary>
    /// Cancels the remembered purchases. Call this only after the store and the server have been queried: by then, the player has received
    /// everything that was paid.
    /// </summary>
    public void ClearAnyPending()
    {
        if (GetLegacy() is { } legacy)
        {
            Logger.LogCh(Channel, "Have a legacy id to clear:", legacy);
            if (uint.TryParse(legacy, CultureInfo.InvariantCulture, out var id)) CancelLegacy(id);
            ClearLegacy();
        }

        if (GetV2() is { } purchaseId)
        {
            Logger.LogCh(Channel, "Have a V2 id to clear:", purchaseId);
            if (userPurchasingV2.GetTrackedPurchase(purchaseId) is { Purchase: { } purchase })
            {
                Logger.LogCh(Channel, "Found v2 tracked purchase.");
                morvicClient.Execute(new ClearIAPPurchase_MorvicAudit(gameConfig.Root) { iapPurchaseData = purchase });
                morvicClient.Execute(new PurchasingRefreshAfterAlloc_MorvicAudit(gameConfig.Root));
                comms?.FlushServicesAndComms();
            }
            ClearV2();
        }
    }

    void CancelLegacy(uint id)
    {
        if (gameConfig.GetShopItemById(id) is not { } item)
        {
            Logger.LogCh(Channel, "Couldn't find legacy shop item with id:", id);
            return;
        }
        Logger.LogCh(Channel, "Got legacy shop item to clear:", id);
        if (!userShopIAPState.HasDataForShopItemTemplate(item)) return;
        morvicClient.Execute(new ClearShopIAPState_MorvicAudit(gameConfig.Root) { ForShopItem = item });
        morvicClient.Execute(new ShopSystemRefresh_MorvicAudit(gameConfig.Root));
    }
}
