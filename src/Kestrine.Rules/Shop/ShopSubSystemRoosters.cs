namespace Kestrine.Rules.Shop;

/// <summary>Stores which offers the player has seen, and when they saw the alerts for them.</summary>
public sealed class ShopSubSystemRoosters(UserRoosters roosters, ShopSettings shopSettings, KestrineTime kestrineTime)
{
    public bool HasSeenRooster(IShopItem item) => roosters.Contains(UserRoosters.Shop_Rooster_Prefix, item.UniqueShopId);

    public AddRooster_MorvicAudit CreateAuditToMarkSeen(IShopItem item) =>
        new(shopSettings.Root) { query = UserRoosters.Shop_Rooster_Prefix + item.UniqueShopId };

    public static string GetPrefixForType(ShopAlertType type) => type switch
    {
        ShopAlertType.Bubble => UserRoosters.Shop_BubbleAlert_Prefix,
        ShopAlertType.FullScreen => UserRoosters.Shop_FullScreenAlert_Prefix,
        _ => throw new ArgumentOutOfRangeException(nameof(type), type, "Invalid alert type..."),
    };

    public static string GetRoosterStringFor(IShopItem item, ShopAlertType type) => GetPrefixForType(type) + item.UniqueShopId;

    /// <summary>Whether the player has seen the alert. Shortly before an offer ends, its alert is shown a second time.</summary>
    public bool HaveSeenAlert(IShopItem item, ShopAlertType type)
    {
        if (roosters.GetSeenDate(GetPrefixForType(type), item.UniqueShopId) is not { } seen) return false;
        var lead = shopSettings.TimeBeforeItemEndToShowOnHomescreen;
        if (item.ExpiryTime is not { } expiry || lead <= TimeSpan.Zero) return true;
        return seen > expiry - lead || kestrineTime.Timestamp < expiry - lead;
    }

    /// <summary>Removes the markers and alert dates of offers that no longer exist.</summary>
    public void Cmd_SanitizeRoostersAndAlerts(IEnumerable<IShopItem> items)
    {
        List<string> ids = [.. items.Select(item => item.UniqueShopId)];
        roosters.Cmd_SanitiseDates(UserRoosters.Shop_FullScreenAlert_Prefix, ids);
        roosters.Cmd_SanitiseDates(UserRoosters.Shop_BubbleAlert_Prefix, ids);
        roosters.Cmd_SanitiseRoosters(UserRoosters.Shop_Rooster_Prefix, ids);
    }
}
