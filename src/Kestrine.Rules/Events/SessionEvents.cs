namespace Kestrine.Rules.Events;

public readonly record struct SessionStartEvent(AnalyticsDeviceTO device, PlayerSessionTO session, string countryCode);
public readonly record struct SessionStartProfileDataChangedEvent(
    int oldPlatform, int newPlatform, string oldBaseLocation, string newBaseLocation);
public readonly record struct Season_SeasonChangedEvent(LiveOpsSeasonTemplate LastSeason, LiveOpsSeasonTemplate NewSeason);
public readonly record struct Season_LeveledUpEvent(
    LiveOpsSeasonTemplate SeasonTemplate, int LevelIndex, bool UsedGems, Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);
public readonly record struct Season_PremiumPassClaimed;
