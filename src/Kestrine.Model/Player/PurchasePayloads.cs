/*
 * Describes what a purchase was for, beyond its product and price. IAPPurchaseData and
 * GameCurrencyPurchaseData both hold the base type, so code that completes a purchase has to look
 * at the actual kind to find the bundle, season or event. The name change payload adds no members,
 * because its kind says enough.
 */
namespace Kestrine.Model.Player;

[Family]
public partial class BasePurchaseDataPayload : TesselItem
{
    [F(3)] public IAPPurchaseDataPayloadTrackingData? trackingData;
}

[Kind(2)]
public partial class LiveOpsBundlePurchaseDataPayload : BasePurchaseDataPayload
{
    [F(1)] public partial BaseLiveOpsBundleTemplate? liveOpsBundle { get; set; }
    [F(2)] public LiveOpsDynamicGachaBundleDataSet? liveOpsDynamicGachaBundleDataSet;
}

[Kind(3)]
public partial class FeaturedSongPurchaseDataPayload : BasePurchaseDataPayload
{
    [F(1)] public string shopItemId;
}

[Kind(4)]
public partial class LeaderboardEventShopPurchaseDataPayload : BasePurchaseDataPayload
{
    /// <summary>
    /// Can be null, so check it before use. The rewards and the price point are stored beside it
    /// and can be read without it.
    /// </summary>
    [F(1)] public partial BaseLiveOpsEventTemplate? leaderboardEvent_Nullable { get; set; }
    [F(2)] public BaseRewardTemplate[] rewards;
    [F(3)] public partial BaseSkuMapping? pricePoint { get; set; }
}

[Kind(5)]
public partial class PremiumSeasonPassPurchaseDataPayload : BasePurchaseDataPayload
{
    [F(3)] public partial LiveOpsSeasonTemplate? season { get; set; }
}

[Kind(6)]
public partial class TotaliserEventBoosterPurchaseDataPayload : BasePurchaseDataPayload
{
    [F(1)] public partial BaseLiveOpsEventTemplate? event_Nullable { get; set; }
    [F(2)] public BaseRewardTemplate[] rewards;
    [F(3)] public partial BaseSkuMapping? pricePoint { get; set; }
}

[Kind(7)]
public partial class PlayerNameChangePurchaseDataPayload : BasePurchaseDataPayload;

[Record]
public partial class IAPPurchaseDataPayloadTrackingData : TesselItem
{
    /// <summary>
    /// Sits in the base payload, so analytics can read it without knowing the kind of purchase.
    /// </summary>
    [F(1)] public RewardSource rewardSource;
    [F(2)] public string analyticsIAPProductId;
    [F(3)] public partial DateTime analyticsIAPBundleEndTime { get; set; }
}
