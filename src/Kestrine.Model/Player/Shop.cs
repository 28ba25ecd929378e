/*
 * Keeps the shop's state for one player. ShopItemsTO belongs to the profile and records purchases
 * and prepared rewards for shop items, while ShopTO belongs to the frontend state and records song
 * cycling and alerts.
 */
namespace Kestrine.Model.Player;

[Record]
public partial class ShopItemsTO : TesselItem
{
    [F(1)] public List<ShopItemTO> shopItems;
    [F(2)] public partial List<BeatmapTemplate> previouslyFeaturedSongs { get; set; }
    [F(3)] public partial TimeSpan deleted_1 { get; set; }
}

[Record]
public partial class ShopItemTO : TesselItem
{
    [F(1)] public partial ShopItemTemplate? Template { get; set; }
    [F(2, Always)] public int TimesPurchased;
    /// <summary>
    /// Worked out before the purchase and stored, so the contents needn't be drawn again later.
    /// </summary>
    [F(3)] public BaseRewardCollectionTO? PreCalculatedRewards;
    [F(4, Always)] public bool ContentAlreadyOwned;
    [F(5)] public partial DateTime LastPurchaseTime { get; set; }
}

[Record]
public partial class ShopTO : TesselItem
{
    [F(1)] public partial DateTime songCycledTime { get; set; }
    [F(3)] public CurrencyAmountTO? lastSongCycleCost;
    [F(4)] public partial BeatmapTemplate? cachedNextSongUNUSED { get; set; }
    [F(5)] public List<ShopItemHomescreenAlertTO> homescreenAlerts;
}

[Record]
public partial class ShopItemHomescreenAlertTO : TesselItem
{
    /// <summary>
    /// A number here, but a string in FeaturedSongPurchaseDataPayload, so convert before comparing
    /// the two.
    /// </summary>
    [F(1)] public uint shopItemId;
    [F(2)] public partial DateTime timeAlertLastShown { get; set; }
}
