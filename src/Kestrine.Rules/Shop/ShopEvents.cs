namespace Kestrine.Rules.Shop;

/// <summary>The player has started a purchase in the shop. Raised by screens.</summary>
public readonly record struct BuyShopItemStartEvent;

/// <summary>An item of the configured shop was bought.</summary>
public readonly record struct BuyShopItemCompleteEvent(
    ShopItemTemplate Template, string ShopItemTitle, string ShopItemSubtitle,
    Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges, RewardSource RewardSource);

/// <summary>An offer outside the configured shop was bought. Its rewards are passed either as records or as templates.</summary>
public sealed record BuyShopItemCompleteEventV2(
    string UniqueShopId, bool IsIAP, Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges, List<BaseRewardTO>? RewardTOs,
    List<BaseRewardTemplate>? RewardTemplates, Transaction? Transaction, RewardSource RewardSource);

/// <summary>The items in the shop have changed. The lists are null if only bundles or the number of shown items changed.</summary>
public readonly record struct ShopSystemItemsUpdatedEvent(List<LegacyShopItem>? ItemsAdded, List<LegacyShopItem>? ItemsRemoved);

public enum CompleteGameCurrencyPurchaseStatus { Success, Failed }

public readonly record struct CompleteGameCurrencyPurchaseEvent(List<Transaction> Transactions, CompleteGameCurrencyPurchaseStatus Status)
{
    public bool IsSuccessful => Status == CompleteGameCurrencyPurchaseStatus.Success;
}

public enum CompleteIAPPurchaseStatus
{
    Success, SuccessWithSongReplacements, FailedCouldNotDetermineRewards, FailedHandlingPurchaseInSubsystem,
}

public readonly record struct CompleteIAPPurchaseEvent(List<Transaction> Transactions, CompleteIAPPurchaseStatus Status)
{
    public bool IsSuccessful => Status is CompleteIAPPurchaseStatus.Success or CompleteIAPPurchaseStatus.SuccessWithSongReplacements;
}

/// <summary>A payment has been processed, so the store can be told that it is complete.</summary>
public readonly record struct ClaimIAPEvent(Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges, PurchasedProductTO Product);

// A purchase that was never completed was removed when a session started.
public readonly record struct PurchasingV2StateSanitisedEvent(PlayerPurchasingItemTO ItemRemoved, DateTime TimeSanitised);
public readonly record struct ShopIAPStateSanitisedEvent(ShopIAPStateItemTO ItemRemoved);

// A payment arrived whose rewards can't be given any more. Each kind of offers fills in the data that it has.
public readonly record struct PurchaseFailedToRecoverEvent(
    uint LiveOpsBundleId, string? LiveOpsBundleIdLabel, string? IAPSkuId, IList<BaseRewardTemplate>? RewardTemplates,
    LiveOpsDynamicGachaBundleDataSet? DynamicGachaBundleDataSet);
public readonly record struct PremiumSeasonPassShopSystem_PurchaseFailedToRecoverEvent(
    uint SeasonId, LiveOpsSeasonTemplate? NullableSeasonTemplate);
public readonly record struct LeaderboardEventShopSystem_PurchaseFailedToRecoverEvent(
    uint LeaderboardEventId, LiveOpsLeaderboardEventTemplate? NullableEventTemplate, BaseSkuMapping? PricePoint,
    BaseRewardTemplate[]? Rewards);
public readonly record struct TotaliserEvtBoosterShopSystem_PurchaseFailedToRecoverEvent(
    uint EventId, LiveOpsTotaliserEventTemplate? NullableEventTemplate, BaseSkuMapping? PricePoint, BaseRewardTemplate[]? Rewards);
