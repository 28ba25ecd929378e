/*
 * Describes shop outcomes as values: statuses for finishing a purchase, and events for starting or
 * completing one, for purchases that could not be recovered, and for stored purchase items that
 * were removed. The events hold no logic. Copying one copies only references, so its receivers
 * share the same dictionaries and lists.
 */
namespace Kestrine.Rules.Events;

public enum CompleteGameCurrencyPurchaseStatus { Success, Failed }

/// <summary>
/// Success has two forms here, so a test for Success alone misses SuccessWithSongReplacements.
/// </summary>
public enum CompleteIAPPurchaseStatus { Success, SuccessWithSongReplacements, FailedCouldNotDetermineRewards, FailedHandlingPurchaseInSubsystem }

public readonly record struct BuyShopItemStartEvent;
public readonly record struct BuyShopItemCompleteEvent(
    ShopItemTemplate Template, string ShopItemTitle, string ShopItemSubtitle,
    Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges, RewardSource RewardSource);
public readonly record struct ClaimIAPEvent(Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges, PurchasedProductTO Product);
public readonly record struct PurchaseFailedToRecoverEvent(
    uint LiveOpsBundleId, string LiveOpsBundleIdLabel, string IAPSkuId, IList<BaseRewardTemplate> RewardTemplates,
    LiveOpsDynamicGachaBundleDataSet DynamicGachaBundleDataSet);
/// <summary>
/// The id stands beside a nullable template, so the event can still name the season when there is
/// no template. Check for null before using it.
/// </summary>
public readonly record struct PremiumSeasonPassShopSystem_PurchaseFailedToRecoverEvent(
    uint SeasonId, LiveOpsSeasonTemplate? NullableSeasonTemplate);
public readonly record struct LeaderboardEventShopSystem_PurchaseFailedToRecoverEvent(
    uint LeaderboardEventId, LiveOpsLeaderboardEventTemplate? NullableEventTemplate, BaseSkuMapping PricePoint,
    BaseRewardTemplate[] Rewards);
public readonly record struct TotaliserEvtBoosterShopSystem_PurchaseFailedToRecoverEvent(
    uint EventId, LiveOpsTotaliserEventTemplate? NullableEventTemplate, BaseSkuMapping PricePoint, BaseRewardTemplate[] Rewards);
public readonly record struct PurchasingV2StateSanitisedEvent(PlayerPurchasingItemTO ItemRemoved, DateTime TimeSanitised);
public readonly record struct ShopIAPStateSanitisedEvent(ShopIAPStateItemTO ItemRemoved);
