namespace Kestrine.Rules.Shop;

public enum ShopAlertType { NA = 0, Bubble = 1, FullScreen = 2 }

/// <summary>Anything that the shop can sell.</summary>
public interface IShopItem
{
    ShopCategoryTemplate? Category { get; }
    int CategoryOrdering { get; }
    VantorAsset? ShopItemPrefab { get; }
    DateTime? ExpiryTime { get; }
    /// <summary>Identifies the offer. It stays the same when the game is restarted.</summary>
    string UniqueShopId { get; }
    bool RoosteringEnabled { get; }
    ShopPurchaseDataWrapper? PurchaseDataWrapper { get; }
}

/// <summary>The alert to show on the home screen, and the offer that it announces.</summary>
public readonly record struct ShopAlertResult(ShopAlertType Type, IShopItem? ShopItem, VantorAsset? Prefab)
{
    public static ShopAlertResult CreateBlank() => default;
    public bool Exists() => Type != ShopAlertType.NA && ShopItem != null;
}

/// <summary>
/// One kind of offers that the rules create, such as boxes, bundles or the featured song. The methods are called when something changes
/// that may affect the offers.
/// </summary>
public interface IShopSubSystem
{
    void Cmd_OnSessionStarted() { }
    void Cmd_OnSongUnlocked(BeatmapTemplate beatmap) { }
    void Cmd_OnIAP(ShopItemTemplate item) { }
    void Cmd_OnNewVenueReached() { }
    void Cmd_RefreshAfterSongAllocation() { }
    bool NeedsToUpdateSystem() => false;
    void Cmd_UpdateSystem() { }
    void PopulateShopItemsInto(List<IShopItem> items);
    DateTime? GetTimeToRefreshShopItemList();
    ShopAlertResult FindAlertToShowNow() => ShopAlertResult.CreateBlank();
}
